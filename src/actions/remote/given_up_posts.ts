// Whoever deletes a message as unsent wants nobody to read it. But it may still be on its way, or may have arrived just
// before the press. So its pending id stays stored until it cannot arrive any more. Nothing else tells it apart: the
// user may have sent the same text from another device.

import {type ActionResult, localAction} from '@/actions/frame';
import {removePost} from '@/actions/local/post';
import {replaceInSystemList} from '@/actions/local/system';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {MINUTE} from '@/constants/durations';
import type {PostModel} from '@/database/models/post';
import {getPostByPendingId, queryPostReplies} from '@/database/queries/post';
import {getGivenUpPosts} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {tellingFailure} from '@/managers/snack_bar';
import {isPassingFailure} from '@/utils/errors';
import {isPostPendingOrFailed} from '@/utils/post';

import {fetchPostsForChannel, fetchPostThread} from './post';
import {deletePost} from './post_change';

/** How long a request can be on its way when the app has been closed. */
const LONGEST_WAY = 5 * MINUTE;

/**
 * Deletes a message that was not sent, and for everybody should it have arrived. On a full device it stays: deleted
 * without a note, it could still reach everybody.
 */
export async function deleteFailedPost(serverUrl: string, copy: PostModel): Promise<ActionResult> {
  const {id, channelId, rootId} = copy;
  const note = {id, channelId, rootId, at: Date.now()};
  const noted = await replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.GIVEN_UP_POSTS, [id], note);
  const removed = 'error' in noted ? noted : await removePost(serverUrl, copy);
  return 'error' in removed ? tellingFailure(removed) : deleteArrived(serverUrl);
}

/**
 * Deletes for everybody what has arrived all the same. Call this after storing a message of the current user. What was
 * answered by then stays, since the answers would be deleted with it.
 */
export function deleteArrived(serverUrl: string): Promise<ActionResult> {
  return localAction('deleteArrived', serverUrl, async ({database}) => {
    for (const {id, channelId} of await getGivenUpPosts(database)) {
      const post = await getPostByPendingId(database, channelId, id);
      if (post && !isPostPendingOrFailed(post)) {
        const result = (await hasReplies(database, post)) ? {} : await tellingFailure(deletePost(serverUrl, post));
        // Where users may not delete, the next try would be refused again, and tell so again.
        if (!('error' in result && isPassingFailure(result.error))) {
          await forgetGivenUp(serverUrl, id);
        }
      }
    }
    return {};
  });
}

async function hasReplies(database: Database, {id}: PostModel): Promise<boolean> {
  // Where threads are on, a device knows the number of replies but may have none of them.
  const thread = await getThreadById(database, id);
  return Boolean(thread?.replyCount) || (await queryPostReplies(database, id).fetchCount()) > 0;
}

/** For a synchronisation: fetches the channels and threads in which such messages may have arrived. */
export function fetchGivenUpPosts(serverUrl: string): Promise<ActionResult> {
  return localAction('fetchGivenUpPosts', serverUrl, async ({database}) => {
    for (const {id, channelId, rootId, at} of await getGivenUpPosts(database)) {
      const fetched = await (rootId ? fetchPostThread(serverUrl, rootId) : fetchPostsForChannel(serverUrl, channelId));
      await deleteArrived(serverUrl);
      if (at < Date.now() - LONGEST_WAY && !('error' in fetched && isPassingFailure(fetched.error))) {
        await forgetGivenUp(serverUrl, id);
      }
    }
    return {};
  });
}

/**
 * Takes back that a message was given up, since it is sent once more after all. Else it would be deleted when it
 * arrives.
 */
export function forgetGivenUp(serverUrl: string, id: string): Promise<ActionResult> {
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.GIVEN_UP_POSTS, [id]);
}
