import {answerAlert} from '@test/alerts';
import {startScriptedServer} from '@test/scripted_server';
import {signedInServer, unknownServer} from '@test/signed_in_server';

import {NetworkManager} from '@/client/network_manager';
import {DatabaseManager} from '@/database/manager';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {connectToServer} from './connect';

const connect = (url: string, displayName = 'New', isWanted = () => true) =>
  connectToServer({url, displayName, preauthSecret: ''}, {intl: getIntlShape(), isWanted});

test.each([
  ['an ordinary server is reached', {}, expect.objectContaining({serverUrl: expect.stringMatching(/^http:.*\d$/)})],
  [
    'one without an identifier is refused',
    {DiagnosticId: ''},
    {field: 'url', message: expect.stringContaining('DiagnosticId')},
  ],
  ['a rooted device is stopped by the gate', {MobileJailbreakProtection: 'true'}, undefined],
])('%s', async (_, config, outcome) => {
  const server = await unknownServer();
  Object.assign(server.state.config, config);
  testDevice.gates.setRooted(true);
  expect(await connect(`${server.url}/`)).toEqual(outcome);
  expect(await connect(`${server.url}/team/channels/town-square`)).toEqual(outcome);
  expect(await connect(`${server.url}/signup_user_complete/?id=x1&redirect_to=/a`)).toEqual(outcome);
});

test.each([
  ['pRACTICE', {field: 'displayName', message: 'You are using this name for another server.'}],
  ['New', {field: 'url', message: 'You are already connected to this server. In your list it is called Practice.'}],
])('a signed-in server entered as %s is refused under every address, and keeps its client', async (name, refusal) => {
  const {serverUrl, client} = await signedInServer();
  expect(await connect(serverUrl, name)).toEqual(refusal);
  const otherAddress = new URL(serverUrl);
  otherAddress.hostname = otherAddress.hostname === 'localhost' ? '127.0.0.1' : 'localhost';
  expect(await connect(otherAddress.origin, name)).toEqual(refusal);
  expect(NetworkManager.getClient(serverUrl)).toBe(client);
});

test('above a server that is down no other one is looked for', async () => {
  await DatabaseManager.init([]);
  const server = await startScriptedServer();
  server.replyWith({}, {status: 429});
  expect(await connect(`${server.url}/chat`)).toHaveProperty('field', 'url');
  expect(server.received.at(-1)?.url).toContain('/chat/');
  await server.stop();
});

test('an attempt that is cancelled during the ping asks nothing more', async () => {
  const server = await unknownServer();
  const isWanted = () => !server.requests.some((request) => request.includes('/ping'));
  expect(await connect(server.url, 'New', isWanted)).toBeUndefined();
  expect(server.requests.at(-1)).toContain('/ping');
});

test.each([
  {button: 'Cancel', outcome: undefined, isAsked: false},
  {button: 'Connect anyway', outcome: expect.objectContaining({config: expect.anything()}), isAsked: true},
])('a server elsewhere without https is asked after "$button": $isAsked', async ({button, outcome, isAsked}) => {
  const server = await unknownServer();
  const attempt = connect(server.url.replace('localhost', '0.0.0.0'));
  expect((await answerAlert(button)).message).toContain('does not answer over https');
  expect(await attempt).toEqual(outcome);
  expect(server.requests.some((request) => request.includes('/ping'))).toBe(isAsked);
});
