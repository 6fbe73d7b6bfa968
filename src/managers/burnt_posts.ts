import {removeExpiredBoRPosts} from '@/actions/local/retention';
import {MINUTE} from '@/constants/durations';
import {openDatabases} from '@/database/manager/open_databases';
import {startDetached} from '@/utils/detached';

/**
 * Deletes expired burn-on-read posts every minute, also those that no list shows. Not at once: the server's time is
 * only known after its first answer, and a device whose clock is ahead would delete what still has some minutes left.
 */
export function watchBurntPosts(): void {
  setInterval(removeBurntPosts, MINUTE);
}

function removeBurntPosts() {
  for (const serverUrl of openDatabases.serverDatabases.keys()) {
    startDetached(removeExpiredBoRPosts(serverUrl), 'Removing burnt posts');
  }
}
