import {listenTo} from '@test/listening';
import {type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {NetworkManager} from '@/client/network_manager';
import {socketClients} from '@/client/websocket/registry';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {Events} from '@/constants/events';
import {DatabaseManager} from '@/database/manager';
import {writeLine} from '@/utils/log';

import {localAction, orThrow, remoteAction, type RemoteActionOptions, requestAction} from './frame';

let server: ScriptedServer;
let log: string[];

beforeAll(() => DatabaseManager.init([]));
beforeEach(async () => {
  server = await startScriptedServer();
  await NetworkManager.createClient(server.url, 'token');
  await DatabaseManager.createServerDatabase({config: {dbName: server.url, serverUrl: server.url}});
  log = [];
  writeLine.fill((level, line) => log.push(`${level}: ${line}`));
});
afterEach(() => server.stop());

function fetchThing(path: string, options?: RemoteActionOptions) {
  return remoteAction(
    'fetchThing',
    server.url,
    async ({client}) => ({thing: await client.doFetch(path, {method: 'get'})}),
    options,
  );
}

function storeUserId(value: string) {
  return localAction('storeUserId', server.url, async ({operator}) => {
    await operator.handleSystem({
      systems: [{id: SYSTEM_IDENTIFIERS.CURRENT_USER_ID, value}],
      prepareRecordsOnly: false,
    });
    return {};
  });
}

test('a refusal becomes a result, and is logged without its ids', async () => {
  server.replyWith({body: [1]}, {status: 403, body: {message: 'No'}}, {status: 403});
  expect(await fetchThing('/api/v4/users/u1')).toEqual({thing: [1]});
  expect(await fetchThing('/api/v4/users/u1')).toMatchObject({error: {status_code: 403}});
  expect(await fetchThing('/api/v4/users/u1', {log: false})).toHaveProperty('error');
  expect(log).toEqual(['debug: error on fetchThing No (403, /api/v4/users/<filtered>)']);
});

test('an action fails without what it needs, and can take that failure over from another', async () => {
  await DatabaseManager.destroyServerDatabase(server.url);
  const noDatabase = {error: new Error(`${server.url} database not found`)};
  expect(await fetchThing('/x')).toEqual(noDatabase);
  expect(await requestAction('outer', server.url, async () => orThrow(await storeUserId('me')))).toEqual(noDatabase);
  expect(log).toContain(`error: Failed storeUserId ${server.url} database not found`);

  NetworkManager.invalidateClient(server.url);
  expect(await fetchThing('/x')).toEqual({error: new Error(`${server.url} client not found`)});
  expect(server.received).toEqual([]);
});

const REFUSAL = JSON.stringify({id: 'session_expired', message: 'Log in again'});

test.each<{
  name: string;
  status?: number;
  path?: string;
  userId?: string;
  logoutCheck?: 'off';
  body?: string;
  ends: boolean;
}>([
  {name: 'a 401 ends the session', ends: true},
  {name: 'the 401 of a proxy, which wants a sign-in of its own, does not', body: '<html>Sign in</html>', ends: false},
  {name: 'a 403 does not', status: 403, ends: false},
  {name: 'a refused sign-in does not', path: '/api/v4/users/login', ends: false},
  {name: 'a 401 before anybody has signed in does not', userId: '', ends: false},
  {name: 'a 401 does not when the check is off', logoutCheck: 'off', ends: false},
])(
  '$name',
  async ({status = 401, path = '/x', userId = 'me', logoutCheck = 'awaited' as const, body = REFUSAL, ends}) => {
    const close = jest.fn();
    jest.spyOn(socketClients, 'get').mockReturnValue({close} as never);
    const onLogout = listenTo(Events.SERVER_LOGOUT);
    await storeUserId(userId);
    server.replyWith({status, body});

    expect(await fetchThing(path, {logoutCheck})).toHaveProperty('error');
    expect(close).toHaveBeenCalledTimes(ends ? 1 : 0);
    expect(onLogout.mock.calls).toEqual(
      ends ? [[{serverUrl: server.url, removeServer: false, isEndedByServer: true}]] : [],
    );
  },
);

test('an ended session is noticed also when the action does not wait for the check', async () => {
  const logout = new Promise((resolve) => listenTo(Events.SERVER_LOGOUT, resolve));
  await storeUserId('me');
  server.replyWith({status: 401, body: REFUSAL});
  await fetchThing('/x');
  expect(await logout).toMatchObject({serverUrl: server.url});
});
