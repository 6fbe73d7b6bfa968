import {defineMessages} from 'react-intl';

import {findServerDatabase} from '@/database/manager/open_databases';
import {getSecurityConfig} from '@/database/queries/config';
import {getServer, queryAllActiveServers} from '@/database/queries/servers';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import {getManagedConfig, isRooted} from '@/platform/device_gates';
import {notifications} from '@/platform/notifications';
import type {NotificationWithData} from '@/types/notification';
import {getIntlShape} from '@/utils/intl';
import {DEFAULT_LOCALE, loadTranslation} from '@/utils/locale';

const texts = defineMessages({
  kind: {id: 'notification.kind', defaultMessage: 'Messages'},
  message: {id: 'notification.new_message', defaultMessage: 'New message'},
  call: {id: 'notification.call', defaultMessage: 'A call has started'},
  title: {id: 'mobile.push_notification_reply.title', defaultMessage: 'Reply'},
  button: {id: 'mobile.push_notification_reply.button', defaultMessage: 'Send'},
  placeholder: {id: 'mobile.push_notification_reply.placeholder', defaultMessage: 'Write a reply...'},
});

/** Tells the device how to show notifications that arrive while the app is not running. */
export async function describeNotices(): Promise<void> {
  await loadTranslation(DEFAULT_LOCALE);
  const {formatMessage} = getIntlShape(DEFAULT_LOCALE);
  const servers = (await queryAllActiveServers()?.fetch()) ?? [];
  const looks = servers.map(async ({url, identifier, displayName}) => ({
    serverUrl: url,
    serverId: identifier,
    serverName: servers.length > 1 ? displayName || url : undefined,
    isOpen: await mayNoticesShowMessages(url),
  }));
  await notifications.describe(await Promise.all(looks), {
    kind: formatMessage(texts.kind),
    message: formatMessage(texts.message),
    call: formatMessage(texts.call),
    reply: createReplyCategory(),
  });
}

/** What is left of a notification that may not show its message: where it leads. */
export function withoutMessage(notification: NotificationWithData): NotificationWithData {
  const {type, server_url, server_id, team_id, channel_id, root_id, post_id} = notification.payload;
  const message = getIntlShape(DEFAULT_LOCALE).formatMessage(texts.message);
  return {...notification, payload: {type, server_url, server_id, team_id, channel_id, root_id, post_id, message}};
}

/** Lets the user type an answer into a notification. */
export function createReplyCategory() {
  const {formatMessage} = getIntlShape(DEFAULT_LOCALE);
  return {
    title: formatMessage(texts.title),
    button: formatMessage(texts.button),
    placeholder: formatMessage(texts.placeholder),
  };
}

/**
 * Whether notifications may show the server's messages and offer an answer. Not if the server or the device has a gate,
 * since nobody has to pass it for a notification. Nor if its database did not open, because that tells of the gates.
 */
export async function mayNoticesShowMessages(serverUrl: string): Promise<boolean> {
  const database = findServerDatabase(serverUrl);
  if (!database) {
    return false;
  }
  const device = getManagedConfig() ?? {};
  const demands = await getSecurityConfig(database);
  const isLocked =
    device.inAppPinCode === 'true' ||
    demands.MobileEnableBiometrics === 'true' ||
    (await IntuneManager.getPolicy(serverUrl))?.isPINRequired;
  const isForSafeDevices = device.jailbreakProtection === 'true' || demands.MobileJailbreakProtection === 'true';
  return (
    !isLocked &&
    (await getServer(serverUrl))?.persistenceFlag !== 'zero-persistence' &&
    !(isForSafeDevices && (await isRooted()))
  );
}
