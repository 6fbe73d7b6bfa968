import {requestAction} from '@/actions/frame';
import {SECOND} from '@/constants/durations';

const REFRESH_THROTTLE = 2 * SECOND;

const lastRefreshTimes = new Map<string, number>();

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
