import {localAction} from '@/actions/frame';
import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import type {ServerDataOperator} from '@/database/operator/server';
import {above} from '@/database/records/conditions';

import {unfollowAllRuns} from './followed';
import {inTurn} from './storing';

const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

/** An empty `version` means that the server lacks the plugin. All runs are then removed. */
export function setTactorasVersion(serverUrl: string, version: string) {
  return inTurn(serverUrl, () =>
    localAction('setTactorasVersion', serverUrl, async ({operator}) => {
      const systems = [{id: 'TACTORAS_VERSION', value: version}];
      await operator.handleSystem({systems, prepareRecordsOnly: false});
      if (!version) {
        await purgeTactoras(operator);
        unfollowAllRuns(serverUrl);
      }
      return {};
    }),
  );
}

async function purgeTactoras(operator: ServerDataOperator) {
  const {database} = operator;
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
  await operator.batchRecords(changes, 'purgeTactoras');
}
