import type {IntlShape} from 'react-intl';

import {MAX_CHANNEL_NAME_LENGTH, MIN_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';

import {compareNames} from './collator';
import {channelFields, type AnyChannel} from './fields';
import {generateId} from './ids';
import {DEFAULT_LOCALE} from './locale';
import {hasPermission, type RoleWithPermissions} from './role';
import {cleanUpUrlable} from './url/urlable';

const NAME_REQUIRED = {id: 'mobile.rename_channel.display_name_required', defaultMessage: 'Channel name is required'};
const NAME_TOO_LONG = {
  id: 'mobile.rename_channel.display_name_maxLength',
  defaultMessage: 'Channel name must be less than {maxLength, number} characters',
};
const NAME_TOO_SHORT = {
  id: 'mobile.rename_channel.display_name_minLength',
  defaultMessage: 'Channel name must be {minLength, number} or more characters',
};

export function getDirectChannelName(userId: string, otherUserId: string): string {
  return [userId, otherUserId].sort().join('__');
}

export function isTypeDMorGM(type?: string): boolean {
  return type === General.DM_CHANNEL || type === General.GM_CHANNEL;
}

export function isDMorGM(channel: {type: string}): boolean {
  return isTypeDMorGM(channel.type);
}

export function isArchived(channel: AnyChannel): boolean {
  return channelFields(channel).deleteAt > 0;
}

export function isDefaultChannel(channel?: {name: string}): boolean {
  return channel?.name === General.DEFAULT_CHANNEL;
}

export function sortChannelsByDisplayName(locale: string, a: AnyChannel, b: AnyChannel): number {
  const [first, second] = [channelFields(a).displayName, channelFields(b).displayName];
  return first && second && first !== second
    ? compareNames(locale, first, second)
    : compareNames(locale, a.name, b.name);
}

/** The channel to open in a team: its default channel if the user may be there, else the first joined open one. */
export function selectDefaultChannelForTeam<T extends AnyChannel>(
  channels: readonly T[],
  memberships: readonly {channel_id: string}[],
  teamId: string,
  roles: readonly RoleWithPermissions[] = [],
  locale: string = DEFAULT_LOCALE,
): T | undefined {
  const joinedIds = new Set(memberships.map((membership) => membership.channel_id));
  const defaultChannel = channels.find(isDefaultChannel);
  if ((defaultChannel && joinedIds.has(defaultChannel.id)) || hasPermission(roles, Permissions.JOIN_PUBLIC_CHANNELS)) {
    return defaultChannel;
  }
  const joined = channels
    .filter((channel) => joinedIds.has(channel.id) && channel.type === General.OPEN_CHANNEL)
    .filter((channel) => channelFields(channel).teamId === teamId)
    .sort((a, b) => sortChannelsByDisplayName(locale, a, b));
  return joined[0] ?? defaultChannel;
}

/** `error` is empty for a valid name. */
export function validateDisplayName(intl: IntlShape, displayName?: string): {error: string} {
  if (!displayName) {
    return {error: intl.formatMessage(NAME_REQUIRED)};
  }
  if (displayName.length > MAX_CHANNEL_NAME_LENGTH) {
    return {error: intl.formatMessage(NAME_TOO_LONG, {maxLength: MAX_CHANNEL_NAME_LENGTH})};
  }
  if (displayName.length < MIN_CHANNEL_NAME_LENGTH) {
    return {error: intl.formatMessage(NAME_TOO_SHORT, {minLength: MIN_CHANNEL_NAME_LENGTH})};
  }
  return {error: ''};
}

export function generateChannelNameFromDisplayName(displayName: string): string {
  return cleanUpUrlable(displayName) || generateId();
}
