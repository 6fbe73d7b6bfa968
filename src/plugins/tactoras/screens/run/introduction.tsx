import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {UserChip} from '@/components/chips/user_chip';
import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import {Tag} from '@/components/labels/tag';
import {Markdown} from '@/components/markdown';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {UserAvatarsStack} from '@/components/user/user_avatars_stack';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {TACTORA_RUN_TYPES} from '@/constants/tactora';
import {useObserved} from '@/database/hooks';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import type {RunContents} from '../../contents';
import {goToEditTactoraRun, goToSelectUser} from '../../navigation';
import {peopleIdsOf, useRunPeople} from '../../people';
import {PropertyFieldsList} from '../../properties/property_fields_list';
import {observeIsSummaryEditEnabled} from '../../queries';
import {setOwner} from '../../run_actions';
import {isRunFinished} from '../../status';
import {tellingRefusal} from '../../telling_refusal';
import {StatusUpdateRow} from './status_update_row';

const messages = defineMessages({
  rename: {id: 'tactoras.tactora_run.rename.title', defaultMessage: 'Rename tactora run'},
  finished: {id: 'tactoras.tactora_run.finished', defaultMessage: 'Finished'},
  owner: {id: 'tactoras.tactora_run.owner', defaultMessage: 'Owner'},
  participants: {id: 'tactoras.tactora_run.participants', defaultMessage: 'Participants'},
  participantsTitle: {id: 'tactoras.tactora_run.participants_title', defaultMessage: 'Participants'},
});

type Props = {contents: RunContents; isParticipant: boolean; isReadOnly: boolean};

/** The part of a run's screen above its tasks. */
export function Introduction({contents, isParticipant, isReadOnly}: Props) {
  const {run, properties} = contents;
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const overdueCount = useNow(contents.countOverdue);
  const type = run.type || (run.tactoraId ? TACTORA_RUN_TYPES.TactoraType : TACTORA_RUN_TYPES.ChannelChecklistType);
  return (
    <View style={styles.column}>
      <View style={styles.titles}>
        <View style={styles.line}>
          <Text role='heading' style={styles.name}>
            {run.name}
          </Text>
          {!isReadOnly && <RenameButton run={run} />}
        </View>
        {isRunFinished(run) && (
          <View style={styles.line}>
            <Tag message={messages.finished} size='m' />
          </View>
        )}
        {Boolean(run.summary) && (
          <Markdown
            value={run.summary}
            baseTextStyle={styles.summary}
            channelId={run.channelId}
            location={Screens.TACTORA_RUN}
          />
        )}
      </View>
      <People run={run} isReadOnly={isReadOnly} />
      {type !== TACTORA_RUN_TYPES.ChannelChecklistType && <StatusUpdateRow run={run} isParticipant={isParticipant} />}
      <PropertyFieldsList runId={run.id} properties={properties} isReadOnly={isReadOnly} />
      <View style={[styles.line, styles.wrapping]}>
        <FormattedText
          id='tactoras.tactora_run.tasks'
          defaultMessage='Tasks'
          role='heading'
          aria-level={2}
          style={styles.tasks}
        />
        {overdueCount > 0 && (
          <Tag
            type='danger'
            message={intl.formatMessage(
              {
                id: 'tactoras.tactora_run.overdue',
                defaultMessage: '{num} {num, plural, =1 {task} other {tasks}} overdue',
              },
              {num: overdueCount},
            )}
            testID='tactora_run.overdue'
          />
        )}
      </View>
    </View>
  );
}

function RenameButton({run}: {run: TactoraRunModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const {database} = useServer();
  const canEditSummary = useObserved(() => observeIsSummaryEditEnabled(database), [database]) ?? false;
  const open = () =>
    goToEditTactoraRun({
      tactoraRunId: run.id,
      currentTitle: run.name,
      currentSummary: run.summary,
      canEditSummary,
    });
  return (
    <TouchFeedback
      litOnHover
      hitSlop={8}
      onPress={open}
      style={getStyles(theme).rename}
      accessibilityLabel={intl.formatMessage(messages.rename)}
      testID='tactora_run.rename.button'
    >
      <VimbraIcon name='pencil-outline' size={20} color={dimmedColor(theme)} />
    </TouchFeedback>
  );
}

function People({run, isReadOnly}: {run: TactoraRunModel; isReadOnly: boolean}) {
  const intl = useIntl();
  const {serverUrl} = useServer();
  const styles = getStyles(useTheme());
  const {owner, participants} = useRunPeople(run);
  const {id: runId, channelId} = run;

  const changeOwner = () => {
    const handleSelect = ({id}: {id: string}) =>
      startDetached(tellingRefusal(serverUrl, runId, setOwner(serverUrl, runId, id)), 'Changing the owner of a run');
    goToSelectUser(
      {handleSelect},
      {
        runName: run.name,
        channelId,
        title: intl.formatMessage(messages.owner),
        participantIds: peopleIdsOf(run),
        selected: run.ownerUserId,
      },
    );
  };
  const showProfile = (userId: string) => openUserProfile({userId, channelId, location: Screens.TACTORA_RUN});

  return (
    <View style={styles.people}>
      {owner && (
        <View style={styles.group}>
          <FormattedText {...messages.owner} style={styles.caption} />
          <UserChip
            user={owner}
            onPress={isReadOnly ? showProfile : changeOwner}
            action={isReadOnly ? undefined : {icon: 'downArrow'}}
            testID='tactora_run.owner'
          />
        </View>
      )}
      {participants.length > 0 && (
        <View style={styles.group}>
          <FormattedText {...messages.participants} style={styles.caption} />
          <UserAvatarsStack
            users={participants}
            bottomSheetTitle={messages.participantsTitle}
            channelId={channelId}
            location={Screens.TACTORA_RUN}
          />
        </View>
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {gap: 16, paddingHorizontal: 20, paddingTop: 20, paddingBottom: 12},
  titles: {gap: 8},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  wrapping: {flexWrap: 'wrap'},
  name: {...typography('Heading', 600), flexShrink: 1, color: theme.centerChannelColor},
  rename: {padding: 6, borderRadius: 4},
  summary: {...typography('Body', 200), color: theme.centerChannelColor},
  // Has its final height from the start. Otherwise the tasks would move under the finger when the people are loaded.
  people: {flexDirection: 'row', flexWrap: 'wrap', gap: 24, minHeight: 50},
  group: {flexShrink: 1, alignItems: 'flex-start', gap: 8},
  caption: {...typography('Body', 75, 'SemiBold'), color: dimmedColor(theme)},
  tasks: {...typography('Heading', 200), color: theme.centerChannelColor},
}));
