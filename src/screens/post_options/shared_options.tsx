import {defineMessages} from 'react-intl';
import {map, switchMap} from 'rxjs';

import {savedPosts, savePost} from '@/actions/remote/preference';
import {fetchAndSwitchToThread, followedThreads, updateThreadFollowing} from '@/actions/remote/thread';
import {copyLinkAndClose} from '@/components/bottom_sheet/copy';
import {BaseOption} from '@/components/menu/base_option';
import {DeepLink} from '@/constants/deep_links';
import {Screens} from '@/constants/screens';
import {useObserved, useRecord} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import type {ThreadModel} from '@/database/models/thread';
import {observeTeamIdOfChannel} from '@/database/queries/channel';
import {observePostSaved} from '@/database/queries/saved_post';
import {observeTeam} from '@/database/queries/team';
import {observeTeamIdByThread} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {useServer, useServerUrl} from '@/database/server_context';
import {openAfter} from '@/managers/choice';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';

export const optionMessages = defineMessages({
  copyLink: {id: 'get_post_link_modal.title', defaultMessage: 'Copy Link'},
  followMessage: {id: 'threads.followMessage', defaultMessage: 'Follow Message'},
  followThread: {id: 'threads.followThread', defaultMessage: 'Follow Thread'},
  reply: {id: 'mobile.post_info.reply', defaultMessage: 'Reply'},
  save: {id: 'mobile.post_info.save', defaultMessage: 'Save'},
  showTranslation: {id: 'mobile.post_info.show_translation', defaultMessage: 'Show Translation'},
  unfollowMessage: {id: 'threads.unfollowMessage', defaultMessage: 'Unfollow Message'},
  unfollowThread: {id: 'threads.unfollowThread', defaultMessage: 'Unfollow Thread'},
  unsave: {id: 'mobile.post_info.unsave', defaultMessage: 'Unsave'},
});

export function ReplyOption({post}: {post: PostModel}) {
  const serverUrl = useServerUrl();
  return (
    <BaseOption
      message={optionMessages.reply}
      iconName='reply-outline'
      keepsSheet
      onPress={() => openAfter(dismissBottomSheet, () => fetchAndSwitchToThread(serverUrl, post.rootId || post.id))}
      testID='post_options.reply_post.option'
    />
  );
}

export function FollowThreadOption({thread}: {thread: ThreadModel}) {
  const {serverUrl, database} = useServer();
  const {id, isFollowing: isStored, replyCount} = useRecord(thread);
  const isFollowing = followedThreads.useLatest(serverUrl, id, isStored);
  const teamId = useObserved(() => observeTeamIdByThread(database, {id}), [database, id]);
  const [follow, unfollow] = replyCount
    ? [optionMessages.followThread, optionMessages.unfollowThread]
    : [optionMessages.followMessage, optionMessages.unfollowMessage];
  return (
    <BaseOption
      message={isFollowing ? unfollow : follow}
      iconName={isFollowing ? 'message-minus-outline' : 'message-plus-outline'}
      keepsSheet
      onPress={() =>
        teamId !== undefined &&
        afterSheet(() => updateThreadFollowing(serverUrl, teamId, id, !isFollowing, {showSnackBar: true}))
      }
      testID={`post_options.${isFollowing ? 'following' : 'follow'}_thread.option`}
    />
  );
}

export function SaveOption({postId}: {postId: string}) {
  const {serverUrl, database} = useServer();
  const stored = useObserved(() => observePostSaved(database, postId, serverUrl), [database, postId, serverUrl]);
  const isSaved = savedPosts.useLatest(serverUrl, postId, stored ?? false);
  return (
    <BaseOption
      message={isSaved ? optionMessages.unsave : optionMessages.save}
      iconName='bookmark-outline'
      onPress={() => savePost(serverUrl, postId, !isSaved)}
      testID={`post_options.${isSaved ? 'Unsave' : 'Save'}_post.option`}
    />
  );
}

export function ShowTranslationOption({postId}: {postId: string}) {
  return (
    <BaseOption
      message={optionMessages.showTranslation}
      iconName='translate'
      onPress={() => navigateToScreen(Screens.SHOW_TRANSLATION, {postId})}
      testID='post_options.show_translation.option'
    />
  );
}

export function CopyPermalinkOption({post}: {post: PostModel}) {
  const {serverUrl, database} = useServer();
  const teamName = useObserved(() => observeTeamName(database, post.channelId), [database, post.channelId]);
  const copy = () => copyLinkAndClose(`${serverUrl}/${teamName ?? DeepLink.Redirect}/pl/${post.id}`);
  return (
    <BaseOption
      message={optionMessages.copyLink}
      iconName='link-variant'
      keepsSheet
      onPress={copy}
      testID='post_options.copy_permalink.option'
    />
  );
}

function observeTeamName(database: Database, channelId: string) {
  return observeTeamIdOfChannel(database, channelId).pipe(
    switchMap((teamId) => observeTeam(database, teamId)),
    map((team) => team?.name),
  );
}
