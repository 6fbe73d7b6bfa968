// The database changes only after the server has agreed.

import {type ActionResult, remoteAction} from '@/actions/frame';
import {markChannelAsUnread} from '@/actions/local/channel_unread';
import {
  addPostAcknowledgement,
  type AnyPost,
  realIdsOf,
  removePost,
  removePostAcknowledgement,
} from '@/actions/local/post';
import type {Client} from '@/client/rest';
import {POSTS} from '@/constants/action_type';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {PostModel} from '@/database/models/post';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getPostById} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import {isBoRPost} from '@/utils/burn_on_read';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {withMark} from '@/utils/promises';

import {fetchChannelStats} from './channel';

/** Pins the post for everyone in its channel, or unpins it. */
export function togglePinPost(serverUrl: string, postId: string) {
  return withStoredPost('togglePinPost', serverUrl, postId, async (post, {client}) => {
    const isPinned = !post.isPinned;
    await (isPinned ? client.pinPost(postId) : client.unpinPost(postId));
    await post.update((row) => {
      row.isPinned = isPinned;
    });
  });
}

export function deletePost(serverUrl: string, post: AnyPost) {
  return remoteAction('deletePost', serverUrl, async ({client}) => {
    await Promise.all(realIdsOf(post).map((id) => client.deletePost(id)));
    await removePost(serverUrl, post);
    return {post};
  });
}

export async function burnPostNow(serverUrl: string, post: AnyPost): Promise<ActionResult<{post: AnyPost}>> {
  if (!isBoRPost(post)) {
    return {error: 'Post is not a Burn-on-Read post'};
  }
  return remoteAction('burnPostNow', serverUrl, async ({client}) => {
    await client.burnPostNow(post.id);
    await removePost(serverUrl, post);
    return {post};
  });
}

/** Makes the channel unread from this post on. */
export function markPostAsUnread(serverUrl: string, postId: string) {
  return withStoredPost('markPostAsUnread', serverUrl, postId, async ({channelId, createAt}, {client, database}) => {
    const userId = await getCurrentUserId(database);
    await client.markPostAsUnread(userId, postId);
    const [channel, member, isCRTEnabled] = await Promise.all([
      client.getChannel(channelId),
      client.getChannelMember(channelId, userId),
      getIsCRTEnabled(database),
    ]);
    const [total = 0, read = 0, mentionsCount = 0] = isCRTEnabled
      ? [channel.total_msg_count_root, member.msg_count_root, member.mention_count_root]
      : [channel.total_msg_count, member.msg_count, member.mention_count];
    await markChannelAsUnread(serverUrl, channelId, total - read, mentionsCount, createAt);
  });
}

/** `fileIds` are all the files that the post is to have: the others are taken off it. */
export function editPost(serverUrl: string, postId: string, message: string, fileIds: string[]) {
  return withStoredPost('editPost', serverUrl, postId, async (post, {client, operator}) => {
    const oldFileIds = await post.files.fetchIds();
    const edited = await client.patchPost({id: postId, message, file_ids: fileIds});
    // All of the answer, with its link previews: the event that follows is no newer, and will change nothing.
    const posts = [{prev_post_id: post.previousPostId, file_ids: fileIds, ...edited}];
    await operator.handlePosts({actionType: '', posts, prepareRecordsOnly: false});

    if (fileIds.length !== oldFileIds.length || fileIds.some((id) => !oldFileIds.includes(id))) {
      startDetached(fetchChannelStats(serverUrl, post.channelId), 'Counting the files of the channel');
    }
  });
}

export function revealBoRPost(serverUrl: string, postId: string) {
  return withStoredPost('revealBoRPost', serverUrl, postId, async (_, {client, operator}) => {
    const posts = [await client.revealBoRPost(postId)];
    await operator.handlePosts({
      actionType: POSTS.RECEIVED_IN_CHANNEL,
      order: [postId],
      posts,
      prepareRecordsOnly: false,
    });
  });
}

export function acknowledgePost(serverUrl: string, postId: string) {
  return withMark(
    () => EphemeralStore.setAcknowledgingPost(postId),
    () => EphemeralStore.unsetAcknowledgingPost(postId),
    () =>
      remoteAction('acknowledgePost', serverUrl, async ({client, database}) => {
        const userId = await getCurrentUserId(database);
        const {acknowledged_at} = await client.acknowledgePost(postId, userId);
        return addPostAcknowledgement(serverUrl, postId, userId, acknowledged_at);
      }),
  );
}

export function unacknowledgePost(serverUrl: string, postId: string) {
  return withMark(
    () => EphemeralStore.setUnacknowledgingPost(postId),
    () => EphemeralStore.unsetUnacknowledgingPost(postId),
    () =>
      remoteAction('unacknowledgePost', serverUrl, async ({client, database}) => {
        const userId = await getCurrentUserId(database);
        await client.unacknowledgePost(postId, userId);
        return removePostAcknowledgement(serverUrl, postId, userId);
      }),
  );
}

/** Nothing is sent for a post that is not stored. */
function withStoredPost(
  name: string,
  serverUrl: string,
  postId: string,
  work: (post: PostModel, server: ServerDatabase & {client: Client}) => Promise<void>,
): Promise<ActionResult<{post?: PostModel}>> {
  return remoteAction(name, serverUrl, async (server) => {
    const post = await getPostById(server.database, postId);
    if (post) {
      await work(post, server);
    }
    return {post};
  });
}
