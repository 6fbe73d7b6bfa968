import {localAction} from '@/actions/frame';
import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {above} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {unfollowAll} from './followed';
import {inTurn} from './storing';

const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

/** The empty text stands for a server without the plugin, and removes all runs. */
export function setTactorasVersion(serverUrl: string, version: string) {
  return inTurn(serverUrl, () =>
    localAction('setTactorasVersion', serverUrl, async ({database, operator}) => {
      const systems = [{id: 'TACTORAS_VERSION', value: version}];
      await database.write(await operator.handleSystem({systems, prepareRecordsOnly: true}));
      if (!version) {
        await purgeTactoras(database);
        unfollowAll(serverUrl);
      }
      return {};
    }),
  );
}

async function purgeTactoras(database: Database) {
  await database.emptyTables([TACTORA_RUN, TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM]);
  const fetched = await database
    .table(QX_TABLES.SERVER.MY_CHANNEL)
    .where({lastTactoraRunsFetchAt: above(0)})
    .fetch();
  const changes = fetched.map((membership) =>
    membership.prepareUpdate((row) => {
      row.lastTactoraRunsFetchAt = 0;
    }),
  );
  await database.write(changes);
}
