/*
 * Checks a server's version against the minimum that `Calls.RequiredServer` sets for calls, and
 * returns the result unchanged.
 */
import {Calls} from '@/constants/calls';
import {isMinimumServerVersion} from '@/utils/server_version';

export function isSupportedServerCalls(serverVersion?: string): boolean {
  const {MAJOR_VERSION, MIN_VERSION, PATCH_VERSION} = Calls.RequiredServer;
  return isMinimumServerVersion(serverVersion, MAJOR_VERSION, MIN_VERSION, PATCH_VERSION);
}
