/*
 * Runs the share form against a signed-in test server, with a test device in the part of the
 * sharing app. The tests follow a share from the notices that replace the form, through typing and
 * sending, to the moment when the app steps back. Where the form alone will do, open renders
 * Share. The two tests in which a second share comes in while the first is open render
 * ShareExtension, since its counter gives the form a new key.
 */
import {renderInApp} from '@test/render';
import {signedInServer, type SignedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {inDraftOrder} from '@/actions/local/draft_change';
import {setCurrentChannelId} from '@/actions/local/system';
import {QX_TABLES} from '@/constants/database';
import type {ServersModel} from '@/database/models/app/servers';
import {getChannelById} from '@/database/queries/channel';
import {getServer} from '@/database/queries/servers';
import {files} from '@/platform/files';
import {shareEntry} from '@/platform/share_entry';
import {testDevice} from '@/platform/testing';
import {delay} from '@/utils/promises';

import {ShareExtension} from '.';
import {Share} from './share';

// Reading a share first awaits openServersOnce. The mock answers at once, so the form works with
// the server that signedInServer has set up.
jest.mock('@/managers/launch/lifecycle', () => ({openServersOnce: async () => ({hasCredentials: true})}));

/**
 * Writes straight into the server's row. If there is no such row, nothing is changed and no error
 * is thrown.
 */
async function changeServer(
  {serverUrl}: SignedInServer,
  change: Partial<Pick<ServersModel, 'identifier' | 'persistenceFlag'>>,
) {
  const server = await getServer(serverUrl);
  await server?.update((row) => {
    Object.assign(row, change);
  });
}

/**
 * The device must hold the share before the form is rendered, because useOpenShare reads it once,
 * on mounting.
 */
function open(value = 'Have a look') {
  testDevice.share.open([{isString: true, value}]);
  renderInApp(<Share />);
}

/**
 * Also false while there is no Send button yet, so a test should wait for true before it takes
 * false as an answer.
 */
const canSend = () => screen.queryByRole('button', {name: 'Send', disabled: false}) !== null;

test.each<[string, (signedIn: SignedInServer) => Promise<unknown>]>([
  ['Not connected to any servers', (signedIn) => changeServer(signedIn, {identifier: ''})],
  ['Sharing unavailable', (signedIn) => changeServer(signedIn, {persistenceFlag: 'zero-persistence'})],
  ['Not a member of any team yet', ({database}) => database.emptyTables([QX_TABLES.SERVER.MY_TEAM])],
])('"%s" stands in the place of the form', async (notice, prepare) => {
  const signedIn = await signedInServer();
  await prepare(signedIn);
  open();
  await screen.findByText(notice);
  expect(screen.queryByRole('button', {name: 'Send'})).toBeNull();
});

test('only a text that the server takes can be sent', async () => {
  // Of the 12 characters allowed, "Have a look" uses 11 and fits, while "Have a longer look" has
  // 18 and does not.
  await signedInServer({config: {MaxPostSize: '12'}, currentChannelId: 'channel'});
  open();
  await waitFor(() => expect(canSend()).toBe(true));
  const field = () => screen.getByLabelText('Enter a message (optional)');
  fireEvent.changeText(field(), 'Have a longer look');
  await screen.findByText(/^Message exceeds the character limit/);
  expect(canSend()).toBe(false);
  // A lone space is far below the limit, so here it is the lack of words that disables the button.
  fireEvent.changeText(field(), ' ');
  expect(canSend()).toBe(false);
});

test('only the user changes the target, and the words stay whatever happens to the channels', async () => {
  const {database, operator} = await signedInServer({currentChannelId: 'channel'});
  const words = () => screen.getByLabelText('Enter a message (optional)').props.value;
  open('Listen');
  await waitFor(() => expect(canSend()).toBe(true));
  fireEvent.changeText(screen.getByLabelText('Enter a message (optional)'), 'Listen to this');
  // The app moves to another channel while the share is open. The share keeps the place it found
  // when it was read, so neither a request to choose nor the new channel's name may appear.
  await act(() => setCurrentChannelId(operator, 'town-square'));
  expect(screen.queryByText('Select channel')).toBeNull();
  expect(screen.queryByText('Town Square')).toBeNull();

  // With its channel gone, the share must ask for another one instead of picking it, and nothing
  // can be sent until then.
  await act(async () => (await getChannelById(database, 'channel'))?.destroyPermanently());
  await screen.findByText('Select channel');
  expect([canSend(), words()]).toEqual([false, 'Listen to this']);

  // Losing the last team after typing must not cost the words either: the field still holds them
  // while the notice is shown.
  await act(() => database.emptyTables([QX_TABLES.SERVER.MY_TEAM]));
  await screen.findByText(/^You are not a member of a team/);
  expect(words()).toBe('Listen to this');
});

test('a further share begins anew, even if it looks like the unfinished one', async () => {
  await signedInServer({currentChannelId: 'channel'});
  // Both shares hold the same items and so get the same key in readShare. The typed words would
  // come back if useOpenShare did not forget them when the first form is unmounted.
  const items = [{isString: true, value: 'Have a look'}];
  const field = () => screen.findByLabelText('Enter a message (optional)');
  testDevice.share.open(items);
  renderInApp(<ShareExtension />);
  fireEvent.changeText(await field(), 'For the boss only');
  act(() => testDevice.share.open(items));
  await waitFor(async () => expect(await field()).toHaveProp('value', 'Have a look'));
});

test('a further share stays open when the last one is sent at last', async () => {
  const {serverUrl, server} = await signedInServer({currentChannelId: 'channel'});
  // Does nothing until the queued callback below has run and put the promise's resolve here.
  let goOn = () => {};
  // Occupies the draft queue of the channel, so that the first share is still unfinished when the
  // second one comes.
  const slowWrite = inDraftOrder(serverUrl, 'channel', '', () => new Promise<void>((resolve) => (goOn = resolve)));
  testDevice.share.open([{isString: true, value: 'Have a look'}]);
  renderInApp(<ShareExtension />);
  await waitFor(() => expect(canSend()).toBe(true));
  fireEvent.press(screen.getByRole('button', {name: 'Send'}));
  act(() => testDevice.share.open([{isString: true, value: 'And another'}]));
  await screen.findByDisplayValue('And another');
  goOn();
  await slowWrite;
  await waitFor(() => expect(server.state.posts.all()).toHaveLength(1));
  // By now shareEntry is open again, for the second share, and leaveShare closes it only if it is
  // not.
  expect(shareEntry.isOpen()).toBe(true);
});

test('the next share deletes the files of one behind which Android has ended the app', async () => {
  // Stands for a copy left by a share that was never closed. Reading the next share removes it,
  // even if that one holds only text.
  const forgotten = `${files.cacheDir}/shared/1/photo.jpg`;
  await files.writeText(forgotten, 'A photo');
  testDevice.share.open([{isString: true, value: 'Have a look'}]);
  await shareEntry.getSharedData();
  expect(files.exists(forgotten)).toBe(false);
});

test('the app goes back to the other one only once the message is posted, and stays to tell a failure', async () => {
  const {server} = await signedInServer({currentChannelId: 'channel'});
  const hasClosed = jest.fn();
  shareEntry.onClose(hasClosed);
  async function send(value: string) {
    open(value);
    await waitFor(() => expect(canSend()).toBe(true));
    fireEvent.press(screen.getByRole('button', {name: 'Send'}));
    await waitFor(() => expect(hasClosed).toHaveBeenCalled());
    screen.unmount();
  }
  // Just one request is refused.
  server.answerWith(500, 'POST /api/v4/posts', {times: 1});
  await send('Refused');
  // After a failure the share closes too, but leaveShare does not step back, so the user stays
  // where the failure is told.
  expect(testDevice.share.hasSteppedBack).toBe(false);

  // Without this, the call from the first round would satisfy the wait in the second and spoil the
  // check that nothing has closed yet.
  hasClosed.mockClear();
  server.reset();
  const answer = server.stall('POST /api/v4/posts');
  // Not awaited here, because send ends only after the close, which waits for the stalled answer.
  const sent = send('Slow');
  await server.waitForRequest('POST /api/v4/posts');
  // Stays well within the five seconds that leaveShare grants to a sending, so a close by now
  // would be too early.
  await delay(500);
  expect(hasClosed).not.toHaveBeenCalled();
  answer();
  await sent;
  expect(testDevice.share.hasSteppedBack).toBe(true);
});
