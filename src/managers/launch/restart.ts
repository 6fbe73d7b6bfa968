import {openDatabases} from '@/database/manager/open_databases';
import {reloadApp} from '@/platform/runtime';
import {startDetached} from '@/utils/detached';
import {withTimeLimit} from '@/utils/promises';
import {isPresent} from '@/utils/type_tests';

const LONGEST_WRITE_MS = 2000;

/**
 * Starts the app anew once it has stored what it is storing. On a phone the process lives on: a write that was cut off
 * would keep the database locked.
 */
export function restartApp(reason: string): void {
  const open = [openDatabases.appDatabase, ...openDatabases.serverDatabases.values()].filter(isPresent);
  const written = Promise.all(open.map(({database}) => database.halt()));
  startDetached(
    withTimeLimit(written, LONGEST_WRITE_MS).finally(() => reloadApp(reason)),
    'Waiting for the last write',
  );
}
