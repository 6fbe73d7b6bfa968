import {DatabaseManager} from '@/database/manager';
import {openDatabases} from '@/database/manager/open_databases';
import {writeLine} from '@/utils/log';

import {compare, type Figure, type Round} from './measure';

const SERVERS = ['one', 'two', 'three', 'four', 'five'].map((name) => `https://${name}.example.com`);

/** The files are on a simulated disk, so only the work of the app and of SQLite is measured. */
export async function* serversSuite(): AsyncIterable<Figure> {
  writeLine.fill(() => {});
  // Opens all five once before any round is timed, so the rounds do not include that first
  // opening.
  await DatabaseManager.init(SERVERS);
  yield await compare("a start that opens five servers' databases, to one that opens one", 4, {
    ours: starting(SERVERS),
    plain: starting(SERVERS.slice(0, 1)),
  });
}

function starting(serverUrls: string[]): Round {
  return async () => {
    // Each round starts with nothing open. The databases must be closed before the references to
    // them are dropped below, since they are found through those. After a start, `init` has to
    // open them anew.
    for (const open of [openDatabases.appDatabase, ...openDatabases.serverDatabases.values()]) {
      await open?.database.close();
    }
    openDatabases.appDatabase = undefined;
    openDatabases.serverDatabases.clear();
    return () => DatabaseManager.init(serverUrls);
  };
}
