import {emptyServerDatabase, storeRows} from '@test/server_database';

import {TACTORA_TABLES} from '@/constants/database';

const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

test('a run goes with its own checklists and their items', async () => {
  const database = await emptyServerDatabase();
  const runs = database.table(TACTORA_RUN);
  const checklists = database.table(TACTORA_CHECKLIST);
  const items = database.table(TACTORA_CHECKLIST_ITEM);
  const [run] = await storeRows(runs, {id: 'run'}, {id: 'other'});
  await storeRows(checklists, {id: 'list', runId: 'run'}, {id: 'other', runId: 'other'});
  await storeRows(items, {id: 'item', checklistId: 'list'}, {id: 'other', checklistId: 'other'});

  await database.write(await run.prepareDestroyWithRelations());

  const left = await Promise.all([runs, checklists, items].map((table) => table.fetchIds()));
  expect(left).toEqual([['other'], ['other'], ['other']]);
  await database.close();
});
