import {useEffect} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {useClock} from '@/components/dates/use_clock';
import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import {Markdown} from '@/components/markdown';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionBox, OPTIONS_HEIGHT} from '@/components/menu/option_box';
import {OptionItem} from '@/components/option_item';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useObserved, useObservedAll} from '@/database/hooks';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {assigneeIds, dueDates} from '../item_actions';
import {observeTactoraChecklistItemById} from '../queries';
import {Checkbox} from './checkbox';
import {ConditionIcon, isConditional} from './condition';
import {getDueDateString} from './due_date';
import {useTaskEditing} from './use_task_editing';
import type {TaskWork} from './use_task_work';

const messages = defineMessages({
  edit: {id: 'tactoras.checklist_item.edit.title', defaultMessage: 'Edit Task'},
  check: {id: 'tactoras.checklist_item.check', defaultMessage: 'Check'},
  skip: {id: 'tactoras.checklist_item.skip', defaultMessage: 'Skip'},
  skipped: {id: 'tactoras.checklist_item.skipped', defaultMessage: 'Skipped'},
  runCommand: {id: 'tactoras.checklist_item.run_command', defaultMessage: 'Run command'},
  rerunCommand: {id: 'tactoras.checklist_item.rerun_command', defaultMessage: 'Rerun command'},
  assignee: {id: 'tactoras.checklist_item.assignee', defaultMessage: 'Assignee'},
  dueDate: {id: 'tactoras.checklist_item.due_date', defaultMessage: 'Due date'},
  command: {id: 'tactoras.checklist_item.command', defaultMessage: 'Command'},
  none: {id: 'tactoras.checklist_item.none', defaultMessage: 'None'},
});

export type TaskRun = {runId: string; runName: string; channelId: string};

type Props = TaskRun & {taskId: string; isDisabled: boolean; work: TaskWork};

/** The sheet with everything that can be done with one task. It closes when somebody deletes the task. */
export function TaskSheet({taskId, ...props}: Props) {
  const {database} = useServer();
  const stored = useObservedAll(() => ({task: observeTactoraChecklistItemById(database, taskId)}), [database, taskId]);
  const isGone = Boolean(stored && !stored.task);
  useEffect(() => {
    if (isGone) {
      startDetached(dismissBottomSheet(), 'Closing the sheet of a deleted task');
    }
  }, [isGone]);
  return stored?.task && <Contents task={stored.task} {...props} />;
}

type ContentsProps = Omit<Props, 'taskId'> & {task: TactoraChecklistItemModel};

function Contents({task, isDisabled, work, ...run}: ContentsProps) {
  const styles = getStyles(useTheme());
  const editing = useTaskEditing(task, run);
  return (
    <View testID='checklist_item.sheet'>
      <Head task={task} isDisabled={isDisabled} work={work} channelId={run.channelId} onEdit={editing.editTexts} />
      <MenuDivider marginTop={16} marginBottom={16} />
      {!isDisabled && <Tiles task={task} work={work} />}
      <Details task={task} editing={isDisabled ? undefined : editing} />
      {isConditional(task) && <Condition task={task} />}
      {!isDisabled && (
        <>
          <MenuDivider />
          <TouchFeedback
            litOnHover
            onPress={editing.askToDelete}
            style={styles.delete}
            testID='checklist_item_bottom_sheet.delete_button'
          >
            <FormattedText
              id='tactoras.checklist_item.delete_task'
              defaultMessage='Delete task'
              style={styles.deleteText}
            />
          </TouchFeedback>
        </>
      )}
    </View>
  );
}

type HeadProps = Pick<ContentsProps, 'task' | 'isDisabled' | 'work' | 'channelId'> & {onEdit: () => void};

function Head({task, isDisabled, work, channelId, onEdit}: HeadProps) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={styles.head}>
      <View style={styles.check}>
        <Checkbox
          label={task.title}
          checked={task.state === 'closed'}
          disabled={isDisabled}
          onPress={() => closeAnd(work.toggle)}
          testID='checklist_item.sheet.checkbox'
        />
      </View>
      <View style={styles.texts}>
        <Text role='heading' style={styles.title}>
          {task.title}
        </Text>
        {Boolean(task.description) && (
          <Markdown
            value={task.description}
            baseTextStyle={styles.description}
            channelId={channelId}
            location={Screens.TACTORA_RUN}
          />
        )}
      </View>
      {!isDisabled && (
        <TouchFeedback
          litOnHover
          hitSlop={8}
          onPress={onEdit}
          style={styles.edit}
          accessibilityLabel={intl.formatMessage(messages.edit)}
          testID='checklist_item.edit_button'
        >
          <VimbraIcon name='pencil-outline' size={20} color={dimmedColor(theme)} />
        </TouchFeedback>
      )}
    </View>
  );
}

