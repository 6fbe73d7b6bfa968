import {createHash} from 'node:crypto';

import type {ChatServer} from '@chat_server/server';
import {logged} from '@test/log';
import {signedInServer, unknownServer} from '@test/signed_in_server';

import {NetworkManager} from '@/client/network_manager';
import {getServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfigValue} from '@/database/queries/config';
import {getActiveServerUrl} from '@/database/queries/servers';
import {getPushVerificationStatus} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {probeServer} from './ping';
import {login, magicLinkLogin, nativeEntraLogin, ssoLogin, ssoLoginWithCodeExchange} from './sign_in';

afterEach(() => jest.restoreAllMocks());

async function probedServer() {
  const server = await unknownServer();
  server.addUser({id: 'duc', username: 'duc', mfaCode: '123456'});
  await probeServer(server.url);
  return server;
}

function byPassword({url, state}: ChatServer, loginId = 'alice', password = 'practice', mfaToken?: string) {
  return login(url, {loginId, password, mfaToken, config: state.config, serverDisplayName: 'Work'});
}

function byExchange({url, state}: ChatServer, codeVerifier: string) {
  const challenge = createHash('sha256').update('verifier').digest('base64url');
  state.loginCodes.set('code', {userId: 'other', challenge, state: 'state'});
  return ssoLoginWithCodeExchange(url, 'Work', 'id', 'code', {codeVerifier, state: 'state'});
}

function byLink({url, state}: ChatServer, token: string) {
  state.signInLinks.set('once', 'other');
  return magicLinkLogin(url.replace('http://', ''), token);
}

type Way = (server: ChatServer) => ReturnType<typeof login>;

test.each<[string, Way, string]>([
  ['password', (server) => byPassword(server), 'alice'],
  ['password and code', (server) => byPassword(server, 'duc', 'practice', '123456'), 'duc'],
  ['one-time link', (server) => byLink(server, 'once'), 'bob'],
  ['single sign-on exchange', (server) => byExchange(server, 'verifier'), 'bob'],
  ['single sign-on token', (server) => ssoLogin(server.url, 'Work', 'id', server.tokenFor('bob'), 'csrf'), 'bob'],
])('signs in by %s', async (_, signIn, username) => {
  const server = await probedServer();
  EphemeralStore.setPushProxyVerificationState(server.url, 'unknown');

  expect(await signIn(server)).toEqual({failed: false});
  const {database} = getServerDatabaseAndOperator(server.url);
  const user = await getCurrentUser(database);
  const token = (await getServerCredentials(server.url))?.token ?? '';
  expect(user?.username).toBe(username);
  expect(server.state.sessions.get(token)?.user_id).toBe(user?.id);
  expect(await getActiveServerUrl()).toBe(server.url);
  expect(await getConfigValue(database, 'SiteName')).toBe('Tavrinelle');
  expect(await getPushVerificationStatus(database)).toBe('unknown');
});

test.each<[string, Way]>([
  ['a wrong password', (server) => byPassword(server, 'alice', 'wrong')],
  ['a missing code', (server) => byPassword(server, 'duc')],
  ['a used link', (server) => byLink(server, 'used')],
  ['a stolen login code', (server) => byExchange(server, 'guessed')],
  ['a token that the server does not know', (server) => ssoLogin(server.url, 'Work', 'id', 'forged', '')],
  ['a build without device management', (server) => nativeEntraLogin(server.url, 'Work', 'id', 'scope')],
  [
    'a database that cannot be made',
    (server) => {
      jest.spyOn(DatabaseManager, 'createServerDatabase').mockRejectedValueOnce(new Error('no room'));
      return byPassword(server);
    },
  ],
  [
    'a session that the server refuses at once',
    (server) => {
      server.answerWith(401, 'GET /api/v4/users/me', {times: 1, id: 'mfa_required'});
      return byPassword(server);
    },
  ],
  [
    'a token that cannot be stored',
    (server) => {
      testDevice.secureStorage.failNextWrite('rejects');
      return byPassword(server);
    },
  ],
  [
    'a server that cannot be listed',
    (server) => {
      sqlite.failNextWrite();
      return byPassword(server);
    },
  ],
])('%s fails, leaves no session on the device and allows another attempt', async (_, signIn) => {
  const server = await probedServer();

  expect(await signIn(server)).toEqual({failed: true, error: expect.anything()});
  expect(await getServerCredentials(server.url)).toBeUndefined();
  expect(await getActiveServerUrl()).toBe('');
  expect(NetworkManager.findClient(server.url)?.hasToken).toBeFalsy();
  expect(await byLink(server, 'once')).toEqual({failed: false});
});

test.each([
  {request: /license/, told: {error: {status_code: 403}}},
  {request: /users\/me$/, told: {}},
])('whoever the server has accepted is signed in, also if $request fails', async ({request, told}) => {
  const server = await probedServer();
  server.answerByProxy(403, request);

  expect(await byPassword(server)).toMatchObject({failed: false, ...told});
  expect(await getActiveServerUrl()).toBe(server.url);
});

test('the server of a link with a port is asked by https first', async () => {
  const server = await probedServer();

  await byLink(server, 'once');
  expect(logged()).toContain(`https://localhost:${server.port}`);
});

test("a link cannot take over somebody else's session", async () => {
  const {server, database} = await signedInServer();

  expect(await byLink(server, 'once')).toMatchObject({failed: true});
  expect((await getCurrentUser(database))?.username).toBe('alice');
  expect(await NetworkManager.getClient(server.url).getMe()).toMatchObject({username: 'alice'});
});

test('a link to a signed-in server under another address is refused before it is used up', async () => {
  const {server} = await signedInServer();
  const otherAddress = server.url.replace('localhost', '127.0.0.1');
  expect(await byLink({...server, url: otherAddress}, 'once')).toMatchObject({failed: true});
  expect(server.state.signInLinks.has('once')).toBe(true);
});

test.each([
  {status: 401, attempts: 2},
  {status: 403, attempts: 1},
])('an access token refused with $status is tried $attempts times', async ({status, attempts}) => {
  const server = await probedServer();
  jest.spyOn(IntuneManager, 'login').mockResolvedValue({accessToken: 'access', identity: {}});
  server.reset();
  // This route does not belong to the REST interface, so its errors may have no id.
  server.answerWith(status, undefined, {body: 'Refused'});

  expect(await nativeEntraLogin(server.url, 'Work', 'id', 'scope')).toMatchObject({failed: true});
  expect(server.requests).toEqual(Array(attempts).fill('POST /oauth/intune'));
});
