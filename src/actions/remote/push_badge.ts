import {requestAction} from '@/actions/frame';
import {SECOND} from '@/constants/durations';
import {createServerStore} from '@/utils/store';

const REFRESH_THROTTLE = 2 * SECOND;

const lastRefreshTimes = createServerStore(0);

/** Asks the server to count anew, after a change of settings that decide what counts. */
export async function requestBadgeRefresh(serverUrl: string): Promise<void> {
  const lastRefreshTime = lastRefreshTimes.of(serverUrl);
  if (Date.now() - lastRefreshTime.get() < REFRESH_THROTTLE) {
    return;
  }
  lastRefreshTime.set(Date.now());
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
