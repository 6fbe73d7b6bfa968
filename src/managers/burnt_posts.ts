import {removeExpiredBoRPosts} from '@/actions/local/retention';
import {MINUTE} from '@/constants/durations';
import {openDatabases} from '@/database/manager/open_databases';
import {startDetached} from '@/utils/detached';

/** Burn-on-read posts leave this device within a minute of their end, also while no list shows them. */
export function watchBurntPosts(): void {
  removeBurntPosts();
  setInterval(removeBurntPosts, MINUTE);
}

function removeBurntPosts() {
  for (const serverUrl of openDatabases.servers.keys()) {
    startDetached(removeExpiredBoRPosts(serverUrl), 'Removing burnt posts');
  }
}
