import {defineMessage, type IntlShape} from 'react-intl';

import {Permissions} from '@/constants/permissions';
import type {UserCustomStatus, UserProps} from '@/types/user';

import {getCollator} from './collator';
import {userFields, type AnyUser} from './fields';
import {safeParseJSON} from './json';
import {DEFAULT_LOCALE, getLocalizedMessage} from './locale';
import {readableName} from './text';
import {isRecord, isString} from './type_tests';

const SOMEONE = defineMessage({id: 'channel_loader.someone', defaultMessage: 'Someone'});

export function getFullName(user: AnyUser): string {
  const {firstName, lastName} = userFields(user);
  return readableName([firstName, lastName].filter(Boolean).join(' '));
}

/** Full name, else nickname, else username. An unknown user is "Someone", or without `useFallback` nameless. */
export function displayUsername(user?: AnyUser, locale: string = DEFAULT_LOCALE, {useFallback = true} = {}): string {
  if (!user) {
    return useFallback ? getLocalizedMessage(locale, SOMEONE.id, SOMEONE.defaultMessage) : '';
  }
  const name = getFullName(user) || readableName(user.nickname ?? '');
  return name.trim() ? name : user.username;
}

/** How a user reads their own name, as in the conversation with themselves. */
export function markAsOwnName(intl: IntlShape, displayName: string | undefined): string {
  return intl.formatMessage(
    {id: 'channel_header.directchannel.you', defaultMessage: '{displayName} (you)'},
    {displayName},
  );
}

export function displayGroupMessageName(
  users: readonly AnyUser[],
  locale: string | undefined,
  currentUserId?: string,
): string {
  return users
    .filter(({id}) => id !== currentUserId)
    .map((user) => displayUsername(user))
    .sort(getCollator(locale ?? DEFAULT_LOCALE, {numeric: true}).compare)
    .join(', ')
    .trim();
}

/** The other user of a direct channel; in a conversation with oneself, one's own id. */
export function getUserIdFromChannelName(userId: string, channelName: string): string {
  const [first, second] = channelName.split('__');
  return first === userId ? second : first;
}

export function removeUserFromList<T extends {id: string}>(userId: string, users: readonly T[]): T[] {
  const position = users.findLastIndex(({id}) => id === userId);
  return users.filter((_, index) => index !== position);
}

function isRoleInRoles(roles: string, role: string): boolean {
  return roles.split(' ').includes(role);
}

export function isGuest(roles: string): boolean {
  return isRoleInRoles(roles, Permissions.SYSTEM_GUEST_ROLE);
}

export function isSystemAdmin(roles: string): boolean {
  return isRoleInRoles(roles, Permissions.SYSTEM_ADMIN_ROLE);
}

export function isBot(user: AnyUser): boolean {
  return userFields(user).isBot;
}

/** Whether the user belongs to a connected workspace. */
export function isShared(user: AnyUser): boolean {
  return Boolean(userFields(user).remoteId);
}

export function isDeactivated(user: AnyUser): boolean {
  return Boolean(userFields(user).deleteAt);
}

export function getLastPictureUpdate(user: AnyUser): number {
  const fields = userFields(user);
  return fields.isBot ? fields.botLastIconUpdate : fields.lastPictureUpdate;
}

/** The user can store any JSON here, so only texts are kept. */
export function getUserCustomStatus(user?: {props?: UserProps | null}): UserCustomStatus | undefined {
  const status = safeParseJSON(user?.props?.customStatus);
  return isRecord(status) ? Object.fromEntries(Object.entries(status).filter(holdsText)) : undefined;
}

function holdsText(entry: [string, unknown]): entry is [string, string] {
  return isString(entry[1]);
}

/** The server can only store years with four digits. */
const END_OF_CALENDAR = Date.UTC(10_000, 0);

/** Also true without a status, and when its end cannot be read. A status without a duration never ends. */
export function isCustomStatusExpired(user: {props?: UserProps | null} | undefined, now: number): boolean {
  const status = getUserCustomStatus(user);
  if (!status) {
    return true;
  }
  const end = Date.parse(status.expires_at ?? '');
  const isRunning = now < end && end < END_OF_CALENDAR;
  return Boolean(status.duration) && !isRunning;
}

/** The custom status, if it says something and has not expired. */
export function getActiveCustomStatus(
  user: {props?: UserProps | null} | undefined,
  now: number,
): UserCustomStatus | undefined {
  const status = getUserCustomStatus(user);
  return (status?.text || status?.emoji) && !isCustomStatusExpired(user, now) ? status : undefined;
}
