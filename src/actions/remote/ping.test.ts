import {signedInServer, unknownServer} from '@test/signed_in_server';

import {storeDeviceToken} from '@/actions/local/global';
import {setSystemValue} from '@/actions/local/system';
import {NetworkManager} from '@/client/network_manager';
import {getExpandedLinks} from '@/database/queries/system';

import {probeServer, releaseProbed} from './ping';
import {getRedirectLocation} from './redirect_location';

const failure = (id: string) => ({error: {intl: expect.objectContaining({id})}});
const UNREACHABLE = failure('mobile.server_ping_failed');

test.each([
  {status: 200, result: {}, keepsClient: true},
  {status: 401, result: failure('mobile.server_requires_client_certificate'), keepsClient: true},
  {status: 403, reason: 'pre-auth', result: {...UNREACHABLE, isPreauthError: true}, keepsClient: true},
  {status: 403, result: UNREACHABLE, keepsClient: false},
])(
  'a ping answered with $status tells its outcome, and keeps its client: $keepsClient',
  async ({status, reason = '', result, keepsClient}) => {
    const server = await unknownServer();
    server.answerWith(status, /ping/, {headers: {'X-Reject-Reason': reason}});

    expect(await probeServer(server.url)).toEqual(result);
    expect(NetworkManager.findClient(server.url) !== undefined).toBe(keepsClient);
  },
);

test.each([200, 404])('a ping answered with %d leaves a signed-in server its client', async (status) => {
  const {server, serverUrl, client} = await signedInServer();
  server.answerWith(status, /ping/);
  await probeServer(serverUrl);
  releaseProbed(serverUrl);

  expect(NetworkManager.getClient(serverUrl)).toBe(client);
  expect(await client.getMe()).toMatchObject({id: 'user'});
});

test.each([
  {stored: 'unknown', answer: 'false', sendsToken: true},
  {stored: 'verified', answer: 'true', sendsToken: false},
])('a push proxy that is $stored is tried with the device token: $sendsToken', async ({stored, answer, sendsToken}) => {
  const {server, serverUrl} = await signedInServer({config: {SendPushNotifications: 'false'}});
  await storeDeviceToken('device');
  await setSystemValue(serverUrl, 'PUSH_VERIFICATION_STATUS', stored);

  expect(await probeServer(serverUrl, {verifyPushProxy: true})).toEqual({canReceiveNotifications: answer});
  expect(server.received[0].url.includes('device_id=device')).toBe(sendsToken);
});

test('links that are expanded at the same time are all remembered', async () => {
  const {server, serverUrl, database} = await signedInServer();
  const links = {'http://s.example/1': 'http://one.example', 'http://s.example/2': 'http://two.example'};
  Object.entries(links).forEach(([short, long]) => server.state.redirects.set(short, long));

  await Promise.all(Object.keys(links).map((link) => getRedirectLocation(serverUrl, link)));
  expect(await getExpandedLinks(database)).toEqual(links);
});
