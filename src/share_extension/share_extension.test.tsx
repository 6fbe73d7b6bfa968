import {signedInServer, type SignedInServer} from '@test/signed_in_server';
import {act, fireEvent, render, screen, waitFor} from '@testing-library/react-native';

import {QX_TABLES} from '@/constants/database';
import type {ServersModel} from '@/database/models/app/servers';
import {getServer} from '@/database/queries/servers';
import {testDevice} from '@/platform/testing';

import {ShareExtension} from '.';

jest.mock('@/managers/launch/lifecycle', () => ({openServersOnce: async () => ({hasCredentials: true})}));

const aText = (value: string) => [{isString: true, value}];

async function changeServer(
  {serverUrl}: SignedInServer,
  change: Partial<Pick<ServersModel, 'identifier' | 'persistenceFlag'>>,
) {
  const server = await getServer(serverUrl);
  await server?.update((row) => {
    Object.assign(row, change);
  });
}

async function open(signedIn: SignedInServer, items: object[] = aText('Have a look')) {
  testDevice.share.open(items as ReturnType<typeof aText>);
  render(<ShareExtension />);
  await screen.findByText(/^Share to/);
  return signedIn;
}

const canSend = () => !screen.getByRole('button', {name: 'Send'}).props.accessibilityState?.disabled;

test.each<[string, (signedIn: SignedInServer) => Promise<unknown>]>([
  ['Not connected to any servers', (signedIn) => changeServer(signedIn, {identifier: ''})],
  ['Sharing unavailable', (signedIn) => changeServer(signedIn, {persistenceFlag: 'zero-persistence'})],
  ['Not a member of any team yet', ({database}) => database.emptyTables([QX_TABLES.SERVER.MY_TEAM])],
])('"%s" stands in the place of the form', async (notice, prepare) => {
  const signedIn = await signedInServer();
  await prepare(signedIn);
  await open(signedIn);
  await screen.findByText(notice);
  expect(screen.queryByRole('button', {name: 'Send'})).toBeNull();
});

test('only a text that the server takes can be sent, and a newer share takes the place of the older', async () => {
  await open(await signedInServer({config: {MaxPostSize: '12'}, currentChannelId: 'channel'}));
  await waitFor(() => expect(canSend()).toBe(true));
  const field = () => screen.getByLabelText('Enter a message (optional)');
  fireEvent.changeText(field(), 'Have a longer look');
  await screen.findByText(/^Message exceeds the character limit/);
  expect(canSend()).toBe(false);
  fireEvent.changeText(field(), ' ');
  expect(canSend()).toBe(false);

  await act(async () => testDevice.share.open(aText('Newer')));
  await waitFor(() => expect(field().props.value).toBe('Newer'));
  expect(canSend()).toBe(true);
});
