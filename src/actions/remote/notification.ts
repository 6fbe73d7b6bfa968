import {type ActionResult, orThrow, remoteAction, requestAction} from '@/actions/frame';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getPostById} from '@/database/queries/post';
import {beginChoice} from '@/managers/choice';
import {notifications} from '@/platform/notifications';
import type {NotificationPayload, NotificationWithData} from '@/types/notification';
import {isDMorGM} from '@/utils/channel';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isPassingFailure} from '@/utils/errors';
import {inOrder} from '@/utils/in_order';
import {delay} from '@/utils/promises';

import {fetchMyChannel} from './channel';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {checkNotificationMembership, getNotificationTarget, openNotificationTarget} from './notification_target';
import {fetchPostsForChannel, fetchPostThread} from './post';
import {retryFailedPost, sendUnsentPost, storeUnsentPost} from './post_create';

// A tap that starts the app is also reported here. After this time, the launch has noted the notification as its own.
const LAUNCH_WAIT_MS = 500;

/** Pauses between the attempts to send a reply. The device stops the app after half a minute. */
const REPLY_PAUSES_MS = [2000, 5000];

/** For a notification that was tapped while the app was running. */
export async function openNotification(serverUrl: string, notification: NotificationWithData): Promise<ActionResult> {
  const {identifier} = notification;
  const isNewest = beginChoice();
  await delay(LAUNCH_WAIT_MS);
  if (!isNewest() || (identifier && identifier === EphemeralStore.getProcessingNotification())) {
    return {};
  }
  return openNotificationTarget(serverUrl, notification);
}

const fetchInTurn = inOrder();
const waitingFetches = new Map<string, Promise<ActionResult>>();

/**
 * Fetches what is new where a message has arrived, so that it is there when its notice is opened without a network.
 * Many messages may arrive together: one fetch that has not begun yet does for all of them.
 */
export function backgroundNotification(
  serverUrl: string,
  {payload}: Pick<NotificationWithData, 'payload'>,
): Promise<ActionResult> {
  const place = [serverUrl, payload.channel_id ?? '', payload.root_id ?? ''];
  const key = JSON.stringify(place);
  const fetching =
    waitingFetches.get(key) ??
    fetchInTurn(place, () => {
      waitingFetches.delete(key);
      return fetchNews(serverUrl, payload);
    });
  waitingFetches.set(key, fetching);
  return fetching;
}

function fetchNews(serverUrl: string, payload: NotificationPayload): Promise<ActionResult> {
  return remoteAction('backgroundNotification', serverUrl, async ({database}) => {
    const target = await getNotificationTarget(database, payload);
    const membership = await checkNotificationMembership(serverUrl, target);
    if ('missing' in membership) {
      return {error: membership.error};
    }
    // The membership that comes with the channel holds the unread counts.
    const channel = membership.fetchedChannel ?? orThrow(await fetchMyChannel(serverUrl, target.channelId)).channels[0];
    if (isDMorGM(channel)) {
      await fetchMissingDirectChannelsInfo(serverUrl, [channel]);
    }
    return target.threadId
      ? fetchPostThread(serverUrl, target.threadId)
      : fetchPostsForChannel(serverUrl, target.channelId);
  });
}

/** Sends an answer that was typed into a notification. False when it is only stored as unsent, or not even that. */
export async function replyToNotification(
  serverUrl: string,
  {payload: {channel_id: channelId = '', root_id: rootId = ''}, sentAt}: NotificationWithData,
  message: string,
  {maySend}: {maySend: boolean},
): Promise<boolean> {
  const stored = await storeUnsentPost(serverUrl, {channel_id: channelId, root_id: rootId, message}, []);
  // Whoever answers has seen what came before, but maybe nothing newer.
  notifications.removeDelivered({serverUrl, channelId, threadId: rootId || undefined, until: sentAt});
  if ('error' in stored || !stored.copy || !maySend) {
    return false;
  }
  const {id} = stored.copy;
  const {database} = getServerDatabaseAndOperator(serverUrl);
  let sent: ActionResult = await sendUnsentPost(serverUrl, stored.copy);
  for (const pause of REPLY_PAUSES_MS) {
    if (!('error' in sent) || !isPassingFailure(sent.error)) {
      break;
    }
    await delay(pause);
    const copy = await getPostById(database, id);
    sent = copy ? await retryFailedPost(serverUrl, copy) : {};
  }
  return !('error' in sent);
}

export function sendTestNotification(serverUrl: string) {
  return requestAction('sendTestNotification', serverUrl, (client) => client.sendTestNotification());
}
