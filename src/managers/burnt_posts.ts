import {removeExpiredBoRPosts} from '@/actions/local/retention';
import {MINUTE} from '@/constants/durations';
import {openDatabases} from '@/database/manager/open_databases';
import {startDetached} from '@/utils/detached';

/** Deletes expired burn-on-read posts every minute, also those that no list shows. */
export function watchBurntPosts(): void {
  removeBurntPosts();
  setInterval(removeBurntPosts, MINUTE);
}

function removeBurntPosts() {
  for (const serverUrl of openDatabases.serverDatabases.keys()) {
    startDetached(removeExpiredBoRPosts(serverUrl), 'Removing burnt posts');
  }
}
