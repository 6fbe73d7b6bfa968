import {fetchStatusByIds} from '@/actions/remote/status';
import {General} from '@/constants/general';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import {queryAllUsers} from '@/database/queries/user';
import {appState} from '@/platform/app_state';
import {startDetached} from '@/utils/detached';
import {perServer} from '@/utils/per_server';

const polls = perServer(pollWhileShown, (stop) => stop());

/**
 * Servers send no events about other people's statuses. So this fetches them at once, and again every minute.
 * `withOwnStatus` also fetches the user's own status the first time. Does nothing if it is already running.
 */
export function startPeriodicStatusUpdates(serverUrl: string, withOwnStatus = false): void {
  if (!polls.peek(serverUrl)) {
    polls.get(serverUrl);
    poll(serverUrl, withOwnStatus);
  }
}

export function stopPeriodicStatusUpdates(serverUrl: string): void {
  polls.remove(serverUrl);
}

/**
 * Asks again and again who is online. Pauses while the page is behind other tabs: it stays connected, and each poll
 * names everybody who is stored.
 */
function pollWhileShown(serverUrl: string) {
  let isDue = false;
  const pollIfShown = () => {
    isDue = appState.current() === 'background';
    if (!isDue) {
      poll(serverUrl);
    }
  };
  const timer = setInterval(pollIfShown, General.STATUS_INTERVAL);
  const returning = appState.onChange(() => isDue && pollIfShown());
  return () => {
    clearInterval(timer);
    returning.remove();
  };
}

function poll(serverUrl: string, includesMe = false) {
  startDetached(fetchStatuses(serverUrl, includesMe), 'Polling the statuses');
}

async function fetchStatuses(serverUrl: string, includesMe: boolean) {
  const database = findServerDatabase(serverUrl);
  if (!database) {
    return;
  }
  const [myId, userIds] = await Promise.all([getCurrentUserId(database), queryAllUsers(database).fetchIds()]);
  await fetchStatusByIds(serverUrl, includesMe ? userIds : userIds.filter((id) => id !== myId));
}
