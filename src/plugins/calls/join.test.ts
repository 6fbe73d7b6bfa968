import '@chat_server/calls/media';
import type {ChatServer} from '@chat_server/server';
import {changeRecording, endCall, giveOrder, joinCall, setHost} from '@chat_server/state/call';
import {removeFromChannel} from '@chat_server/state/member';
import {answerAlert} from '@test/alerts';
import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import type {MediaStreamTrack} from 'werift';

import {setCurrentTeamId} from '@/actions/local/system';
import {leaveChannel} from '@/actions/remote/channel_join';
import {SECOND} from '@/constants/durations';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {terminateSession} from '@/managers/session/termination';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';
import {forgetServer} from '@/utils/server_memory';

import {handleCallsSlashCommand} from './commands';
import {muteMyself, unmuteMyself} from './in_call';
import {playIncomingCallsRinging} from './incoming_calls';
import {joinFromView, leaveAndJoinWithAlert} from './join';
import {leaveCallConfirmation} from './leave';
import {liveConnection} from './live_connection';
import {loadConfigAndCalls} from './load';
import {setConfig} from './server_calls';
import {currentCallIn, getCallsState, getCurrentCall, getGlobalCallsState, getIncomingCalls} from './state';

const intl = getIntlShape();
const {state} = testDevice.calls;

/** Alice's app, which knows the server's calls. */
async function aCaller(prepare?: (server: ChatServer) => void) {
  const signedIn = await connectedServer({prepare});
  const {serverUrl, database, server} = signedIn;
  await loadConfigAndCalls(serverUrl, await getCurrentUserId(database));
  await eventually(() => expect(getCallsState(serverUrl).myUserId).toBe('user'));
  const command = (text: string, channelId = 'channel') =>
    handleCallsSlashCommand(text, {serverUrl, channelId, rootId: ''}, intl);
  const myCall = () => {
    const call = server.state.calls.get('channel');
    const session = call?.sessions[getCurrentCall()?.mySessionId ?? ''];
    if (!call || !session) {
      throw new Error('alice is in no call');
    }
    return {call, session};
  };
  return {...signedIn, command, myCall};
}

type Caller = Awaited<ReturnType<typeof aCaller>>;

const openMicrophones = () =>
  state.microphones.filter((stream) => !(stream.getTracks()[0] as unknown as MediaStreamTrack).stopped).length;

async function loseServer({server}: Caller) {
  stopClock();
  await server.stop();
  for (let passed = 0; getCurrentCall() && passed < 100; passed += 5) {
    await new Promise((resolve) => setImmediate(resolve));
    jest.advanceTimersByTime(5 * SECOND);
  }
}

const WAYS_OUT: Array<[way: string, leave: (caller: Caller) => unknown, word?: string]> = [
  ['the button', () => Promise.all([leaveCallConfirmation(intl), answerAlert('Leave call')])],
  ['ending it for everyone', ({command}) => Promise.all([command('/call end'), answerAlert('End call')])],
  ['"/call leave"', ({command}) => command('/call leave')],
  ['the host', ({server, myCall}) => giveOrder(server.state, myCall(), 'host_removed', () => {}), 'The host removed'],
  [
    'a removal from the channel',
    ({server}) =>
      removeFromChannel(server.state, ...memberOf(server, 'channel', 'user'), server.state.users.require('other')),
    'You have been removed from the channel',
  ],
  // The alerts about the channel or the team say enough.
  [
    'the archiving of the channel',
    async ({server, handled}) => {
      server.configure({ExperimentalViewArchivedChannels: 'false'});
      await handled();
      server.as('bob').request('DELETE', '/api/v4/channels/channel');
    },
  ],
  ['a removal from the open team', ({server}) => server.emit('leave_team', {team_id: 'team', user_id: 'user'})],
  [
    'a removal from another team',
    async ({server, operator}) => {
      await setCurrentTeamId(operator, 'open');
      server.emit('leave_team', {team_id: 'team', user_id: 'user'});
    },
    'You have been removed from the channel',
  ],
  ['leaving the channel', ({serverUrl}) => leaveChannel(serverUrl, 'channel'), 'You have left the channel'],
  ['the end of the call', ({server, myCall}) => endCall(server.state, myCall().call)],
  ['signing out', ({serverUrl}) => terminateSession(serverUrl)],
  ['the loss of the server', loseServer, 'The connection to the call was lost.'],
  [
    'refusing to be recorded',
    async ({server, myCall}) => {
      joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'bobs'});
      setHost(server.state, myCall().call, 'other');
      changeRecording(server.state, myCall().call, {start_at: 1});
      await answerAlert('Leave');
    },
  ],
];

