import {defineMessages, useIntl} from 'react-intl';

import {markThreadAsRead, markThreadAsUnread} from '@/actions/remote/thread';
import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {BaseOption} from '@/components/menu/base_option';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {ThreadModel} from '@/database/models/thread';
import {observePost} from '@/database/queries/post';
import {observeCurrentTeamId} from '@/database/queries/system';
import {observeThreadById} from '@/database/queries/thread';
import {useServer, useServerUrl} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import {showPermalink} from '@/managers/navigation/permalink';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {useIsCopyProtected} from '@/utils/copy_protection';

import {CopyPermalinkOption, FollowThreadOption, ReplyOption, SaveOption} from './shared_options';

const messages = defineMessages({
  markAsRead: {id: 'global_threads.options.mark_as_read', defaultMessage: 'Mark as Read'},
  markAsUnread: {id: 'mobile.post_info.mark_unread', defaultMessage: 'Mark as Unread'},
  openInChannel: {id: 'global_threads.options.open_in_channel', defaultMessage: 'Open in Channel'},
  title: {id: 'global_threads.options.title', defaultMessage: 'Thread Actions'},
});

export function ThreadOptions({threadId}: PropsOf<typeof Screens.THREAD_OPTIONS>) {
  const intl = useIntl();
  const {database} = useServer();
  const canCopy = !useIsCopyProtected();
  const stored = useObservedAll(
    () => ({
      post: observePost(database, threadId),
      thread: observeThreadById(database, threadId),
      teamId: observeCurrentTeamId(database),
    }),
    [database, threadId],
  );
  useLeaveWhen(Screens.THREAD_OPTIONS, stored !== undefined && !(stored.post && stored.thread));
  if (!stored?.post || !stored.thread) {
    return null;
  }

  const {post, thread, teamId} = stored;
  return (
    <FittedSheet screen={Screens.THREAD_OPTIONS} testID='thread_options'>
      <BottomSheetContent title={intl.formatMessage(messages.title)}>
        <ReplyOption post={post} />
        <FollowThreadOption thread={thread} />
        <OpenInChannelOption threadId={threadId} />
        <MarkAsUnreadOption teamId={teamId} thread={thread} />
        <SaveOption postId={threadId} />
        {canCopy && <CopyPermalinkOption post={post} />}
      </BottomSheetContent>
    </FittedSheet>
  );
}

function OpenInChannelOption({threadId}: {threadId: string}) {
  const serverUrl = useServerUrl();
  return (
    <BaseOption
      message={messages.openInChannel}
      iconName='globe'
      onPress={() => showPermalink(serverUrl, '', threadId)}
      testID='thread_options.open_in_channel.option'
    />
  );
}

function MarkAsUnreadOption({teamId, thread: {id, unreadReplies}}: {teamId: string; thread: ThreadModel}) {
  const serverUrl = useServerUrl();
  const isUnread = unreadReplies > 0;
  return (
    <BaseOption
      message={isUnread ? messages.markAsRead : messages.markAsUnread}
      iconName='mark-as-unread'
      onPress={() =>
        isUnread ? markThreadAsRead(serverUrl, teamId, id) : markThreadAsUnread(serverUrl, teamId, id, id)
      }
      testID={`thread_options.mark_as_${isUnread ? 'read' : 'unread'}.option`}
    />
  );
}
