import {answerAlert} from '@test/alerts';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {NetworkManager} from '@/client/network_manager';
import {getPreauthSecret} from '@/database/credentials';
import {getServer} from '@/database/queries/servers';
import {switchToServerAndLogin} from '@/managers/session/switching';
import {terminateSession} from '@/managers/session/termination';
import {WebsocketManager} from '@/managers/websocket/manager';
import {getIntlShape} from '@/utils/intl';

import {saveServer} from './save';

const save = (url: string, displayName: string, preauthSecret = '') =>
  saveServer({url, displayName, preauthSecret}, getIntlShape());

test('a new name is stored without asking the server, unless another server has it', async () => {
  const other = await signedInServer();
  expect(await save(other.serverUrl, 'Taken')).toBeUndefined();
  const {serverUrl, server} = await signedInServer();

  expect(await save(serverUrl, 'TAKEN')).toMatchObject({field: 'displayName'});
  expect(await save(serverUrl, 'PRACTICE', '  ')).toBeUndefined();
  expect((await getServer(serverUrl))?.displayName).toBe('PRACTICE');
  expect(server.requests).toEqual([]);
});

test('a refused secret changes nothing, and an accepted one is used at once', async () => {
  const {serverUrl, server, client} = await signedInServer();
  server.state.preauthSecret = 'sesame';

  expect(await save(serverUrl, 'Renamed', 'barley')).toMatchObject({
    field: 'preauthSecret',
    message: expect.stringContaining('invalid'),
  });
  expect(NetworkManager.getClient(serverUrl)).toBe(client);
  expect((await getServer(serverUrl))?.displayName).toBe('Practice');

  expect(await save(serverUrl, 'Renamed', ' sesame ')).toBeUndefined();
  expect(await getPreauthSecret(serverUrl)).toBe('sesame');
  expect(await NetworkManager.getClient(serverUrl).getMe()).toMatchObject({id: 'user'});
});

test('a new secret of a server that is signed out lets the user in there', async () => {
  const {serverUrl, server} = await signedInServer();
  await terminateSession(serverUrl);
  server.state.preauthSecret = 'sesame';
  const onDone = jest.fn();
  await switchToServerAndLogin(serverUrl, getIntlShape(), onDone);
  expect((await answerAlert('OK')).message).toContain('secret is invalid');

  expect(await save(serverUrl, 'Practice', 'sesame')).toBeUndefined();
  server.answerWith(403, '/ping', {times: 1});
  await switchToServerAndLogin(serverUrl, getIntlShape(), onDone);
  await switchToServerAndLogin(serverUrl, getIntlShape(), onDone);
  expect(onDone).toHaveBeenCalledWith(expect.objectContaining({config: server.state.config}));
});

test('a socket that is refused for its old secret connects with the new one', async () => {
  const {serverUrl, server} = await connectedServer();
  server.drop(({headers}) => 'upgrade' in headers && headers['x-tavrinelle-preauth-secret'] !== 'sesame');
  server.dropSockets();
  await eventually(() => expect(WebsocketManager.isConnected(serverUrl)).toBe(false));

  await save(serverUrl, 'Practice', 'sesame');

  await eventually(() => expect(WebsocketManager.isConnected(serverUrl)).toBe(true));
});
