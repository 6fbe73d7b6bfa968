import {addCaption, changeRecording, joinCall, raiseHand, setHost} from '@chat_server/state/call';
import {answerAlert} from '@test/alerts';
import {inCall} from '@test/in_call';
import {renderInApp} from '@test/render';
import {act, fireEvent, render, screen, waitFor, within} from '@testing-library/react-native';
import {Dimensions} from 'react-native';

import {LocaleProvider} from '@/components/providers/locale_provider';
import {GLYPHS} from '@/components/vimbra_icon/glyphs';
import {BottomSheetStore} from '@/managers/navigation/sheet';
import {testDevice} from '@/platform/testing';
import {loadTranslation} from '@/utils/locale';

import {setAudioDeviceInfo, setCurrentCallConnected, setMicPermissionsGranted} from '../../current_call';
import {liveConnection} from '../../live_connection';
import {setCallForChannel} from '../../server_calls';
import {DefaultCall, setCurrentCall} from '../../state';
import {CallScreen} from './index';

afterEach(() => {
  setCurrentCall(null);
  liveConnection.current = undefined;
});

async function openCall({locale = 'en', ...options}: {hostId?: string; locale?: string} = {}) {
  const joined = await inCall(options);
  setMicPermissionsGranted(true);
  setCurrentCallConnected(joined.serverUrl, 'channel', 'users');
  await loadTranslation(locale);
  renderInApp(
    <LocaleProvider locale={locale}>
      <CallScreen />
    </LocaleProvider>,
    joined,
  );
  await screen.findByTestId('call.participant.users');
  return {...joined, handled: () => act(joined.handled)};
}

/** The texts of the round buttons. */
const circles = () =>
  ['Leave', 'Speaker', 'React', 'People', 'Thread', 'More'].filter((text) => screen.queryByText(text));

/** The sessions whose picture shows a raised hand. */
const raisedHands = () =>
  ['users', 'others'].filter((id) =>
    within(screen.getByTestId(`call.participant.${id}`)).queryByText(String.fromCodePoint(GLYPHS['hand-right']), {
      includeHiddenElements: true,
    }),
  );

test('only whoever raised a hand shows one; the first is named, also aloud, with the number of the others', async () => {
  const {server, mine, bobs, handled} = await openCall();
  raiseHand(server.state, mine, true);
  await handled();
  await screen.findByText('You raised a hand');
  expect(raisedHands()).toEqual(['users']);
  server.state.clock.at(server.state.clock.now() - 1000, () => raiseHand(server.state, bobs, true));
  await handled();
  await screen.findByText('Bob Baker +1 more raised a hand');
  expect(testDevice.announcer.spoken()).toEqual(['You raised a hand', 'Bob Baker +1 more raised a hand']);
});

test('the sentence about a raised hand of one\'s own agrees with "you"', async () => {
  const {server, mine, handled} = await openCall({locale: 'fr'});
  raiseHand(server.state, mine, true);
  await handled();
  await screen.findByText('Vous avez levé la main');
});

test('the thread has a button of its own until there is more to offer', async () => {
  const {server, call, bobs, handled} = await openCall({hostId: 'other'});
  expect(circles()).toEqual(['Leave', 'Speaker', 'React', 'People', 'Thread']);
  addCaption(server.state, bobs, 'Hello');
  await handled();
  await waitFor(() => expect(circles()).toEqual(['Leave', 'Speaker', 'React', 'People', 'More']));

  setHost(server.state, call, 'user');
  changeRecording(server.state, call, {start_at: 5});
  await handled();
  fireEvent.press(screen.getByText('More'));
  const menu = render(<>{BottomSheetStore.get()?.renderContent()}</>);
  ['Stop Recording', 'Call Thread', 'Show live captions'].forEach((text) => menu.getByText(text));
});

test('a double press on "Record" does not ask at once whether to stop', async () => {
  const window = Dimensions.get('window');
  Dimensions.set({window: {...window, width: window.height, height: window.width}});
  testDevice.facts.setTablet(true);
  await openCall();
  fireEvent.press(screen.getByText('Record'));
  fireEvent.press(await screen.findByText('Stop Recording'));
  expect(testDevice.alerts.current()).toBeUndefined();
  act(() => Dimensions.set({window}));
});

test('whoever the server does not name among those in the call can still leave it', async () => {
  const {serverUrl} = await openCall();
  act(() => setCallForChannel(serverUrl, 'channel', {...DefaultCall, id: 'call', channelId: 'channel'}));
  await screen.findByText('Joining...');
  fireEvent.press(screen.getByText('Leave'));
  await answerAlert('Leave call');
});

test('a headset takes the place of the earpiece, and the sound goes where the user sends it', async () => {
  await openCall();
  const choose = jest.fn();
  liveConnection.current = {setUserSelectedAudioRoute: choose, disconnect: () => {}} as never;
  act(() =>
    setAudioDeviceInfo({
      selectedAudioDevice: 'WiredHeadset',
      availableAudioDeviceList: ['Earpiece', 'Speakerphone', 'WiredHeadset'],
    }),
  );
  fireEvent.press(screen.getByText('Headset'));
  const menu = render(<>{BottomSheetStore.get()?.renderContent()}</>);
  expect(menu.queryByText('Phone')).toBeNull();
  menu.getByText('Headset');
  fireEvent.press(menu.getByText('Speaker'));
  await waitFor(() => expect(choose).toHaveBeenCalledWith('Speakerphone'));
  expect(testDevice.calls.state.route.selectedAudioDevice).toBe('Speakerphone');
});

test('without the permission the microphone cannot be opened, and a bar says why', async () => {
  testDevice.permissions.set('recordAudio', 'blocked');
  const {server} = await openCall();
  expect(screen.getByTestId('mute-unmute')).toBeEnabled();
  act(() => setMicPermissionsGranted(false));
  expect(screen.getByTestId('mute-unmute')).toBeDisabled();
  fireEvent.press(screen.getByLabelText('Dismiss'));
  await waitFor(() => expect(screen.queryByText(/to grant Tavrinelle access to your microphone/)).toBeNull());
  joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'second'});
  await waitFor(() => expect(screen.getAllByText(/bob/i)).toHaveLength(2));
});
