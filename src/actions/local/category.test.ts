import {aCategory} from '@test/fixtures';
import {emptyServerDatabase} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';

import {prepareCategoriesAndCategoriesChannels} from './category';

test('pruning moves a link, and drops what is gone or no longer managed', async () => {
  const database = await emptyServerDatabase();
  const operator = new ServerDataOperator(database);
  const store = async (channelsByCategory: Record<string, string[]>) => {
    const categories = Object.entries(channelsByCategory).map(([id, channel_ids]) =>
      aCategory({id, team_id: 'team', channel_ids}),
    );
    await database.write(await prepareCategoriesAndCategoriesChannels(operator, categories, {prune: true}));
  };
  await store({old: ['sales', 'left'], kept: ['art'], 'qx_managed:m': ['art']});
  await store({kept: ['art', 'sales'], 'qx_managed:m': []});

  const links = await database.table('CategoryChannel').sortBy('sortOrder').fetch();
  expect(links.map(({id, categoryId}) => `${id} in ${categoryId}`)).toEqual(['team_art in kept', 'team_sales in kept']);
  expect(await database.table('Category').fetchIds()).toEqual(['kept', 'qx_managed:m']);
});
