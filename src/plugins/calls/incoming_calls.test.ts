import {joinCall} from '@chat_server/state/call';
import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {toggleMuteChannel} from '@/actions/remote/my_channel_settings';
import {Calls} from '@/constants/call';
import {testDevice} from '@/platform/testing';

import {newCurrentCall} from './current_call';
import {playIncomingCallsRinging, processIncomingCalls, removeIncomingCall} from './incoming_calls';
import {loadConfig, loadConfigAndCalls} from './load';
import {CallsManager} from './manager';
import {
  getCallsConfig,
  getCallsState,
  getIncomingCalls,
  setCallsConfig,
  setCurrentCall,
  setIncomingCalls,
} from './state';

afterEach(() => {
  setCurrentCall(null);
  setIncomingCalls({incomingCalls: []});
});

/** Bob has called alice, and she has called carol; a call runs in the channel too. */
async function beingCalled(notifyProps: Record<string, string> = {calls_desktop_sound: 'true'}) {
  const signedIn = await signedInServer({
    prepare: (server) => {
      const alice = server.user('alice');
      alice.notify_props = {...alice.notify_props, ...notifyProps};
      server.addUser({id: 'carol', username: 'carol'});
      const direct = server.addConversation('alice', 'bob');
      const group = server.addConversation('alice', 'bob', 'carol');
      const own = server.addConversation('alice', 'carol');
      joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'open'});
      joinCall(server.state, {channelId: direct.id, userId: 'other', sessionId: 'direct'});
      joinCall(server.state, {channelId: group.id, userId: 'carol', sessionId: 'group'});
      joinCall(server.state, {channelId: own.id, userId: 'user', sessionId: 'own'});
    },
  });
  const {serverUrl} = signedIn;
  const reload = async () => {
    const before = getCallsState(serverUrl);
    await loadConfigAndCalls(serverUrl, 'user');
    await eventually(() => {
      expect(getCallsState(serverUrl)).not.toBe(before);
      expect(getIncomingCalls().incomingCalls.length).toBeGreaterThan(0);
    });
  };
  await reload();
  const [first, second] = getIncomingCalls().incomingCalls;
  return {...signedIn, reload, first, second, ring: () => playIncomingCallsRinging(serverUrl, first.callID, 'online')};
}

test('conversations invite, in which somebody else has begun a call', async () => {
  const {reload} = await beingCalled();
  const listed = () => getIncomingCalls().incomingCalls.map(({type, callerModel}) => [type, callerModel?.username]);
  expect(listed()).toEqual([
    ['DM', 'bob'],
    ['GM', 'carol'],
  ]);
  await reload();
  expect(listed()).toHaveLength(2);
});

test('news of one server leave the invitations of another', async () => {
  const {serverUrl, first} = await beingCalled();
  const elsewhere = {...first, serverUrl: 'https://other.example.com'};
  setIncomingCalls({incomingCalls: [first, elsewhere]});
  await processIncomingCalls(serverUrl, [], {replace: true});
  expect(getIncomingCalls().incomingCalls).toEqual([elsewhere]);
});

test('calls invite that were known before the settings', async () => {
  const {serverUrl} = await beingCalled();
  setIncomingCalls({incomingCalls: []});
  setCallsConfig(serverUrl, {...getCallsConfig(serverUrl), EnableRinging: false});
  await loadConfig(serverUrl, {force: true});
  expect(getIncomingCalls().incomingCalls).toHaveLength(2);
});

test('a call rings once, for its time, with nothing beside it', async () => {
  const {ring, serverUrl, second} = await beingCalled();
  stopClock();
  await ring();
  await playIncomingCallsRinging(serverUrl, second.callID, 'online');
  expect(testDevice.ringtones.played).toEqual(['calls_calm']);
  jest.advanceTimersByTime(Calls.RING_LENGTH);
  await ring();
  expect(testDevice.ringtones.played).toEqual(['calls_calm', 'stop']);
});

test.each<[string, (call: {serverUrl: string; callID: string}) => unknown]>([
  ['the call is dismissed', ({serverUrl, callID}) => removeIncomingCall(serverUrl, callID)],
  ['the call has ended meanwhile', ({serverUrl}) => processIncomingCalls(serverUrl, [], {replace: true})],
  [
    'another app comes to the front, while somebody else is calling, too',
    ({serverUrl}) => {
      testDevice.windowFocus.set(false);
      return playIncomingCallsRinging(serverUrl, getIncomingCalls().incomingCalls[1].callID, 'online');
    },
  ],
])('the ringing ends at once when %s', async (_, act) => {
  const {ring, first} = await beingCalled();
  CallsManager.initialize();
  stopClock();
  await ring();
  await act(first);
  CallsManager.cleanup();
  expect(testDevice.ringtones.played).toEqual(['calls_calm', 'stop']);
});

test.each<[string, Record<string, string>, (app: {serverUrl: string}) => string | void]>([
  ['sounds are off', {calls_desktop_sound: 'true', calls_mobile_sound: 'false'}, () => {}],
  ['the user wants no disturbance', {calls_desktop_sound: 'true'}, () => 'dnd'],
  ['the app is in the background', {calls_desktop_sound: 'true'}, () => testDevice.appState.set('background')],
  [
    'the user is in a call',
    {calls_desktop_sound: 'true'},
    ({serverUrl}) => newCurrentCall(serverUrl, 'channel', 'user'),
  ],
])('nothing rings while %s', async (_, notifyProps, prepare) => {
  const app = await beingCalled(notifyProps);
  await playIncomingCallsRinging(app.serverUrl, app.first.callID, prepare(app) ?? 'online');
  expect(testDevice.ringtones.played).toEqual([]);
});

test('a call in a muted conversation is silent', async () => {
  const {ring, serverUrl, first} = await beingCalled();
  await toggleMuteChannel(serverUrl, first.channelID);
  await ring();
  expect(testDevice.ringtones.played).toEqual([]);
});

test('the phone’s own ringtone goes before that of the desktop', async () => {
  const {ring} = await beingCalled({
    calls_mobile_sound: 'true',
    calls_notification_sound: 'Urgent',
    calls_mobile_notification_sound: 'Dynamic',
  });
  stopClock();
  await ring();
  expect(testDevice.ringtones.played).toEqual(['calls_dynamic']);
});
