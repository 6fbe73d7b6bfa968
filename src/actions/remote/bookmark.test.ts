import {connectedServer} from '@test/connected_server';
import {aBookmark} from '@test/fixtures';
import {signedInServer, type Situation} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {orThrow} from '@/actions/frame';
import {observeCanAddBookmarks, queryBookmarks} from '@/database/queries/bookmark';

import {createChannelBookmark, deleteChannelBookmark, editChannelBookmark, fetchChannelBookmarks} from './bookmark';

test('a bookmark is created, edited and deleted', async () => {
  const {serverUrl, database} = await signedInServer();
  const titles = async () => (await queryBookmarks(database, 'channel').fetch()).map((row) => row.displayName);
  const {bookmark} = orThrow(await createChannelBookmark(serverUrl, 'channel', aBookmark()));
  expect(await titles()).toEqual(['Handbook']);
  const {bookmarks} = orThrow(
    await editChannelBookmark(serverUrl, 'channel', {id: bookmark.id, display_name: 'Rules'}),
  );
  expect(await titles()).toEqual(['Rules']);
  await deleteChannelBookmark(serverUrl, 'channel', bookmarks.updated.id);
  expect(await titles()).toEqual([]);
});

test('a bookmark that somebody else has just deleted goes without a complaint', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const {bookmark} = orThrow(await createChannelBookmark(serverUrl, 'channel', aBookmark()));
  server.as('bob').request('DELETE', `/api/v4/channels/channel/bookmarks/${bookmark.id}`);
  expect(await deleteChannelBookmark(serverUrl, 'channel', bookmark.id)).not.toHaveProperty('error');
  expect(await queryBookmarks(database, 'channel').fetchCount()).toBe(0);
});

test('what others have changed shows also beneath a newer bookmark that is stored already', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const {bookmarks} = server.state;
  const gone = bookmarks.save(aBookmark({id: 'gone'}));
  await fetchChannelBookmarks(serverUrl, 'channel');
  Object.assign(gone, {delete_at: 10, update_at: 10});
  bookmarks.save(aBookmark({id: 'missed', create_at: 20, update_at: 20}));
  await createChannelBookmark(serverUrl, 'channel', aBookmark({display_name: 'newest'}));
  await fetchChannelBookmarks(serverUrl, 'channel');
  const ids = bookmarks.all().flatMap(({id, delete_at}) => (delete_at ? [] : id));
  expect((await queryBookmarks(database, 'channel').fetchIds()).sort()).toEqual(ids.sort());
});

test('a bookmark that is deleted while the list is on its way stays deleted', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  server.state.bookmarks.save(aBookmark({id: 'gone'}));
  await fetchChannelBookmarks(serverUrl, 'channel');
  server.reset();
  const release = server.delayAnswer('/bookmarks', {times: 1});
  const fetching = fetchChannelBookmarks(serverUrl, 'channel');
  await server.waitForRequest('/bookmarks');
  await handled();
  server.as('alice').request('DELETE', '/api/v4/channels/channel/bookmarks/gone');
  await handled();
  release();
  await fetching;
  expect(await queryBookmarks(database, 'channel').fetchIds()).toEqual([]);
});

test('a server without bookmarks is not asked', async () => {
  const {serverUrl, server} = await signedInServer({config: {Version: '9.11.0', FeatureFlagChannelBookmarks: 'false'}});
  expect(await fetchChannelBookmarks(serverUrl, 'channel')).toEqual({bookmarks: []});
  expect(server.requests).toEqual([]);
});

test.each<{name: string; type: 'O' | 'P' | 'G'; canAdd: boolean} & Situation>([
  {name: 'a public channel', type: 'O', canAdd: true},
  {name: 'a private channel', type: 'P', canAdd: false},
  {name: 'a group conversation', type: 'G', canAdd: true},
  {name: 'an old server', type: 'O', canAdd: false, config: {Version: '9.3.9'}},
  {name: 'a guest', type: 'G', canAdd: false, prepare: ({user}) => (user('alice').roles = 'system_guest')},
])('with the right for public channels alone, $name: $canAdd', async ({type, canAdd, config, prepare}) => {
  const {database} = await signedInServer({
    config,
    prepare: (server) => {
      server.addChannel({id: 'here', type});
      prepare?.(server);
      server.state.roles.forEach((role) => {
        role.permissions = role.permissions.filter((name) => name !== 'add_bookmark_private_channel');
      });
    },
  });
  expect(await firstValueFrom(observeCanAddBookmarks(database, 'here'))).toBe(canAdd);
});
