import {emptyServerDatabase, storeRows} from '@test/server_database';
import {firstValueFrom} from 'rxjs';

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

test.each([
  {channel: 'open', canViewArchived: false, current: '', expected: true},
  {channel: 'left', canViewArchived: true, current: 'left', expected: false},
  {channel: 'archived', canViewArchived: true, current: 'archived', expected: true},
  {channel: 'archived', canViewArchived: true, current: 'open', expected: false},
  {channel: 'archived', canViewArchived: false, current: 'archived', expected: false},
])('has channels to show: %j', async ({channel, canViewArchived, current, expected}) => {
  await link(channel);
  expect(await firstValueFrom(category.observeHasChannels(canViewArchived, current))).toBe(expected);
});

test('tells when its first channel comes and its last one goes', async () => {
  const answers: boolean[] = [];
  category.observeHasChannels(false, '').subscribe((answer) => answers.push(answer));
  const row = await link('open');
  await row.destroyPermanently();
  expect(answers).toEqual([false, true, false]);
});

test("lists its channels in the order of their links, and the user's state in the joined ones", async () => {
  await link('archived', 1);
  await link('left', 0);
  expect((await category.toCategoryWithChannels()).channel_ids).toEqual(['left', 'archived']);
  expect(await category.myChannels.fetchIds()).toEqual(['archived']);
});