function Tiles({task, work}: Pick<ContentsProps, 'task' | 'work'>) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <View style={styles.tiles}>
      <OptionBox
        iconName='check'
        text={intl.formatMessage(messages.check)}
        activeText={intl.formatMessage(messages.check)}
        isActive={task.state === 'closed'}
        onPress={() => closeAnd(work.toggle)}
        testID='checklist_item.check_button'
      />
      <OptionBox
        iconName='close'
        text={intl.formatMessage(messages.skip)}
        activeText={intl.formatMessage(messages.skipped)}
        isActive={task.state === 'skipped'}
        onPress={() => closeAnd(work.skipOrRestore)}
        testID='checklist_item.skip_button'
      />
      {Boolean(task.command) && (
        <OptionBox
          iconName='slash-forward'
          text={intl.formatMessage(task.commandLastRun > 0 ? messages.rerunCommand : messages.runCommand)}
          isActive={task.commandLastRun > 0}
          onPress={() => closeAnd(work.runCommand)}
          testID='checklist_item.run_command_button'
        />
      )}
    </View>
  );
}

/** Without `editing`, the rows cannot be pressed. */
function Details({task, editing}: {task: TactoraChecklistItemModel; editing?: ReturnType<typeof useTaskEditing>}) {
  const intl = useIntl();
  const clock = useClock();
  const {serverUrl, database} = useServer();
  const assigneeId = assigneeIds.useLatest(serverUrl, task.id, task.assigneeId ?? '');
  const dueDate = dueDates.useLatest(serverUrl, task.id, task.dueDate);
  const assignee = useObserved(() => observeUser(database, assigneeId), [database, assigneeId]);
  const dueText = useNow((now) => getDueDateString(intl, dueDate, clock, now));
  const type = editing ? 'arrow' : 'none';
  const showProfile = (userId: string) => closeAnd(() => openUserProfile({userId, location: Screens.TACTORA_RUN}));
  return (
    <>
      <OptionItem
        type={type}
        icon='account-plus-outline'
        label={intl.formatMessage(messages.assignee)}
        info={assignee ? {user: assignee, onPress: showProfile} : intl.formatMessage(messages.none)}
        action={editing?.selectAssignee}
        testID='checklist_item.assignee'
      />
      <OptionItem
        type={type}
        icon='calendar-outline'
        label={intl.formatMessage(messages.dueDate)}
        info={dueText}
        longInfo
        action={editing?.selectDate}
        testID='checklist_item.due_date'
      />
      <OptionItem
        type={type}
        icon='slash-forward'
        label={intl.formatMessage(messages.command)}
        info={task.command || intl.formatMessage(messages.none)}
        longInfo
        action={editing?.editCommand}
        testID='checklist_item.command'
      />
    </>
  );
}

function Condition({task}: {task: TactoraChecklistItemModel}) {
  const styles = getStyles(useTheme());
  return (
    <>
      <MenuDivider />
      <View style={styles.condition}>
        <ConditionIcon task={task} size={24} testID='checklist_item_bottom_sheet.condition_icon' />
        <View style={styles.texts}>
          <FormattedText
            id='tactoras.checklist_item.task_rendered_conditionally'
            defaultMessage='Task rendered conditionally'
            style={styles.conditionTitle}
            testID='checklist_item_bottom_sheet.condition_header'
          />
          <FormattedText
            id='tactoras.checklist_item.task_rendered_conditionally_explanation'
            defaultMessage='This task was rendered conditionally based on'
            style={styles.conditionText}
            testID='checklist_item_bottom_sheet.condition_explanation'
          />
          <Text style={styles.conditionText} testID='checklist_item_bottom_sheet.condition_reason'>
            {task.conditionReason}
          </Text>
        </View>
      </View>
    </>
  );
}

function closeAnd(action: () => void) {
  startDetached(afterSheet(action), 'What a task was pressed for');
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  head: {flexDirection: 'row', gap: 12},
  check: {paddingTop: 4},
  texts: {flex: 1, gap: 4},
  title: {...typography('Heading', 200), color: theme.centerChannelColor},
  description: {...typography('Body', 100), color: dimmedColor(theme)},
  edit: {alignSelf: 'flex-start', padding: 4, borderRadius: 4},
  tiles: {height: OPTIONS_HEIGHT, flexDirection: 'row', gap: 8, marginBottom: 12},
  condition: {flexDirection: 'row', gap: 16, paddingVertical: 8},
  conditionTitle: {...typography('Body', 200), color: theme.centerChannelColor},
  conditionText: {...typography('Body', 75), color: dimmedColor(theme)},
  delete: {minHeight: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 4},
  deleteText: {...typography('Body', 200), color: theme.dndIndicator},
}));
