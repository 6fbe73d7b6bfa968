// Handles pushes while the app is in the background. The system may have started the process only for this: then
// nothing is drawn, no other manager runs, and the process ends soon after the answer.

import {replyToNotification} from '@/actions/remote/notification';
import {hasServerEndedSession} from '@/actions/remote/session';
import {SECOND} from '@/constants/durations';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {getServerDisplayName} from '@/database/queries/servers';
import {NavigationStore} from '@/managers/navigation/store';
import {endedSessionTexts} from '@/managers/session/ended_alert';
import {terminateSession} from '@/managers/session/termination';
import {type BackgroundResult, notifications, type RawNotification} from '@/platform/notifications';
import type {NotificationWithData} from '@/types/notification';
import {startDetached} from '@/utils/detached';
import {getIntlShape} from '@/utils/intl';
import {DEFAULT_LOCALE, loadTranslation} from '@/utils/locale';
import {logDebug, logWarning} from '@/utils/log';
import {withTimeLimit} from '@/utils/promises';
import {declareSlot} from '@/utils/slot';

import {describeNotices, mayNoticesShowMessages} from './appearance';
import {convertToNotificationData, getServerUrlFromNotification, isUnverified} from './record';
import {processNotification} from './routing';

/** Leaves time to report a failure before the device ends the process. The request goes on, and may still succeed. */
const REPLY_TIME_LIMIT = 15 * SECOND;

/** Opens databases and clients unless the process has them already. */
export const openServers = declareSlot('openServers', async (): Promise<unknown> => undefined);

/** Listens for notifications for as long as the process lives. */
export function serveNotices(): void {
  notifications.onReceivedBackground((notice, done) =>
    startDetached(onNotificationReceivedBackground(notice).then(done), 'Answering a notification'),
  );
  notifications.onReplied((notice, text, done) =>
    startDetached(onReplied(notice, text).finally(done), 'Replying to a notification'),
  );
}

/** The device keeps the process alive until it has the result. */
async function onNotificationReceivedBackground(notice: RawNotification): Promise<BackgroundResult> {
  if (isUnverified(notice)) {
    logDebug('not handling background notification because it was not verified, ackId=', notice.payload?.ackId);
    return 'noData';
  }
  try {
    await openServers();
    const notification = convertToNotificationData(notice, {userInteraction: false});
    if (notification.payload.type === NOTIFICATION_TYPE.SESSION && !NavigationStore.getVisibleScreen()) {
      await endSessionUnseen(notification);
    } else {
      await processNotification(notification);
    }
    return 'newData';
  } catch (error) {
    logWarning('onNotificationReceivedBackground', error);
    return 'failed';
  }
}

/** Does the same as the session manager, but with a notification instead of an alert. */
async function endSessionUnseen(notification: NotificationWithData) {
  const serverUrl = await getServerUrlFromNotification(notification);
  if (!serverUrl || !(await hasServerEndedSession(serverUrl))) {
    return;
  }
  const displayName = await getServerDisplayName(serverUrl);
  await terminateSession(serverUrl, {keepsUnsent: true});
  await loadTranslation(DEFAULT_LOCALE);
  const {title, description} = endedSessionTexts(getIntlShape(DEFAULT_LOCALE), displayName);
  notifications.post({title, body: description, payload: {}});
  await describeNotices();
}

async function onReplied(notice: RawNotification, text: string) {
  await openServers();
  const notification = convertToNotificationData(notice);
  const serverUrl = await getServerUrlFromNotification(notification);
  const {
    channel_id: channelId = '',
    channel_name: title = '',
    root_id: rootId = '',
    team_id: teamId = '',
  } = notification.payload;
  const sending = serverUrl
    ? replyToNotification(serverUrl, notification, text, {maySend: await mayNoticesShowMessages(serverUrl)})
    : Promise.resolve(false);
  if (await withTimeLimit(sending, REPLY_TIME_LIMIT).catch(() => false)) {
    return;
  }
  await loadTranslation(DEFAULT_LOCALE);
  const body = getIntlShape(DEFAULT_LOCALE).formatMessage(
    {id: 'mobile.post.failed_spoken', defaultMessage: 'Message not sent: {message}'},
    {message: text},
  );
  const place = {channel_id: channelId, channel_name: title, root_id: rootId, team_id: teamId};
  const id = notifications.post({
    title,
    body,
    payload: {type: NOTIFICATION_TYPE.MESSAGE, server_url: serverUrl ?? '', ...place},
  });
  // Over a slow line, the reply may still arrive.
  startDetached(
    sending.then((isSent) => isSent && notifications.cancel(id)),
    'Following a late reply',
  );
}
