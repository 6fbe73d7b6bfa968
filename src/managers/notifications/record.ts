import {NOTIFICATION_SUB_TYPE, NOTIFICATION_TYPE} from '@/constants/push_notification';
import {openDatabases} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {getServer, getServerByIdentifier} from '@/database/queries/servers';
import type {RawNotification} from '@/platform/notifications';
import type {NotificationPayload, NotificationWithData} from '@/types/notification';
import {ensureString, isString} from '@/utils/type_tests';

const TEXT_FIELDS = [
  'ack_id',
  'channel_id',
  'channel_name',
  'from_webhook',
  'override_icon_url',
  'override_username',
  'post_id',
  'root_id',
  'sender_id',
  'sender_name',
  'server_id',
  'server_url',
  'sub_type',
  'team_id',
  'type',
  'use_user_icon',
  'version',
] satisfies (keyof NotificationPayload)[];

/**
 * Reads what a notification tells. Anybody can send one, so fields of the wrong type are ignored, and so are posts and
 * users in it.
 */
export function convertToNotificationData(
  notice: RawNotification,
  {userInteraction = true} = {},
): NotificationWithData {
  const {payload: raw = {}, ...own} = notice;
  const payload: NotificationPayload = {
    ...Object.fromEntries(TEXT_FIELDS.filter((field) => isString(raw[field])).map((field) => [field, raw[field]])),
    identifier: ensureString(raw.identifier) || own.identifier,
    message: raw.type === NOTIFICATION_TYPE.MESSAGE ? ensureString(raw.message) || own.body : ensureString(raw.body),
  };
  return {...own, payload, userInteraction, foreground: false};
}

/** The device has checked the notification's signature, and found it wrong. */
export function isUnverified({payload}: RawNotification): boolean {
  return payload?.verified === 'false';
}

export function isCallsStartedMessage(payload: NotificationPayload): boolean {
  return payload.sub_type === NOTIFICATION_SUB_TYPE.CALLS;
}

/** Nothing unless the user is signed in to that server and its database is open. */
export async function getServerUrlFromNotification({payload}: NotificationWithData): Promise<string | undefined> {
  const serverUrl = payload.server_url || (await getSignedInSender(payload))?.url;
  return serverUrl && openDatabases.serverDatabases.has(serverUrl) ? serverUrl : undefined;
}

/** Also finds a server whose database cannot be read. */
export async function getSignedInSender(payload: NotificationPayload): Promise<ServersModel | undefined> {
  const {server_url: url = '', server_id: identifier = ''} = payload;
  const server = await (url ? getServer(url) : getServerByIdentifier(identifier));
  return server?.lastActiveAt ? server : undefined;
}
