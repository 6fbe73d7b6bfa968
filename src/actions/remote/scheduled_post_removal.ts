// When a post is taken off the schedule to be sent now, its text stays noted on the device (`claimScheduledPost`). It
// becomes a draft again if the post has gone and was not sent.

import {defineMessage} from 'react-intl';

import {remoteAction} from '@/actions/frame';
import {restoreDraft, type UnsentMessage} from '@/actions/local/draft_text';
import {replaceInSystemList} from '@/actions/local/system';
import {untilGone} from '@/actions/until_copied';
import {connectionIdOf} from '@/client/websocket/registry';
import {SCHEDULED_POSTS} from '@/constants/action_type';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import {findOrNothing} from '@/database/queries/find';
import {getClaimedScheduledPosts, getCurrentUserId} from '@/database/queries/system';
import type {ClaimedScheduledPost} from '@/database/queries/system_value';
import {atLeast} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {isNotFound, isPassingFailure} from '@/utils/errors';
import {logError} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {serverNow} from '@/utils/server_time';

import {fetchPostsForChannel, fetchPostThread} from './post';

const {POST, SCHEDULED_POST} = QX_TABLES.SERVER;

const ALREADY_SENT = defineMessage({
  id: 'mobile.scheduled_post.already_sent',
  defaultMessage: 'This message has already been sent.',
});

/** Scheduled posts whose text is being sent, or is a draft again: no synchronisation makes a draft of it. */
const claiming = perServer(() => new Set<string>());

/**
 * Deletes a scheduled post. A caller who has asked the user first hands over the `post`, too: its row is gone if the
 * server has sent it meanwhile.
 */
export async function deleteScheduledPost(serverUrl: string, scheduledPostId: string, post?: ScheduledPostModel) {
  await forgetClaim(serverUrl, scheduledPostId);
  return unschedule(serverUrl, scheduledPostId, post);
}

/** Takes a post off the schedule. Fails when the server has just sent it: whoever sends it now would send it twice. */
function unschedule(serverUrl: string, scheduledPostId: string, known?: ScheduledPostModel) {
  return remoteAction(
    'deleteScheduledPost',
    serverUrl,
    async ({client, database, operator}) => {
      const post = known ?? (await database.table(SCHEDULED_POST).find(scheduledPostId));
      const outcome = await untilGone(() =>
        client.deleteScheduledPost(post.id, connectionIdOf(serverUrl)).catch(async (error: unknown) => {
          if (isNotFound(error) && (await wasSent(serverUrl, database, post))) {
            return 'sent';
          }
          throw error;
        }),
      );
      const scheduledPost = post.toApi(await getCurrentUserId(database));
      await operator.handleScheduledPosts({
        actionType: SCHEDULED_POSTS.DELETE_SCHEDULED_POST,
        scheduledPosts: [scheduledPost],
        prepareRecordsOnly: false,
      });
      if (outcome === 'sent') {
        throw Object.assign(new Error(ALREADY_SENT.defaultMessage), {intl: ALREADY_SENT});
      }
      return {scheduledPost};
    },
    {log: logError, hasNoEcho: true},
  );
}

/**
 * Takes a post off the schedule so that it can be sent now. Its text is noted first, and until `forgetClaim` is told
 * that the message is stored. If no answer comes, or the app ends before, a later synchronisation makes it a draft.
 */
export async function claimScheduledPost(serverUrl: string, post: ScheduledPostModel, draft: UnsentMessage) {
  const {id, channelId, rootId, message} = post;
  // From now on another device can send the text, too. Our estimate of the server's time can be a second ahead.
  const scheduledAt = Math.min(post.scheduledAt, serverNow(serverUrl) - SECOND);
  const claim = {id, channelId, rootId, message, scheduledAt, draft};
  claiming.get(serverUrl).add(id);
  const noted = await replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.CLAIMED_SCHEDULED_POSTS, [id], claim);
  const result = 'error' in noted ? noted : await unschedule(serverUrl, id, post);
  if ('error' in result) {
    claiming.get(serverUrl).delete(id);
  }
  return result;
}

export function forgetClaim(serverUrl: string, id: string) {
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.CLAIMED_SCHEDULED_POSTS, [id]);
}

/** Makes a draft of each text whose post has gone without being sent. */
export async function settleClaims(serverUrl: string, database: Database) {
  for (const post of await getClaimedScheduledPosts(database)) {
    const isGone = !(await findOrNothing(database, SCHEDULED_POST, post.id));
    if (isGone && !claiming.get(serverUrl).has(post.id)) {
      const place = {serverUrl, channelId: post.channelId, rootId: post.rootId};
      const isKept = (await wasSent(serverUrl, database, post)) || (await restoreDraft(place, post.draft));
      claiming.get(serverUrl).add(post.id);
      if (isKept) {
        await forgetClaim(serverUrl, post.id);
      }
    }
  }
}

/** Whether the post has been sent: by the server when its time came, or by the user since it was claimed. */
export async function wasSent(
  serverUrl: string,
  database: Database,
  {channelId, rootId, message, scheduledAt}: Omit<ClaimedScheduledPost, 'id' | 'draft'>,
): Promise<boolean> {
  if (scheduledAt > serverNow(serverUrl)) {
    return false;
  }
  const fetched = await (rootId ? fetchPostThread(serverUrl, rootId) : fetchPostsForChannel(serverUrl, channelId));
  // A refusal would come again with each synchronisation, so it ends the matter.
  if ('error' in fetched && isPassingFailure(fetched.error)) {
    throw fetched.error;
  }
  const userId = await getCurrentUserId(database);
  const sent = database.table(POST).where({channelId, rootId, userId, message, createAt: atLeast(scheduledAt)});
  return (await sent.fetchCount()) > 0;
}
