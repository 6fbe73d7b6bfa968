import {changeRecording, joinCall} from '@chat_server/state/call';
import {answerAlert} from '@test/alerts';
import {eventually} from '@test/eventually';
import {inCall} from '@test/in_call';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {ChannelInfoEnableCalls} from './channel';
import {type ChannelCalls, useChannelCalls} from './channel_state';
import {handleCallsSlashCommand} from './commands';
import {setCurrentCallConnected} from './current_call';
import {removeFromCall} from './host';
import {leaveCallConfirmation} from './leave';
import {liveConnection} from './live_connection';
import {needsRecordingAlert} from './recording_locks';
import {showRecordingAlerts} from './recording_notices';
import {setConfig} from './server_calls';
import {ChannelInfoStartButton} from './start_button';
import {getCurrentCall, setCurrentCall, setIncomingCalls} from './state';

const intl = getIntlShape();

afterEach(() => {
  setCurrentCall(null);
  setIncomingCalls({incomingCalls: []});
  liveConnection.current = undefined;
});

const commandIn =
  (serverUrl: string) =>
  (text: string, channelId = 'channel') =>
    handleCallsSlashCommand(text, {serverUrl, channelId, rootId: ''}, intl);

test('the host may end the call for everyone, others may only leave', async () => {
  const {server, call, handled} = await inCall();
  const leaving = leaveCallConfirmation(intl);
  expect((await answerAlert('End call for everyone')).buttons).toEqual([
    'Cancel',
    'Leave call',
    'End call for everyone',
  ]);
  expect(await leaving).toBe(true);
  await eventually(() => expect(server.state.calls.size).toBe(0));

  joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'others'});
  joinCall(server.state, {channelId: 'channel', userId: 'user', sessionId: 'users'});
  await handled();
  expect(getCurrentCall()?.hostId).toBe('other');
  const staying = leaveCallConfirmation(intl);
  expect((await answerAlert('Cancel')).buttons).toEqual(['Cancel', 'Leave call']);
  expect([await staying, call.id === getCurrentCall()?.id]).toEqual([false, false]);
});

test('the host removes somebody only after a second thought', async () => {
  const {server, serverUrl, client} = await inCall();
  const remove = (answer: string) =>
    Promise.all([removeFromCall({serverUrl, channelId: 'channel'}, 'others', 'Bob', intl), answerAlert(answer)]);
  const removals = () => server.requests.filter((request) => request.endsWith('/host/remove'));
  await remove('Cancel');
  // The server answers in order: a removal caused by the press would have arrived before this request.
  await client.getMe();
  expect(removals()).toEqual([]);
  await remove('Remove');
  await eventually(() => expect(removals()).toHaveLength(1));
});

test('the host records by command, and hears of the beginning and of the end', async () => {
  const {serverUrl, server, call, handled} = await inCall();
  const command = commandIn(serverUrl);
  setCurrentCallConnected(getCurrentCall()!.serverUrl, 'channel', 'users');
  const notices = showRecordingAlerts(intl);
  needsRecordingAlert();
  expect(await command('/call recording stop')).toMatchObject({error: 'No recording is in progress.'});
  changeRecording(server.state, call, {init_at: 5});
  await handled();
  expect(await command('/call recording stop')).toEqual({handled: true});
  expect(await command('/call recording start')).toEqual({handled: true});
  await eventually(() => expect(getCurrentCall()?.recState?.start_at).toBeGreaterThan(0));
  expect(await answerAlert('Dismiss')).toMatchObject({title: 'You are recording'});
  expect(await command('/call recording start')).toMatchObject({error: 'A recording is already in progress.'});
  expect(await command('/call recording stop')).toEqual({handled: true});
  expect(call.recording?.end_at).toBeGreaterThan(0);
  expect(await answerAlert('Dismiss')).toMatchObject({title: 'Recording has stopped. Processing...'});
  notices.unsubscribe();
});

