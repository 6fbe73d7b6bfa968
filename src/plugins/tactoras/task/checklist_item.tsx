import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {BaseChip} from '@/components/chips/base_chip';
import {UserChip} from '@/components/chips/user_chip';
import {useFriendlyDate} from '@/components/dates/friendly_date';
import {useNow} from '@/components/dates/use_now';
import {Markdown} from '@/components/markdown';
import {PressArea} from '@/components/press/press_area';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useRecord} from '@/database/hooks';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {UserModel} from '@/database/models/user';
import {openUserProfile} from '@/managers/navigation/openers';
import {bottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {isDueSoon, isOverdue} from '../status';
import {Checkbox} from './checkbox';
import {ConditionIcon, isConditional} from './condition';
import {TaskSheet} from './task_sheet';
import {type TaskWork, useTaskWork} from './use_task_work';

type Props = {
  item: TactoraChecklistItemModel;
  assignee?: UserModel;
  runId: string;
  runName: string;
  channelId: string;
  /** Set when the user may not change the run, or when it is finished. */
  isDisabled: boolean;
};

/** A task in its checklist. A press opens the sheet with all that can be done with it. */
export function ChecklistItem({item: task, assignee, runId, runName, channelId, isDisabled}: Props) {
  useRecord(task);
  const styles = getStyles(useTheme());
  const work = useTaskWork(task, {runId, channelId});
  const isSkipped = task.state === 'skipped';
  const open = () =>
    bottomSheet(() => <TaskSheet taskId={task.id} work={work} {...{runId, runName, channelId, isDisabled}} />);
  return (
    <View style={styles.row} testID={`checklist_item.${task.id}`}>
      <View style={styles.check}>
        <Checkbox
          label={task.title}
          checked={task.state === 'closed'}
          disabled={isDisabled || isSkipped}
          isBusy={work.isChanging}
          onPress={work.toggle}
          testID='checklist_item.checkbox'
        />
      </View>
      {isConditional(task) && (
        // Keyboards and screen readers open the same sheet by the title.
        <PressArea accessible={false} aria-hidden tabIndex={-1} hitSlop={8} onPress={open} style={styles.condition}>
          <ConditionIcon task={task} size={16} testID='checklist_item.condition_icon' />
        </PressArea>
      )}
      <View style={styles.main}>
        <TouchFeedback onPress={open} aria-haspopup='dialog' style={styles.texts} testID='checklist_item.title'>
          <Text style={[styles.title, isSkipped && styles.skipped]}>{task.title}</Text>
        </TouchFeedback>
        {Boolean(task.description) && (
          <PressArea role='group' tabIndex={-1} onPress={open} testID='checklist_item.description'>
            <Markdown
              value={task.description}
              baseTextStyle={[styles.description, isSkipped && styles.skipped]}
              channelId={channelId}
              location={Screens.TACTORA_RUN}
            />
          </PressArea>
        )}
        <Chips task={task} assignee={assignee} channelId={channelId} isDisabled={isDisabled} work={work} />
      </View>
    </View>
  );
}

type ChipsProps = Pick<Props, 'assignee' | 'channelId' | 'isDisabled'> & {
  task: TactoraChecklistItemModel;
  work: TaskWork;
};

function Chips({task, assignee, channelId, isDisabled, work}: ChipsProps) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const command = task.command?.replace(/^\//, '');
  const hasDate = task.dueDate > 0;
  if (!assignee && !hasDate && !command) {
    return null;
  }
  return (
    <View style={styles.chips}>
      {assignee && (
        <UserChip
          user={assignee}
          onPress={(userId) => openUserProfile({userId, channelId, location: Screens.TACTORA_RUN})}
          testID='checklist_item.assignee_chip'
        />
      )}
      {hasDate && <DueChip task={task} />}
      {Boolean(command) && (
        <BaseChip
          label={
            task.commandLastRun
              ? intl.formatMessage(
                  {id: 'tactora_run.checklist.rerunCommand', defaultMessage: '{command} (Rerun)'},
                  {command},
                )
              : (command ?? '')
          }
          prefix={
            work.isRunning ? (
              <Loading size={14} containerStyle={styles.chipIcon} />
            ) : (
              <VimbraIcon name='slash-forward' size={14} style={[styles.chipIcon, {color: theme.linkColor}]} />
            )
          }
          type='link'
          onPress={isDisabled ? undefined : work.runCommand}
          testID='checklist_item.command_chip'
        />
      )}
    </View>
  );
}

function DueChip({task}: {task: TactoraChecklistItemModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const dueDate = useFriendlyDate(task.dueDate);
  const isSoon = useNow((now) => isDueSoon(task, now));
  const isLate = useNow((now) => isOverdue(task, now));
  return (
    <BaseChip
      label={intl.formatMessage({id: 'tactora_run.checklist.dueIn', defaultMessage: 'Due {dueDate}'}, {dueDate})}
      prefix={
        <VimbraIcon
          name='calendar-outline'
          size={14}
          style={[styles.chipIcon, isSoon && {color: theme.dndIndicator}]}
        />
      }
      type={isSoon ? 'danger' : 'normal'}
      boldText={isLate}
      testID='checklist_item.due_chip'
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', gap: 12, paddingVertical: 10},
  check: {paddingTop: 2},
  condition: {paddingTop: 4},
  main: {flex: 1, gap: 4},
  texts: {borderRadius: 4, outlineOffset: 2},
  title: {...typography('Body', 200), color: theme.centerChannelColor},
  description: {...typography('Body', 100), color: dimmedColor(theme)},
  skipped: {textDecorationLine: 'line-through'},
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingTop: 4},
  chipIcon: {marginLeft: 6, color: dimmedColor(theme)},
}));
