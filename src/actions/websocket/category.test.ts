import {hearEvents} from '@test/events';
import {aCategory, aPropertyField, aPropertyValue} from '@test/fixtures';
import {signedInServer, type SignedInServer} from '@test/signed_in_server';

import {toggleFavoriteChannel} from '@/actions/remote/category';
import {joinChannel} from '@/actions/remote/channel_join';
import {MANAGED_CHANNEL_CATEGORIES_FIELD, MANAGED_CHANNEL_CATEGORIES_GROUP as GROUP} from '@/constants/category';
import {getChannelCategory, getManagedCategoryForChannel, queryCategoriesById} from '@/database/queries/category';
import {delay} from '@/utils/promises';

test('a category that has just been created takes its place in the order', async () => {
  const {database, server} = await signedInServer();
  await hearEvents(server, () => {
    for (const id of ['a', 'b', 'unnamed']) {
      server.emit('sidebar_category_created', {category: JSON.stringify(aCategory({id, sort_order: -10}))});
    }
    server.emit('sidebar_category_order_updated', {order: ['b', 'unknown', 'a']});
  });
  const categories = await queryCategoriesById(database, ['a', 'b', 'unnamed']).fetch();
  expect(categories.map(({sortOrder}) => sortOrder)).toEqual([2, 0, -10]);
});

test.each([
  ['sidebar_category_created', {category: '{broken'}],
  ['sidebar_category_updated', {updatedCategories: '{broken'}],
  ['sidebar_category_deleted', {category_id: 'unknown'}],
] as const)("after %s with %j the team's categories are fetched", async (name, data) => {
  const {server} = await signedInServer();
  await hearEvents(server, () => server.emit(name, data, {team_id: 'team'}));
  expect((await server.waitForRequest()).path).toBe('/api/v4/users/me/teams/team/channels/categories');
});

test('a category does not stay if it was deleted before the event of its creation is handled', async () => {
  const {database, server} = await signedInServer();
  const category = JSON.stringify(aCategory({id: 'gone'}));
  await hearEvents(server, () => server.emit('sidebar_category_created', {category}, {team_id: 'team'}));
  expect(await queryCategoriesById(database, ['gone']).fetchCount()).toBe(0);
});

test.each([
  {
    name: 'a category changes',
    fetchAgain: ({server}: SignedInServer) => {
      const category = JSON.stringify(aCategory({id: 'gone'}));
      return hearEvents(server, () => server.emit('sidebar_category_created', {category}, {team_id: 'team'}));
    },
  },
  {
    name: 'another channel becomes a favourite',
    fetchAgain: ({serverUrl}: SignedInServer) => toggleFavoriteChannel(serverUrl, 'channel'),
  },
])('a channel keeps its place if it is joined while $name, which fetches the categories', async ({fetchAgain}) => {
  const app = await signedInServer();
  const {serverUrl, database, server} = app;
  server.addChannel({id: 'new', name: 'new', members: ['bob']});
  const release = server.delayAnswer('/channels/categories', {times: 1});
  const fetching = fetchAgain(app);
  await server.waitForRequest('/channels/categories');
  await delay(50);
  await joinChannel(serverUrl, 'team', 'new');
  release();
  await fetching;
  expect((await getChannelCategory(database, 'team', 'new'))?.type).toBe('channels');
});

test('a channel follows the category that an administrator assigns', async () => {
  const {database, server} = await signedInServer({config: {EnableManagedChannelCategories: 'true'}});
  server.state.propertyFields.set(GROUP, 'field', aPropertyField({name: MANAGED_CHANNEL_CATEGORIES_FIELD}));
  const categoryAfter = async (value: string, field_id = 'field', object_type = 'channel') => {
    const values = [server.state.propertyValues.set(GROUP, 'value', aPropertyValue({value, field_id}))];
    const data = {object_type, target_id: 'channel', values: JSON.stringify(values)};
    await hearEvents(server, () => server.emit('property_values_updated', data));
    return (await getManagedCategoryForChannel(database, 'team', 'channel'))?.displayName;
  };
  expect([
    await categoryAfter('Sales'),
    await categoryAfter('Projects'),
    await categoryAfter('Secret', 'another field'),
    await categoryAfter('Somebody', 'field', 'user'),
    await categoryAfter(''),
  ]).toEqual(['Sales', 'Projects', 'Projects', 'Projects', undefined]);
});