test('the notice of a recording goes with the call', async () => {
  const {server, call, handled} = await inCall({hostId: 'other'});
  setCurrentCallConnected(getCurrentCall()!.serverUrl, 'channel', 'users');
  const notices = showRecordingAlerts(intl);
  needsRecordingAlert();
  changeRecording(server.state, call, {start_at: 5});
  await handled();
  await eventually(() => expect(testDevice.alerts.current()?.title).toBe('Recording is in progress'));
  notices.unsubscribe();
  expect(testDevice.alerts.current()).toBeUndefined();
});

test.each([
  ['/call', {handled: false}],
  ['/call ', {handled: false}],
  ['/call Leave', {handled: false}],
  ['/callous start', {handled: false}],
  ['/call recording', {handled: false}],
  ['/call recording pause', {handled: false}],
  ['/call start', {handled: false, error: 'A call is already ongoing in the channel.'}],
  ['/call recording start', {handled: false, error: expect.stringContaining("You don't have permissions to start")}],
  ['/call recording stop', {handled: false, error: expect.stringContaining("You don't have permissions to stop")}],
])('for somebody who is not the host, "%s" is answered with %j', async (text, expected) => {
  const {serverUrl, server, call, handled} = await inCall({hostId: 'other'});
  const command = commandIn(serverUrl);
  if (text.endsWith('stop')) {
    changeRecording(server.state, call, {start_at: 5});
    await handled();
  }
  expect(await command(text)).toEqual(expected);
  expect(await command('/call leave', 'town-square')).toMatchObject({error: expect.stringContaining('not connected')});
  await Promise.all([command('/call end'), answerAlert('OK')]);
  expect(server.state.calls.size).toBe(1);
});

test('calls can be held wherever they are not switched off, on older servers only where they are switched on', async () => {
  const {serverUrl, database} = await inCall();
  let calls: ChannelCalls | undefined;
  const Reader = () => {
    calls = useChannelCalls('town-square');
    return null;
  };
  renderInApp(<Reader />, {serverUrl, database});
  const isEnabledWith = (change: () => void) => {
    act(change);
    return calls?.isEnabled;
  };
  await waitFor(() => expect(calls).toMatchObject({isEnabled: true, groupCallsAllowed: true}));
  expect([
    isEnabledWith(() => setConfig(serverUrl, {DefaultEnabled: false})),
    isEnabledWith(() => setConfig(serverUrl, {pluginEnabled: false})),
  ]).toEqual([true, false]);
});

test('the row of the channel’s settings switches calls off, and tells when the server has none', async () => {
  const {serverUrl, database, server} = await inCall();
  server.state.users.get('user')!.roles = 'system_user system_admin';
  renderInApp(<ChannelInfoEnableCalls channelId='town-square' />, {serverUrl, database});
  fireEvent.press(await screen.findByText('Disable calls'));
  await screen.findByText('Enable calls');
  expect(server.state.callSwitches.get('town-square')).toBe(false);

  server.answerWith(200, '/enabled', {body: {enabled: false}});
  await new Promise((resolve) => setTimeout(resolve, 800));
  fireEvent.press(screen.getByText('Enable calls'));
  expect(await answerAlert('Okay')).toMatchObject({title: 'Calls is not enabled'});
  await screen.findByText('Enable calls (Not available)');
});

test('a press on "Start call" shows at once, before the server has said whether it has calls', async () => {
  const {serverUrl, database, server} = await inCall();
  server.stall('/enabled');
  renderInApp(<ChannelInfoStartButton channelId='town-square' />, {serverUrl, database});
  fireEvent.press(await screen.findByText('Start call'));
  await screen.findByText('Starting...');
});

test('one can leave a call from its channel’s menu while the server is out of reach', async () => {
  const {serverUrl, database, server} = await inCall();
  server.drop();
  renderInApp(<ChannelInfoStartButton channelId='channel' />, {serverUrl, database});
  fireEvent.press(await screen.findByText('Leave call'));
  expect(await answerAlert('Leave call')).toMatchObject({message: 'Are you sure you want to leave this call?'});
});
