import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {followedThreads, updateThreadFollowing} from '@/actions/remote/thread';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {UserAvatarsStack} from '@/components/user/user_avatars_stack';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {ThreadModel} from '@/database/models/thread';
import {observeTeamIdByThread, queryThreadParticipants} from '@/database/queries/thread';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor, readableOnTint} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

const TINT = 0.08;

type Props = {thread: ThreadModel; channelId: string; location: ScreenName};

const messages = defineMessages({
  follow: {id: 'threads.follow', defaultMessage: 'Follow'},
  following: {id: 'threads.following', defaultMessage: 'Following'},
  participants: {id: 'mobile.participants.header', defaultMessage: 'Thread Participants'},
  unread: {id: 'threads.unread_replies', defaultMessage: 'Unread replies'},
});

/** Under the root of a collapsed thread: who took part, how many replies there are, and whether any is unread. */
export function Footer(props: Props) {
  return (
    <>
      {hasLine(props.thread) && <ThreadLine {...props} />}
      {hasUnread(props.thread) && <UnreadDot />}
    </>
  );
}

/** Whether there is anything to show. Every root post has a thread record, but most have no replies. */
export function hasFooter(thread: ThreadModel): boolean {
  return hasLine(thread) || hasUnread(thread);
}

function hasLine({isFollowing, replyCount}: ThreadModel) {
  return isFollowing || replyCount > 0;
}

function hasUnread({unreadMentions, unreadReplies}: ThreadModel) {
  return unreadReplies > 0 || unreadMentions > 0;
}

function ThreadLine({thread, ...place}: Props) {
  const {id, replyCount} = thread;
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const isFollowing = followedThreads.useLatest(serverUrl, id, thread.isFollowing);
  const participants = useObserved(() => queryThreadParticipants(database, id).observe(), [database, id]) ?? [];
  const teamId = useObserved(() => observeTeamIdByThread(database, {id}), [database, id]);
  const toggleFollowing = usePreventDoubleTap(
    () =>
      teamId !== undefined &&
      tellingFailure(updateThreadFollowing(serverUrl, teamId, id, !isFollowing, {showSnackBar: true})),
  );

  return (
    <View style={styles.line} testID='post_footer'>
      {participants.length > 0 && (
        <UserAvatarsStack {...place} users={[...participants].reverse()} bottomSheetTitle={messages.participants} />
      )}
      {replyCount > 0 && (
        <View style={styles.replies}>
          <VimbraIcon name='reply-outline' style={styles.icon} />
          <FormattedText
            id='threads.replies'
            defaultMessage='{count} {count, plural, one {reply} other {replies}}'
            values={{count: replyCount}}
            style={styles.text}
            testID='post_footer.reply_count'
          />
        </View>
      )}
      {!isFollowing && <View style={styles.separator} />}
      <TouchFeedback
        onPress={toggleFollowing}
        style={[styles.button, isFollowing && styles.followingButton]}
        testID={`post_footer.${isFollowing ? 'following' : 'follow'}_thread.button`}
      >
        <FormattedText
          {...(isFollowing ? messages.following : messages.follow)}
          style={[styles.text, isFollowing && styles.followingText]}
        />
      </TouchFeedback>
    </View>
  );
}

function UnreadDot() {
  const label = useIntl().formatMessage(messages.unread);
  return <View style={getStyles(useTheme()).dot} role='img' aria-label={label} testID='post_unread_dot.badge' />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {minHeight: 32, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12, marginTop: 6},
  replies: {flexDirection: 'row', alignItems: 'center', gap: 4},
  icon: {fontSize: 18, color: dimmedColor(theme)},
  text: {...typography('Heading', 75), color: dimmedColor(theme)},
  separator: {width: 1, height: 16, backgroundColor: changeOpacity(theme.centerChannelColor, 0.16)},
  button: {minHeight: 32, justifyContent: 'center', borderRadius: 4},
  followingButton: {paddingHorizontal: 12, backgroundColor: changeOpacity(theme.buttonBg, TINT)},
  followingText: {color: readableOnTint(theme, theme.buttonBg, TINT)},
  dot: {
    position: 'absolute',
    left: -21,
    bottom: 12,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: theme.sidebarTextActiveBorder,
  },
}));
