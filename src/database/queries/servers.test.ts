import {aPost} from '@test/fixtures';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {DatabaseManager} from '@/database/manager';
import {getAppDatabaseAndOperator, getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {urlSafeBase64Encode} from '@/utils/ids';

import {
  areAllServersSupported,
  getActiveServerUrl,
  getServerByDisplayName,
  getServerByIdentifier,
  observeAllActiveServers,
  getServerDisplayName,
  mayStorePicture,
  queryAllActiveServers,
} from './servers';

const servers = () => getAppDatabaseAndOperator().database.table(QX_TABLES.APP.SERVERS);

beforeEach(() => DatabaseManager.initAppDatabase());
afterEach(() => DatabaseManager.factoryReset());

test('without an app database there are no servers', async () => {
  await DatabaseManager.factoryReset();
  expect([await getActiveServerUrl(), await firstValueFrom(observeAllActiveServers())]).toEqual(['', []]);
});

test.each([
  {name: 'the latest', times: [1, 2], signedOut: '', active: 'b', all: ['b', 'a']},
  {name: 'never a signed-out one', times: [1, 2], signedOut: 'b', active: 'a', all: ['a']},
  {name: 'the first of equal ones, also if never active', times: [0, 0], signedOut: '', active: 'a', all: []},
])('the active server is $name', async ({times, signedOut, active, all}) => {
  const rows = ['a', 'b'].map((url, place) => ({
    url,
    id: url,
    identifier: url === signedOut ? '' : url,
    lastActiveAt: times[place],
  }));
  await storeRows(servers(), ...rows);
  expect([await getActiveServerUrl(), await queryAllActiveServers()?.fetchIds()]).toEqual([active, all]);
  expect(await getServerByIdentifier('')).toBeUndefined();
});

test('a server goes by its address until it has a name, which is found in any case', async () => {
  expect(await getServerDisplayName('a')).toBe('a');
  await storeRows(servers(), {url: 'a', displayName: 'Ärzte'});
  expect(await getServerDisplayName('a')).toBe('Ärzte');
  expect((await getServerByDisplayName('äRZTE'))?.url).toBe('a');
  await storeRows(servers(), {url: 'signed in', displayName: 'ärzte', lastActiveAt: 1});
  expect((await getServerByDisplayName('Ärzte'))?.url).toBe('signed in');
});

test.each([
  ['11.7.0', true],
  ['11.6.9', false],
  [undefined, false],
])('a server at version %s is supported: %s; one that is not open does not count', async (value, expected) => {
  await storeRows(servers(), {url: 'closed', lastActiveAt: 1}, {url: 'open', lastActiveAt: 2});
  await DatabaseManager.initServerDatabase('open');
  const {database} = getServerDatabaseAndOperator('open');
  await storeRows(database.table(QX_TABLES.SERVER.CONFIG), {id: value ? 'Version' : 'Other', value});
  expect(await areAllServersSupported()).toBe(expected);
});

test('pictures are kept of a server that is signed in, but none of a message that burns', async () => {
  const {serverUrl, database} = await signedInServer({posts: [aPost(), aPost({id: 'burning', type: 'burn_on_read'})]});
  await storeRows(database.table('File'), {id: 'hill', postId: 'post'}, {id: 'secret', postId: 'burning'});
  const mayStore = (uri: string) => mayStorePicture(urlSafeBase64Encode(serverUrl), `${serverUrl}/api/v4/${uri}`);
  expect(await Promise.all(['users/bob/image', 'files/hill/preview', 'files/secret/preview'].map(mayStore))).toEqual([
    true,
    true,
    false,
  ]);
  expect(await mayStore('image?url=a')).toBe(true);
  await storeRows(database.table('Post'), {
    id: 'linking',
    type: 'burn_on_read',
    message: '![](https://b.vn/secret.png)',
  });
  expect(await mayStore('image?url=a')).toBe(false);
  await DatabaseManager.updatePersistenceFlag(serverUrl, 'zero-persistence');
  expect(await mayStore('files/hill/preview')).toBe(false);
});