test.each(WAYS_OUT)('no microphone stays open after %s', async (_, leave, word = '') => {
  const caller = await aCaller();
  await caller.command('/call start');
  await eventually(() => expect([openMicrophones(), getCurrentCall()?.connected]).toEqual([1, true]));
  await leave(caller);
  await eventually(() => expect([openMicrophones(), getCurrentCall()]).toEqual([0, null]));
  expect([liveConnection.current, state.isAudioStarted, state.notice]).toEqual([undefined, false, undefined]);
  expect(testDevice.alerts.current()?.message ?? '').toMatch(word || /^$/);
});

test('leaving while the microphone is still being opened closes it as soon as it is open', async () => {
  const {command} = await aCaller();
  const openIt = testDevice.calls.holdMicrophone();
  await command('/call start');
  await command('/call leave');
  openIt();
  await eventually(() => expect(state.microphones).toHaveLength(1));
  await eventually(() => expect([openMicrophones(), getCurrentCall()]).toEqual([0, null]));
});

test('leaving a call that is still being joined ends the joining without a word', async () => {
  const {serverUrl, server, command} = await aCaller();
  const answer = server.stall('/config');
  const joining = leaveAndJoinWithAlert(serverUrl, {channelId: 'channel', intl});
  await eventually(() => expect(currentCallIn({serverUrl, channelId: 'channel'})).toBeDefined());
  await command('/call leave');
  expect([await joining, getCurrentCall()]).toEqual([false, null]);
  answer();
  expect([testDevice.alerts.current(), testDevice.announcer.spoken()]).toEqual([undefined, []]);
  expect([state.isAudioStarted, server.state.calls.size]).toEqual([false, 0]);
});

test('the end of an older join leaves the newer one shown as joining', async () => {
  const {serverUrl, server} = await aCaller();
  const answer = server.stall('/plugins/webapp');
  const [older, newer] = ['channel', 'town-square'].map((channelId) => joinFromView(serverUrl, {channelId, intl}));
  await server.waitForRequest('/plugins/webapp');
  answer();
  await older;
  expect(getGlobalCallsState().joiningChannelId).toBe('town-square');
  await newer;
  expect(getGlobalCallsState().joiningChannelId).toBeNull();
});

test.each([true, false])('a call that ends while the user joins it is not begun anew (told: %s)', async (isTold) => {
  const {server, command, handled} = await aCaller();
  await command('/call start', 'town-square');
  const {call} = joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'bobs'});
  await handled();
  const joining = command('/call join');
  await eventually(() => expect(testDevice.alerts.current()?.message).toContain('join the call in'));
  if (isTold) {
    endCall(server.state, call);
    await handled();
  } else {
    server.state.calls.delete('channel');
  }
  await answerAlert('Leave & Join');
  await joining;
  expect(testDevice.alerts.current()?.message).toBe('Call ended');
  expect([...server.state.calls.keys(), getCurrentCall()?.connected]).toEqual(['town-square', true]);
});

test('there is one call at a time, and the user is asked before it changes', async () => {
  const {command, server} = await aCaller();
  await command('/call start');
  const switching = command('/call start Standup', 'town-square');
  expect(await answerAlert('Cancel')).toMatchObject({message: expect.stringContaining('start a new call in ~')});
  await switching;
  expect(getCurrentCall()).toMatchObject({channelId: 'channel', connected: true});

  await Promise.all([command('/call join', 'town-square'), answerAlert('Leave & Join')]);
  expect(getCurrentCall()).toMatchObject({channelId: 'town-square', connected: true});
  await eventually(() => expect([...server.state.calls.keys()]).toEqual(['town-square']));
  await eventually(() => expect(openMicrophones()).toBe(1));
});

