import {requestAction} from '@/actions/frame';
import {SECOND} from '@/constants/durations';
import {logDebug} from '@/utils/log';

const REFRESH_THROTTLE = 2 * SECOND;

const lastRefreshTimes = new Map<string, number>();

/** The server's own count. Nothing when it cannot be had, as from a server without the plugin. */
export async function fetchPushBadge(serverUrl: string): Promise<number | undefined> {
  const result = await requestAction(
    'fetchPushBadge',
    serverUrl,
    async (client) => ({answer: await client.getPushBadgeCount()}),
    {logText: 'VESK badge: không lấy được badge từ plugin', logoutCheck: 'off'},
  );
  if ('error' in result) {
    return undefined;
  }
  const count = result.answer?.count;
  if (typeof count === 'number' && Number.isInteger(count) && count >= 0) {
    return count;
  }
  logDebug('VESK badge: plugin trả dữ liệu không hợp lệ', result.answer);
  return undefined;
}

/** Asks the server to count anew, after a change of settings that decide what counts. */
export async function requestBadgeRefresh(serverUrl: string): Promise<void> {
  if (Date.now() - (lastRefreshTimes.get(serverUrl) ?? 0) < REFRESH_THROTTLE) {
    return;
  }
  lastRefreshTimes.set(serverUrl, Date.now());
  await requestAction(
    'requestBadgeRefresh',
    serverUrl,
    async (client) => ({answer: await client.refreshBadgeCount()}),
    {
      logText: 'VESK badge: không gọi được refresh',
      logoutCheck: 'off',
    },
  );
}

/** The sum over all servers; one that gives no count adds its local mentions. */
export async function computeAppBadge(
  servers: ReadonlyArray<{serverUrl: string; localMentions: number}>,
): Promise<{count: number; fromPlugin: boolean}> {
  const counts = await Promise.all(servers.map(({serverUrl}) => fetchPushBadge(serverUrl)));
  return {
    count: servers.reduce((sum, {localMentions}, index) => sum + (counts[index] ?? localMentions), 0),
    fromPlugin: counts.some((count) => count !== undefined),
  };
}
