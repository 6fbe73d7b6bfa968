// People come, act and go in calls at random, while answers are late and the line breaks. In the end, the device must
// know of each call what the server knows.

import type {ChatServer} from '@chat_server/server';
import {
  type CallSeat,
  changeRecording,
  endCall,
  joinCall,
  leaveCall,
  raiseHand,
  setHost,
  setUnmuted,
  shareScreen,
} from '@chat_server/state/call';
import {chooser, seedsOr} from '@test/chance';
import {connectedServer, reconnect} from '@test/connected_server';
import {eventually} from '@test/eventually';

import {handleReconnect} from '@/managers/websocket/slots';
import {startDetached} from '@/utils/detached';
import {delay} from '@/utils/promises';

import {newCurrentCall} from './current_call';
import {createCall, loadCallForChannel} from './load';
import {handleCallsReconnect} from './reconnect';
import {
  type Call,
  getCallsState,
  getChannelsWithCalls,
  getCurrentCall,
  getIncomingCalls,
  setCurrentCall,
} from './state';

/**
 * Something a participant does on the server. `isOn` is drawn at random for each deed, and those
 * that have no use for it ignore it. The result is not used.
 */
type Deed = (state: ChatServer['state'], seat: CallSeat, isOn: boolean) => unknown;

const STEPS = 40;

/**
 * One entry is drawn at a time, so `leaveCall`, listed twice, comes up in two of eight draws.
 */
const DEEDS: Deed[] = [
  leaveCall,
  leaveCall,
  setUnmuted,
  raiseHand,
  (state, {call}) => endCall(state, call),
  (state, {call, session}) => setHost(state, call, session.user_id),
  (state, {call}, isOn) => changeRecording(state, call, {[isOn ? 'start_at' : 'end_at']: state.clock.now()}),
  (state, seat) => {
    // One session shares at a time: a free screen is taken, the sharer's own sharing ends, and
    // while somebody else shares nothing happens.
    const sharer = seat.call.screen_sharing_session_id;
    return (!sharer || sharer === seat.session.session_id) && shareScreen(state, seat, !sharer);
  },
];

// The current call is shared by the tests in this module and would otherwise reach into the next
// one.
afterEach(() => setCurrentCall(null));

// The seed determines the draws, so a failing sequence can be run again. The timing of answers may
// still differ a little.
test.each(seedsOr('1-3,35,76'))('the device knows of each call what the server knows (seed %i)', async (seed) => {
  const choose = chooser(seed);
  const {server, serverUrl, handled} = await connectedServer({
    prepare: (prepared) => void prepared.addConversation('alice', 'bob'),
  });
  const {state} = server;
  const channels = ['channel', server.addConversation('alice', 'bob').id];
  // Must be in place before the first gap: this is what loads the calls again after a reconnect.
  handleReconnect.fill((url) => handleCallsReconnect(url));
  await handleCallsReconnect(serverUrl);
  newCurrentCall(serverUrl, 'channel', 'user');

  function somebodyActs(step: string) {
    const channelId = choose(channels);
    const call = state.calls.get(channelId);
    // A running call gets a deed in two of three draws and another participant in the third.
    // Without a call, somebody joins and so starts one.
    if (call && choose([true, true, false])) {
      choose(DEEDS)(state, {call, session: choose(Object.values(call.sessions))}, choose([true, false]));
    } else {
      // The step serves as session id, so that one user can be in a call with several sessions.
      joinCall(state, {channelId, userId: choose(['user', 'other']), sessionId: step});
    }
  }

  for (let step = 0; step < STEPS; step++) {
    somebodyActs(`${step}`);
    if (choose([true, false, false])) {
      // `delayAnswer` returns the function that lets the answer go, and the timer calls it. A
      // delay of up to 100 ms outlasts several steps, whose pauses are 20 ms at most, so old
      // answers can arrive after newer events.
      setTimeout(server.delayAnswer('/channels', {times: 1}), choose([10, 50, 100]));
    }
    // One true among ten: about four of the 40 steps have a gap.
    if (choose([true, ...Array<boolean>(9).fill(false)])) {
      // Not awaited, so that the line can break while this loading is still under way.
      startDetached(handleCallsReconnect(serverUrl), 'Loading the calls');
      await delay(choose([0, 5, 20]));
      server.dropSockets({forget: choose([true, false])});
      // Happens while the device has no line, so it has to learn of this from what the reconnect
      // brings.
      somebodyActs(`${step} in the gap`);
      await reconnect({serverUrl, server});
    } else if (choose([true, false, false])) {
      startDetached(loadCallForChannel(serverUrl, choose(channels)), 'Loading a call');
    }
    await delay(choose([0, 0, 5, 20]));
  }
  // All answers must have come: a late one could still change what is right now.
  await delay(200);
  await handled();

  // The server's calls go through the app's own `createCall`, so both sides have the same form and
  // differ only in what they know.
  const truth = byChannel([...state.calls.values()].map((call) => createCall(call.channel_id, call)));
  expect(byChannel(Object.values(getCallsState(serverUrl).calls))).toEqual(truth);
  expect(Object.keys(getChannelsWithCalls(serverUrl)).sort()).toEqual(Object.keys(truth).sort());
  const running = Object.values(truth).map(({id}) => id);
  const inviting = getIncomingCalls().incomingCalls.map(({callID}) => callID);
  // No invitation may outlive its call.
  expect(inviting.filter((id) => !running.includes(id))).toEqual([]);
  // The opposite check: a running call outside `channel` that the user has not joined must have
  // its invitation.
  const missed = [...state.calls.values()].filter(
    ({id, channel_id, participants}) =>
      channel_id !== 'channel' && !participants.includes('user') && !inviting.includes(id),
  );
  expect(missed).toEqual([]);
  // When the call in `channel` is over there is nothing to compare with, and the current call
  // merely has to have sessions still.
  expect(getCurrentCall()?.sessions).toEqual(truth.channel?.sessions ?? expect.anything());
});

/** Without the dismissals: the device also notes one when the user joins. */
function byChannel(calls: Call[]): Record<string, Call> {
  // The detour through JSON drops undefined keys, and the channel as key makes the order of the
  // calls irrelevant.
  const texts = calls.map((call) => JSON.stringify({...call, dismissed: {}}));
  return Object.fromEntries(texts.map((text) => [JSON.parse(text).channelId, JSON.parse(text)]));
}

test('a call that has begun in a gap comes, also when the plugins cannot be asked about right after it', async () => {
  const {server, serverUrl} = await connectedServer();
  handleReconnect.fill((url) => handleCallsReconnect(url));
  const mend = server.answerWith(502, '/plugins/webapp');
  server.dropSockets({forget: true});
  joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'in the gap'});
  await reconnect({serverUrl, server});
  // The 502 stays until four such requests are counted, so the call has to come from an attempt
  // made after earlier ones have failed.
  await eventually(() => expect(server.requests.filter((line) => line.endsWith('/plugins/webapp'))).toHaveLength(4));
  mend();
  await eventually(() => expect(getCallsState(serverUrl).calls.channel).toBeDefined());
});
