import {listenTo} from '@test/listening';
import {type Reply, type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {NetworkManager} from '@/client/network_manager';
import {Events} from '@/constants/events';
import {getServerCredentials, setServerCredentials} from '@/database/credentials';
import {getErrorMessage, isConnectionError} from '@/utils/errors';
import {getIntlShape} from '@/utils/intl';

import type {Client} from './index';

let server: ScriptedServer;
let client: Client;

beforeEach(async () => {
  server = await startScriptedServer();
  client = await NetworkManager.createClient(server.url, 'token', 'secret');
});
afterEach(() => server.stop());

const post = () =>
  client.doFetch('/api/v4/users/id1/patch?term=private', {method: 'post'}).catch((error: unknown) => error);

test('a request carries the session, and the CSRF token unless it only reads', async () => {
  client.setCSRFToken('csrf');
  await client.doFetch('/x', {method: 'get', headers: {Accept: 'text/plain'}});
  expect(await post()).toEqual({});

  const [reading, writing] = server.received.map(({headers}) => headers);
  expect(reading.accept).toBe('text/plain');
  expect(reading['x-csrf-token']).toBeUndefined();
  expect(writing).toMatchObject({
    accept: 'application/json',
    authorization: 'BEARER token',
    'user-agent': expect.stringMatching(/^Tavrinelle Mobile\/.*\+.* \(.*; .*; .*\)$/),
    'x-csrf-token': 'csrf',
    'x-requested-with': 'XMLHttpRequest',
    'x-tavrinelle-preauth-secret': 'secret',
  });
});

test.each<{reply: Reply; error: {message: string} & Record<string, unknown>}>([
  {
    reply: {status: 500, body: {id: 'api.broken', message: 'Broken'}},
    error: {message: 'Broken', server_error_id: 'api.broken', status_code: 500},
  },
  {reply: {status: 502, body: '<html>'}, error: {message: 'Response with status code 502', status_code: 502}},
  {
    reply: {status: 400, body: {id: 7, message: {}}},
    error: {message: 'Response with status code 400', server_error_id: undefined},
  },
  {reply: 'drop', error: {message: 'Received invalid response from the server.'}},
])('a failure is thrown as "$error.message", and its text names no ids', async ({reply, error}) => {
  server.replyWith(reply);
  const thrown = await post();
  expect(Object.assign({}, thrown)).toMatchObject(error);
  expect(isConnectionError(thrown)).toBe(reply === 'drop');
  expect(String(thrown)).toBe(`${error.message}: /api/v4/users/<filtered>/patch?<filtered>`);
});

test('the user is told whether a server is out of reach or slow', async () => {
  const told: string[] = [];
  for (const reply of ['drop', 'stall'] as const) {
    server.replyWith(reply);
    const error = await client.doFetch('/x', {method: 'post', timeoutInterval: 50}).catch((thrown: unknown) => thrown);
    told.push(getErrorMessage(error, getIntlShape('en')));
  }
  expect(told).toEqual([
    expect.stringMatching(/^Couldn't reach/),
    expect.stringMatching(/^No answer has come in time/),
  ]);
});

test("a hotel network's own page is no success", async () => {
  server.replyWith({body: '<html>'});
  expect(isConnectionError(await post())).toBe(true);
});

test('each change of the version is told once, also by a refusal, but not by what may be cached', async () => {
  const told: string[] = [];
  listenTo(Events.SERVER_VERSION_CHANGED, ({serverVersion}) => told.push(serverVersion));
  const replies: Reply[] = [
    {headers: {'X-Version-Id': '9.5.1.9.5.1.build'}},
    {headers: {'X-Version-Id': '9.5.1'}},
    {headers: {'X-Version-Id': '8.0.0', 'Cache-Control': 'max-age=60'}},
    {headers: {'X-Version-Id': '10'}, status: 403},
  ];
  for (const reply of replies) {
    server.replyWith(reply);
    await post();
  }
  expect(told).toEqual(['9.5.1', '10.0.0']);
});

test('a renewed token is sent and stored with the secret that was set', async () => {
  server.replyWith({headers: {token: 'renewed'}});
  await post();
  await post();
  expect(server.received[1].headers.authorization).toBe('BEARER renewed');
  expect(await getServerCredentials(server.url)).toMatchObject({token: 'renewed', preauthSecret: 'secret'});
});

test('making a client leaves the stored credentials alone', async () => {
  await setServerCredentials(server.url, 'token', 'could not be read');
  await NetworkManager.init([{serverUrl: server.url, token: 'token'}]);
  expect((await getServerCredentials(server.url))?.preauthSecret).toBe('could not be read');
});

test.each<{body: unknown; read: (reader: Client) => Promise<unknown>; result: unknown}>([
  {body: 'null', read: (reader) => reader.getMyPreferences(), result: []},
  {body: 'null', read: (reader) => reader.getCommandsList('team'), result: []},
  {body: 'null', read: (reader) => reader.searchPosts('team', 'x', false), result: {order: [], posts: {}}},
  {body: {order: null, posts: null}, read: (reader) => reader.getPosts('channel'), result: {order: [], posts: {}}},
  {body: '<html>', read: (reader) => reader.getCommandsList('team'), result: 'failure'},
  {body: '<html>', read: (reader) => reader.getPosts('channel'), result: 'failure'},
])('a list that arrives as $body is read as $result (%#)', async ({body, read, result}) => {
  server.replyWith({body, headers: {'Content-Type': 'application/json'}});
  expect(await read(client).catch(() => 'failure')).toEqual(result);
});
