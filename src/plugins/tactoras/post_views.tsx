import {useEffect} from 'react';
import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {fetchUsersByIds} from '@/actions/remote/user';
import {Markdown} from '@/components/markdown';
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {openUsersSheet} from '@/components/user/user_avatars_stack/users_list';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {isRecord, isStringArray} from '@/utils/type_tests';

type StatusUpdateProps = {
  authorUsername: string;
  numTasks: number;
  numTasksChecked: number;
  participantIds: string[];
  tactoraRunId: string;
  runName: string;
};

const INVALID = defineMessage({
  id: 'tactoras.status_update_post.invalid_status_update_props',
  defaultMessage: 'Tactoras status update post with invalid properties',
});
const PARTICIPANTS = defineMessage({
  id: 'tactoras.tactora_run.participants_title',
  defaultMessage: 'Participants',
});

/** A status update of a run, with the progress that the run had then. */
export function StatusUpdatePost({post, location}: {post: PostModel; location: ScreenName}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {props, message, channelId, id: postId} = post;
  const place = {channelId, location};
  if (!isPostStatusUpdateProps(props)) {
    return <Markdown {...place} postId={postId} value={intl.formatMessage(INVALID)} baseTextStyle={styles.message} />;
  }
  const {authorUsername, runName, tactoraRunId, numTasks, numTasksChecked, participantIds} = props;
  return (
    <View style={styles.column}>
      <FormattedMarkdownText
        {...place}
        id='tactoras.status_update_post.update'
        defaultMessage='@{authorUsername} posted an update for [{runName}]({link})'
        values={{
          authorUsername,
          runName: escapeLinkText(runName),
          link: `/tactoras/runs/${encodeURIComponent(tactoraRunId)}`,
        }}
        style={styles.message}
      />
      <View style={styles.box}>
        <Markdown {...place} postId={postId} value={message} baseTextStyle={styles.message} />
        <View style={styles.details}>
          <VimbraIcon name='check-all' size={14} style={styles.detail} />
          <FormattedMarkdownText
            id='tactoras.status_update_post.num_tasks'
            defaultMessage='**{numTasksChecked, number}** of **{numTasks, number}** {numTasks, plural, =1 {task} other {tasks}} checked'
            values={{numTasks, numTasksChecked}}
            style={styles.detail}
          />
          <Text style={styles.detail}>•</Text>
          <Participants participantIds={participantIds} {...place} />
        </View>
      </View>
    </View>
  );
}

type ParticipantsProps = {participantIds: string[]; channelId: string; location: ScreenName};

function Participants({participantIds, channelId, location}: ParticipantsProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const ids = participantIds.join();
  const users = useObserved(() => queryUsersById(database, ids.split(',')).observe(), [database, ids]) ?? [];
  useEffect(() => {
    if (ids) {
      startDetached(fetchUsersByIds(serverUrl, ids.split(',')), 'Fetching the participants of a run');
    }
  }, [serverUrl, ids]);
  const open = () => openUsersSheet(intl.formatMessage(PARTICIPANTS), {users, channelId, location});
  return (
    <TouchFeedback hitSlop={10} onPress={open} style={styles.participants} testID='status_update.participants'>
      <VimbraIcon name='account-multiple-outline' size={14} style={styles.detail} />
      <Text style={styles.detail}>
        {intl.formatMessage(
          {
            id: 'tactoras.status_update_post.participants',
            defaultMessage:
              '{numParticipants, number} {numParticipants, plural, =1 {participant} other {participants}}',
          },
          {numParticipants: participantIds.length},
        )}
      </Text>
    </TouchFeedback>
  );
}

function isPostStatusUpdateProps(props: unknown): props is StatusUpdateProps {
  return (
    isRecord(props) &&
    [props.authorUsername, props.tactoraRunId, props.runName].every((text) => typeof text === 'string') &&
    [props.numTasks, props.numTasksChecked].every((number) => typeof number === 'number') &&
    isStringArray(props.participantIds)
  );
}

/** Writes a run's name so that it can stand in a link. Brackets in it could make the link lead elsewhere. */
function escapeLinkText(text: string) {
  return text.replace(/[\\[\]]/g, '\\$&');
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {gap: 8},
  message: {...typography('Body', 200), color: theme.centerChannelColor},
  box: {
    gap: 12,
    padding: 16,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  details: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 6,
    paddingTop: 12,
    borderTopWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  detail: {...typography('Body', 75), color: dimmedColor(theme)},
  participants: {flexDirection: 'row', alignItems: 'center', gap: 6},
}));
