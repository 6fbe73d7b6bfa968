// The database changes only after the server has agreed.

import {createChangeable} from '@/actions/changeable';
import {type ActionResult, localAction, remoteAction} from '@/actions/frame';
import {type AnyPost, realIdsOf, removePost} from '@/actions/local/post';
import {untilGone} from '@/actions/until_copied';
import type {Client} from '@/client/rest';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {PostModel} from '@/database/models/post';
import {getPostById} from '@/database/queries/post';
import {startDetached} from '@/utils/detached';

import {fetchChannelStats} from './channel';

export const pins = createChangeable<boolean>();
export const deletions = createChangeable<boolean>();
/** The edited texts that are being saved, as the server gets them. */
export const edits = createChangeable<string>();

/** Pins the post for everyone in its channel, or unpins it. */
export function togglePinPost(serverUrl: string, postId: string) {
  return localAction('togglePinPost', serverUrl, async ({database}) => {
    const isPinned = !pins.latest(serverUrl, postId, (await getPostById(database, postId))?.isPinned ?? false);
    return pins.change(serverUrl, postId, isPinned, () => setPinned(serverUrl, postId, isPinned));
  });
}

function setPinned(serverUrl: string, postId: string, isPinned: boolean) {
  return withStoredPost('togglePinPost', serverUrl, postId, async (post, {client}) => {
    const {updateAt} = post;
    await (isPinned ? client.pinPost(postId) : client.unpinPost(postId));
    // The event of this change may have come before the answer, and after it the event of somebody else's change.
    if (post.updateAt === updateAt) {
      await post.update((row) => {
        row.isPinned = isPinned;
      });
    }
  });
}

export function deletePost(serverUrl: string, post: AnyPost) {
  return deletions.change(serverUrl, post.id, true, () => deleteForAll(serverUrl, post));
}

function deleteForAll(serverUrl: string, post: AnyPost) {
  return remoteAction('deletePost', serverUrl, async ({client, database, operator}) => {
    const stored = await getPostById(database, post.id);
    const channelId = stored && (stored.isPinned || (await stored.files.fetchCount()) > 0) && stored.channelId;
    await Promise.all(realIdsOf(post).map((id) => untilGone(() => client.deletePost(id))));
    operator.noteDeletedPosts(realIdsOf(post));
    await removePost(serverUrl, post);
    if (channelId) {
      startDetached(fetchChannelStats(serverUrl, channelId), 'Counting the pinned posts and files');
    }
    return {post};
  });
}

/** `fileIds` are all the files that the post is to have: the others are taken off it. */
export function editPost(serverUrl: string, postId: string, message: string, fileIds: string[]) {
  return edits.change(serverUrl, postId, message, () =>
    withStoredPost('editPost', serverUrl, postId, async (post, {client, operator}) => {
      const oldFileIds = await post.files.fetchIds();
      const edited = await client.patchPost({id: postId, message, file_ids: fileIds});
      // Stores the whole answer, with its link previews. The event that follows is no newer, so it changes nothing.
      const posts = [{prev_post_id: post.previousPostId, file_ids: fileIds, ...edited}];
      await operator.handlePosts({actionType: '', posts, prepareRecordsOnly: false});

      if (fileIds.length !== oldFileIds.length || fileIds.some((id) => !oldFileIds.includes(id))) {
        startDetached(fetchChannelStats(serverUrl, post.channelId), 'Counting the files of the channel');
      }
    }),
  );
}

/** Nothing is sent for a post that is not stored. */
export function withStoredPost(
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
