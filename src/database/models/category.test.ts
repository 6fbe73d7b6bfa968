import {emptyServerDatabase, storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';

import type {CategoryModel} from './category';

const {CATEGORY, CATEGORY_CHANNEL, CHANNEL, MY_CHANNEL} = QX_TABLES.SERVER;

let database: Database;
let category: CategoryModel;
beforeEach(async () => {
  database = await emptyServerDatabase();
  [category] = await storeRows(database.table(CATEGORY), {id: 'favorites'});
  await storeRows(database.table(CHANNEL), {id: 'open'}, {id: 'archived', deleteAt: 1}, {id: 'left'});
  await storeRows(database.table(MY_CHANNEL), {id: 'open'}, {id: 'archived'});
  await storeRows(database.table(CATEGORY_CHANNEL), {categoryId: 'another', channelId: 'open'});
});
afterEach(() => database.close());

async function link(channelId: string, sortOrder = 0) {
  const [row] = await storeRows(database.table(CATEGORY_CHANNEL), {categoryId: category.id, channelId, sortOrder});
  return row;
}

test("lists its channels in the order of their links, and the user's state in the joined ones", async () => {
  await link('archived', 1);
  await link('left', 0);
  expect((await category.toCategoryWithChannels()).channel_ids).toEqual(['left', 'archived']);
  expect(await category.myChannels.fetchIds()).toEqual(['archived']);
});
