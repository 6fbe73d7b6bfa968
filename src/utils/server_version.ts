import {SupportedServer} from '@/constants/supported_server';

import {isString} from './type_tests';

/** From here on group messages are treated like direct messages. */
export const GM_AS_DM_VERSION = [9, 1, 0] as const;
/** From here on property fields are served by the search route. */
export const PROPERTY_FIELDS_SEARCH_VERSION = [11, 10, 0] as const;
export const CHANNEL_BOOKMARKS_FLAG_REMOVED_VERSION = [11, 10, 0] as const;
export const CUSTOM_PROFILE_ATTRIBUTES_FLAG_REMOVED_VERSION = [11, 10, 0] as const;

/** A part that is not a number counts as equal, so development builds meet every minimum. */
export function isMinimumServerVersion(version: unknown = '', major = 0, minor = 0, patch = 0): boolean {
  if (!version || !isString(version)) {
    return false;
  }
  const parts = version.split('.');
  const differences = [major, minor, patch].map((minimum, index) => parseInt(parts[index] || '0', 10) - minimum);
  return (differences.find(Boolean) ?? 0) >= 0;
}

/** Whether everything works with a server of this version. */
export function isSupportedServer(version: string | undefined): boolean {
  const {MAJOR_VERSION, MIN_VERSION, PATCH_VERSION} = SupportedServer;
  return isMinimumServerVersion(version, MAJOR_VERSION, MIN_VERSION, PATCH_VERSION);
}

/** "9.5.1" of "9.5.1.9.5.1.build", and "10.0.0" of "10". */
export function semverFromServerVersion(version: unknown): string | undefined {
  if (!version || !isString(version)) {
    return undefined;
  }
  const parts = version.split('.');
  return [0, 1, 2].map((index) => parseInt(parts[index], 10) || 0).join('.');
}

/** Whether a lost connection can be resumed. From version 6.5 on, servers have no setting for it. */
export function hasReliableWebsocket(version?: string, enableReliableWebSockets?: string): boolean {
  return (Boolean(version) && isMinimumServerVersion(version, 6, 5)) || enableReliableWebSockets === 'true';
}
