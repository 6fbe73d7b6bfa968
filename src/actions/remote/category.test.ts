import {categoriesOf, saveCategories} from '@chat_server/state/category';
import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {sidebarOf} from '@test/sidebar';
import {signedInServer} from '@test/signed_in_server';

import {toggleCollapseCategory} from '@/actions/local/category';
import {makeManagedCategoryId, removeChannelFromManagedCategoryIfNeeded} from '@/actions/local/managed_category';
import {SECOND} from '@/constants/durations';
import {getCategoryById} from '@/database/queries/category';
import {handleReconnect} from '@/managers/websocket/slots';

import {fetchCategories, toggleFavoriteChannel} from './category';
import {joinChannel} from './channel_join';
import {handleReconnect as synchronise} from './sync/reconnect';

const BOTH = ['channel', 'town-square'];
const config = {EnableManagedChannelCategories: 'true'};

test('a favourite goes back to the top of the category for its kind', async () => {
  let directId = '';
  const {serverUrl, database} = await signedInServer({
    prepare: (server) => {
      directId = server.addConversation('alice', 'bob').id;
    },
  });

  await toggleFavoriteChannel(serverUrl, 'town-square');
  await toggleFavoriteChannel(serverUrl, directId);
  expect(await sidebarOf(database)).toEqual({Favorites: [directId, 'town-square'], Channels: ['channel']});

  await toggleFavoriteChannel(serverUrl, 'town-square');
  await toggleFavoriteChannel(serverUrl, directId);
  expect(await sidebarOf(database)).toEqual({Channels: ['town-square', 'channel'], 'Direct Messages': [directId]});
});

test('a refused favourite moves nothing', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(403, 'PUT');
  expect(await toggleFavoriteChannel(serverUrl, 'channel')).toHaveProperty('error');
  expect(await sidebarOf(database)).toEqual({Channels: BOTH});
});

test('a favourite keeps those that another device has chosen while this one heard nothing', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const [favorites] = categoriesOf(server.state, 'user', 'team');
  saveCategories(server.state, 'user', 'team', [{...favorites, channel_ids: ['town-square']}]);
  expect(await sidebarOf(database)).toEqual({Channels: BOTH});

  await toggleFavoriteChannel(serverUrl, 'channel');
  expect(await sidebarOf(database)).toEqual({Favorites: BOTH});
  expect(categoriesOf(server.state, 'user', 'team')[0].channel_ids).toEqual(BOTH);
});

test("categories in whose place a proxy's page came are fetched again: without them, no channel shows", async () => {
  const {serverUrl, database, server} = await connectedServer();
  handleReconnect.fill(synchronise);
  await database.table('Category').destroyAllPermanently();
  server.answerByProxy(404, '/categories', {times: 1});
  stopClock();
  await synchronise(serverUrl);
  expect(await sidebarOf(database)).toEqual({});
  await eventually(async () => {
    jest.advanceTimersByTime(SECOND);
    expect(await sidebarOf(database)).toEqual({Channels: BOTH});
  });
});

describe('managed categories', () => {
  async function managedServer() {
    const signedIn = await signedInServer({config});
    signedIn.server.state.managedCategories.set('channel', 'Floor 10').set('town-square', 'Floor 2');
    await fetchCategories(signedIn.serverUrl, 'team', {prune: true});
    return signedIn;
  }

  test('stand first in numeric order, stay collapsed, and go when the server drops them', async () => {
    const {serverUrl, database, server} = await managedServer();
    expect(Object.keys(await sidebarOf(database))).toEqual(['Floor 2', 'Floor 10', 'Channels']);
    const id = makeManagedCategoryId('team', 'Floor 10');
    await toggleCollapseCategory(serverUrl, id);

    server.state.managedCategories.set('town-square', '');
    await fetchCategories(serverUrl, 'team', {prune: true});

    expect(await sidebarOf(database)).toEqual({'Floor 10': ['channel'], Channels: BOTH});
    expect((await getCategoryById(database, id))?.collapsed).toBe(true);
  });

  test.each([
    {name: 'Floor 1', order: ['Floor 1', 'Floor 2', 'Floor 10', 'Channels'], holds: ['new'], outlivesIt: false},
    {name: 'Floor 10', order: ['Floor 2', 'Floor 10', 'Channels'], holds: ['channel', 'new'], outlivesIt: true},
  ])('a joined channel is filed under $name', async ({name, order, holds, outlivesIt}) => {
    const {serverUrl, database, server} = await managedServer();
    server.addChannel({id: 'new', name: 'new', members: []});
    server.answerWith(200, '/channel/values/new', {body: [{value: name}]});

    await joinChannel(serverUrl, 'team', 'new');
    const sidebar = await sidebarOf(database);
    expect([Object.keys(sidebar), sidebar[name]]).toEqual([order, holds]);

    await removeChannelFromManagedCategoryIfNeeded(serverUrl, 'team', 'new');
    expect(Boolean(await getCategoryById(database, makeManagedCategoryId('team', name)))).toBe(outlivesIt);
  });
});
