import {type ActionResult, orThrow, remoteAction, requestAction} from '@/actions/frame';
import {emitNotificationError} from '@/managers/notifications/errors';
import type {NotificationWithData} from '@/types/notification';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {delay} from '@/utils/promises';

import {fetchMissingDirectChannelsInfo} from './channel_name';
import {switchToChannelById} from './channel_switch';
import {
  activateServer,
  checkNotificationMembership,
  getNotificationTarget,
  type NotificationTarget,
} from './notification_target';
import {fetchAndSwitchToThread} from './thread';

// The tap that launched the app is also reported as a tap. By then the launch has claimed it.
const LAUNCH_WAIT_MS = 500;

/** Opens the channel or thread of a tapped notification, on whichever server it is. */
export async function openNotification(
  serverUrl: string,
  {identifier, payload}: NotificationWithData,
): Promise<ActionResult> {
  await delay(LAUNCH_WAIT_MS);
  if (identifier && identifier === EphemeralStore.getProcessingNotification()) {
    return {};
  }
  EphemeralStore.setNotificationTapped(true);
  return remoteAction('openNotification', serverUrl, async ({database}) => {
    const target = await getNotificationTarget(database, payload);
    await activateServer(serverUrl);
    orThrow(await fetchNotificationData(serverUrl, target));
    return target.threadId
      ? fetchAndSwitchToThread(serverUrl, target.threadId, {isFromNotification: true})
      : switchToChannelById(serverUrl, target.channelId, {teamId: target.teamId});
  });
}

export function sendTestNotification(serverUrl: string) {
  return requestAction('sendTestNotification', serverUrl, (client) => client.sendTestNotification());
}

async function fetchNotificationData(serverUrl: string, target: NotificationTarget): Promise<ActionResult> {
  const membership = await checkNotificationMembership(serverUrl, target);
  if ('missing' in membership) {
    emitNotificationError(membership.missing);
    return {error: membership.error};
  }
  const channel = membership.fetchedChannel;
  if (channel?.delete_at) {
    emitNotificationError('Channel');
    return {error: 'Channel'};
  }
  if (channel && isDMorGM(channel)) {
    startDetached(fetchMissingDirectChannelsInfo(serverUrl, [channel]), 'Naming the conversation');
  }
  return {};
}