test('whoever answers a conversation’s call is heard at once, and the call stops ringing', async () => {
  const {server, database, command} = await aCaller();
  const {id} = server.addConversation('alice', 'bob');
  await eventually(async () => expect(await getChannelById(database, id)).toBeDefined());
  const {call} = joinCall(server.state, {channelId: id, userId: 'other', sessionId: 'bobs'});
  await eventually(() => expect(getIncomingCalls().incomingCalls).toMatchObject([{callID: call.id}]));
  await command('/call join', id);
  await eventually(() => expect(call.sessions[getCurrentCall()?.mySessionId ?? '']?.unmuted).toBe(true));
  expect([getIncomingCalls().incomingCalls, call.dismissed_notification]).toEqual([[], {user: true}]);
});

test('whoever cannot see the call is told that they are in it, when others hear them, and that it is over', async () => {
  const {command, server, myCall} = await aCaller();
  await command('/call start');
  await unmuteMyself();
  muteMyself();
  muteMyself();
  endCall(server.state, myCall().call);
  await eventually(() => expect(getCurrentCall()).toBeNull());
  const [off, on] = ['Microphone off', 'Microphone on'];
  expect(testDevice.announcer.spoken()).toEqual(['You are in the call', off, on, off, 'Call ended']);
});

test('whoever joins a call hears no other one ring any more', async () => {
  const {server, serverUrl, database, command} = await aCaller();
  const {id} = server.addConversation('alice', 'bob');
  await eventually(async () => expect(await getChannelById(database, id)).toBeDefined());
  const {call} = joinCall(server.state, {channelId: id, userId: 'other', sessionId: 'bobs'});
  await eventually(() => expect(getIncomingCalls().incomingCalls).toHaveLength(1));
  await playIncomingCallsRinging(serverUrl, call.id, 'online');
  expect(getIncomingCalls().currentRingingCallId).toBe(call.id);
  await command('/call start');
  expect(getIncomingCalls()).toMatchObject({currentRingingCallId: undefined, incomingCalls: [{callID: call.id}]});
});

const FAULTS: Array<[fault: string, cause: (server: ChatServer) => unknown, word: string]> = [
  ['is full', ({state: {callsConfig}}) => (callsConfig.MaxCallParticipants = 1), 'The call is full.'],
  [
    'refuses to tell its settings',
    (server) => server.answerWith(500, '/config', {message: 'Out of order'}),
    'Out of order',
  ],
  ['never tells its settings', (server) => server.stall('/config'), 'unable to connect'],
  ['never answers on the call’s socket', (server) => server.ignoreFrames(), 'unable to connect'],
  ['refuses each socket', (server) => server.drop('calls=true'), 'unable to connect'],
  ['has lost its plugin', (server) => server.answerWith(200, '/plugins/webapp', {body: []}), 'not enabled'],
];

test.each(FAULTS)('a call of a server that %s ends with a clear sentence, and nothing stays open', async (...row) => {
  const [, cause, word] = row;
  const {server, command} = await aCaller();
  joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'bobs'});
  cause(server);
  stopClock();
  const joining = command('/call join');
  await eventually(() => {
    jest.advanceTimersByTime(SECOND / 10);
    expect(testDevice.alerts.current()?.message).toContain(word);
  });
  await joining;
  expect([getCurrentCall(), openMicrophones(), state.isAudioStarted]).toEqual([null, 0, false]);
});

test('without the permission for the microphone the user joins and listens', async () => {
  const {command} = await aCaller();
  testDevice.permissions.set('recordAudio', 'denied', 'blocked');
  await command('/call start');
  expect([getCurrentCall()?.connected, state.microphones, getGlobalCallsState().micPermissionsGranted]).toEqual([
    true,
    [],
    false,
  ]);
});

test('a call can be started before anybody has asked for the server’s settings', async () => {
  const {command, serverUrl} = await aCaller();
  forgetServer(serverUrl);
  await command('/call start');
  expect(getCurrentCall()?.connected).toBe(true);
});

test('where calls are off unless switched on, only an administrator may start one', async () => {
  const {command, serverUrl} = await aCaller();
  setConfig(serverUrl, {DefaultEnabled: false});
  await command('/call start');
  expect([testDevice.alerts.current()?.title, getCurrentCall()]).toEqual(['Calls is not currently enabled', null]);
});

function memberOf({state: {channels, users}}: ChatServer, channelId: string, userId: string) {
  return [channels.get(channelId)!, users.get(userId)!] as const;
}
