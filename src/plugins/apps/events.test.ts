/*
 * Checks when an announced dialog reaches the screen. The event and the trigger id must have
 * arrived for the same server, in either order, that server must be the active one, and the user
 * must have stopped typing. Navigation is replaced by a spy in each test, so an opened dialog
 * shows up as a recorded call.
 */
import {signedInServer} from '@test/signed_in_server';

import {setTriggerId} from '@/actions/slots';
import {Screens} from '@/constants/screens';
import * as navigation from '@/managers/navigation/navigate';
import {noteTyped} from '@/utils/hands';
import {delay} from '@/utils/promises';

import {handleOpenDialogEvent} from './events';

afterEach(() => jest.restoreAllMocks());

const config = {trigger_id: 'mine', url: '', dialog: {title: 'Feedback', elements: []}};

const announce = (serverUrl: string) =>
  handleOpenDialogEvent(serverUrl, {
    event: 'open_dialog',
    data: {dialog: JSON.stringify(config)},
    broadcast: {user_id: '', channel_id: '', team_id: ''},
    seq: 1,
  });

test.each(['event', 'answer'])(
  'a dialog opens once it is announced and asked for: the %s comes first',
  async (first) => {
    const open = jest.spyOn(navigation, 'navigateToScreen').mockReturnValue();
    const {serverUrl} = await signedInServer();
    const steps = [() => announce(serverUrl), async () => setTriggerId(serverUrl, 'mine', 'channel')];
    // `begin` and `end` are the two halves in the order under test. After the first half alone
    // nothing may open.
    const [begin, end] = first === 'event' ? steps : steps.toReversed();

    // The same trigger id is completed for a server that is not active. It must neither open a
    // dialog there nor count for the server under test.
    setTriggerId('http://another', 'mine', 'channel');
    await announce('http://another');
    await begin();
    expect(open).not.toHaveBeenCalled();
    await end();
    // `setTriggerId` opens the dialog in the background, so awaiting another announcement gives
    // that time to finish. It also repeats the event, which must not open the dialog a second
    // time.
    await announce(serverUrl);
    expect(open.mock.calls).toEqual([[Screens.DIALOG_ROUTER, {config, channelId: 'channel'}]]);
  },
);

test('a dialog does not open over another server, which would get its answers', async () => {
  const open = jest.spyOn(navigation, 'navigateToScreen').mockReturnValue();
  const {serverUrl} = await signedInServer();
  await announce(serverUrl);
  // Signing in to a second server makes that one active, before the trigger id of the first
  // arrives.
  await signedInServer();
  setTriggerId(serverUrl, 'mine', 'channel');
  await announce(serverUrl);
  expect(open).not.toHaveBeenCalled();
});

test('a dialog waits while the user is in the middle of a sentence', async () => {
  const open = jest.spyOn(navigation, 'navigateToScreen').mockReturnValue();
  const {serverUrl} = await signedInServer();
  noteTyped();
  setTriggerId(serverUrl, 'mine', 'channel');
  const announced = announce(serverUrl);
  await delay(1000);
  noteTyped();
  // This is 2.5 seconds after the first keystroke but only 1.5 after the second, so the dialog
  // stays closed only if the second one started the wait anew.
  await delay(1500);
  expect(open).not.toHaveBeenCalled();
  await announced;
  expect(open).toHaveBeenCalledTimes(1);
});
