/*
 * Tests how events of the calls plugin change what the app knows of calls, with a practice chat
 * server on the other end. Most tests sign alice in, load the calls, let somebody act on the
 * server inside `hearEvents`, and then compare the state. Where an event must be malformed, out of
 * order or from another server, `hand` gives it straight to the handlers instead. The fake
 * connection from `listen` records what the app would do to the microphone and the line. The state
 * outlives a single test, so it is reset after each one.
 */
import type {ChatServer} from '@chat_server/server';
import {
  type CallSeat,
  changeRecording,
  dismissCall,
  endCall,
  giveOrder,
  joinCall,
  leaveCall,
  raiseHand,
  reactInCall,
  setHost,
  setUnmuted,
  setVoiceOn,
  shareScreen,
  switchCalls,
} from '@chat_server/state/call';
import {stopClock} from '@test/clock';
import {hearEvents} from '@test/events';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {EVENT_HANDLERS} from '@/actions/websocket/events';
import {Calls} from '@/constants/call';
import {MINUTE} from '@/constants/durations';
import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import {WebsocketEvents as Event} from '@/constants/websocket';
import {getCurrentUserId} from '@/database/queries/system';

import {newCurrentCall} from './current_call';
import {CALL_EVENT_ROWS} from './events';
import {callLostErr, hostRemovedErr} from './in_call';
import {liveConnection} from './live_connection';
import {loadCallForChannel, loadConfigAndCalls} from './load';
import {takeRecordingAlert} from './recording_locks';
import {
  getCallsConfig,
  getCallsState,
  getChannelsWithCalls,
  getCurrentCall,
  getIncomingCalls,
  setCurrentCall,
  setIncomingCalls,
} from './state';

// Taking the recording alert uses it up, so one that a test left behind cannot show up in the
// next.
afterEach(() => {
  setCurrentCall(null);
  setIncomingCalls({incomingCalls: []});
  liveConnection.current = undefined;
  takeRecordingAlert('recording');
});

/** Bob is in the call of "channel", and what alice's app knows of it came from the server. */
async function withCall({isAliceIn = false} = {}) {
  const signedIn = await signedInServer();
  const {server, serverUrl} = signedIn;
  // Bob sits down before the calls are loaded, so his call arrives with the load and not through
  // an event.
  const bob = seat(server, 'other', 'bobs');
  await load(signedIn);
  const alice = () => seat(server, 'user', 'mine');
  if (isAliceIn) {
    // The current call must exist before alice's join is heard, because that event is what marks
    // it as connected and gives it the session id.
    newCurrentCall(serverUrl, 'channel', 'user');
    await hearEvents(server, alice);
  }
  // A function, because changes replace the stored call. A value read once would go stale.
  const known = () => getCallsState(serverUrl).calls.channel;
  // `mine.session` is undefined unless alice is in the call.
  return {...signedIn, bob, mine: {call: bob.call, session: bob.call.sessions.mine}, known};
}

/**
 * Joining an empty channel also begins its call, and the returned seat holds both the call and the
 * session, for later acts on the server.
 */
function seat({state}: ChatServer, userId: string, sessionId: string, channelId = 'channel'): CallSeat {
  return joinCall(state, {channelId, userId, sessionId});
}

async function load({serverUrl, database}: Awaited<ReturnType<typeof signedInServer>>) {
  await loadConfigAndCalls(serverUrl, await getCurrentUserId(database));
  // Waits until the state carries alice's id, since dismissed invitations are matched against it.
  await eventually(() => expect(getCallsState(serverUrl).myUserId).toBe('user'));
}

test.each<[string, (server: ChatServer, bob: CallSeat) => unknown, object]>([
  ['unmutes', ({state}, bob) => setUnmuted(state, bob, true), {sessions: {bobs: {muted: false}}}],
  [
    'raises a hand',
    ({state}, bob) => raiseHand(state, bob, true),
    {sessions: {bobs: {raisedHand: expect.any(Number)}}},
  ],
  ['shares a screen', ({state}, bob) => shareScreen(state, bob, true), {screenOn: 'bobs'}],
  ['hands on the call', ({state}, {call}) => setHost(state, call, 'user'), {hostId: 'user'}],
  ['records', ({state}, {call}) => changeRecording(state, call, {start_at: 5}), {recState: {start_at: 5}}],
])(
  'when somebody %s, the channel’s call and the joined call show it, and older records stay as they were',
  async (...row) => {
    const [, act, expected] = row;
    const {server, bob, known} = await withCall({isAliceIn: true});
    const before = [known(), getCurrentCall()];
    // `before` keeps the very objects of the state, and `copy` is a deep clone of them. A handler
    // that changed a record in place would alter `before` but not `copy`, and the last comparison
    // would fail.
    const copy = structuredClone(before);
    await hearEvents(server, () => act(server, bob));
    expect(known()).toMatchObject(expected);
    expect(getCurrentCall()).toMatchObject(expected);
    expect(before).toEqual(copy);
  },
);

test('a call begins, fills, empties and ends', async () => {
  const signedIn = await signedInServer();
  const {server, serverUrl} = signedIn;
  await load(signedIn);
  const [bob] = await heard(server, () => seat(server, 'other', 'bobs'));
  expect(getChannelsWithCalls(serverUrl)).toEqual({channel: true});
  expect(getCallsState(serverUrl).calls.channel).toMatchObject({ownerId: 'other', sessions: {bobs: {muted: true}}});
  // A server chooses the ids of its channels.
  expect(getChannelsWithCalls(serverUrl)['constructor'] ?? getCallsState(serverUrl).calls['__proto__']).toBeUndefined();
  // Bob was alone, so his leaving ends the call as well. Both maps must be empty, with no call
  // left that has no sessions.
  await hearEvents(server, () => leaveCall(server.state, bob));
  expect([getChannelsWithCalls(serverUrl), getCallsState(serverUrl).calls]).toEqual([{}, {}]);
});

test('calls come and go with their plugin', async () => {
  const {server, serverUrl, known} = await withCall();
  const plugin = server.state.pluginManifests.get(CALLS_PLUGIN_ID)!;
  // The server's own list is changed before the event is handed over, so that anything the app
  // asks the server in response agrees with the event.
  server.state.pluginManifests.delete(plugin.id);
  await hand(server, Event.PLUGIN_DISABLED, {manifest: plugin});
  expect([getCallsConfig(serverUrl).pluginEnabled, known()]).toEqual([false, undefined]);
  server.state.pluginManifests.save(plugin);
  await hand(server, Event.PLUGIN_ENABLED, {manifest: plugin});
  expect(getCallsConfig(serverUrl).pluginEnabled).toBe(true);
  // The plugin counts as enabled once the handlers are done, but its calls may arrive later, hence
  // the waiting.
  await eventually(() => expect(known()).toBeDefined());
});

test('a call keeps its participants when its start is told after its state', async () => {
  const {server, serverUrl, bob, known} = await withCall();
  // A start event carries no sessions, and the handler fills the gap from `DefaultCall`. Bob must
  // stay in the stored call all the same.
  const {id, start_at, thread_id, owner_id, host_id} = bob.call;
  const data = {id, channelID: 'channel', start_at, thread_id, owner_id, host_id};
  await hand(server, Event.CALLS_CALL_START, data);
  expect(Object.keys(known().sessions)).toEqual(['bobs']);
  // The text cannot be parsed, so there is no call with an id, and the handler stops before it
  // replaces anything.
  await hand(server, Event.CALLS_CALL_STATE, {channel_id: 'channel', call: '{broken'});
  expect(Object.keys(getCallsState(serverUrl).calls.channel.sessions)).toEqual(['bobs']);
});

test('what the server answers late brings back no call that has ended, and loses none that has begun', async () => {
  const {server, serverUrl, bob} = await withCall();
  stopClock();
  // Neither request is awaited yet, so the events below can overtake the answers: one call ends
  // and another begins while both are being loaded.
  const loading = [loadCallForChannel(serverUrl, 'channel'), loadCallForChannel(serverUrl, 'town-square')];
  await hearEvents(server, () => {
    endCall(server.state, bob.call);
    seat(server, 'other', 'again', 'town-square');
  });
  await Promise.all(loading);
  expect(Object.keys(getCallsState(serverUrl).calls)).toEqual(['town-square']);
});

test('calls are switched on and off by channel', async () => {
  const {server, serverUrl} = await withCall();
  await hearEvents(server, () => switchCalls(server.state, 'channel', false));
  await hearEvents(server, () => switchCalls(server.state, 'town-square', true));
  // The second switch must keep the entry of the first, so both channels are expected.
  expect(getCallsState(serverUrl).enabled).toEqual({channel: false, 'town-square': true});
});

describe('in a call', () => {
  function listen() {
    const heardOrders: unknown[] = [];
    // An order with a reason is noted as that reason, one without as its name. Leaving because of
    // `hostRemovedErr` thus records the error, and a plain leave records "disconnect".
    const note = (name: string) => (reason?: unknown) => void heardOrders.push(reason ?? name);
    liveConnection.current = {
      disconnect: note('disconnect'),
      mute: note('mute'),
      unraiseHand: note('unraiseHand'),
    } as unknown as typeof liveConnection.current;
    return heardOrders;
  }

  test('the own join connects it, and talking and reactions show for a while', async () => {
    const {server, bob} = await withCall({isAliceIn: true});
    expect(getCurrentCall()).toMatchObject({connected: true, mySessionId: 'mine'});
    // Stopped before the reaction comes, so that its timer runs only when the test moves the
    // clock.
    stopClock();
    await hearEvents(server, () => {
      setVoiceOn(server.state, bob, true);
      reactInCall(server.state, bob, {name: 'tada', unified: '1f389'});
    });
    expect(getCurrentCall()).toMatchObject({voiceOn: {bobs: true}, reactionStream: [{name: 'tada', count: 1}]});
    await hearEvents(server, () => setVoiceOn(server.state, bob, false));
    // Moves the clock by exactly the lifetime of a reaction, which is enough for its timer to
    // remove it from the stream.
    jest.advanceTimersByTime(Calls.REACTION_TIMEOUT);
    expect(getCurrentCall()).toMatchObject({voiceOn: {}, reactionStream: []});
  });

  test('the host’s orders reach only the session that they name', async () => {
    const {server, bob, mine} = await withCall({isAliceIn: true});
    const orders = listen();
    // The same user in another session. It shows that orders are matched by session and not by
    // user.
    const second = seat(server, 'user', 'tablet');
    await hearEvents(server, () => {
      for (const someone of [second, bob, mine]) {
        giveOrder(server.state, someone, 'host_mute', () => {});
        giveOrder(server.state, someone, 'host_lower_hand', () => {});
        giveOrder(server.state, someone, 'host_removed', () => {});
      }
    });
    // Nine orders were given, and only the three for the session "mine" were obeyed. Removal shows
    // as its error because that is the reason given to `disconnect`.
    expect(orders).toEqual(['mute', 'unraiseHand', hostRemovedErr]);
  });

  test('a session that the server has ended lets go of the microphone, unless it comes back at once', async () => {
    const {server, mine} = await withCall({isAliceIn: true});
    const orders = listen();
    stopClock();
    await hearEvents(server, () => leaveCall(server.state, mine));
    // Comes back with the same session id before the clock has moved at all.
    const [again] = await heard(server, () => seat(server, 'user', 'mine'));
    jest.advanceTimersByTime(MINUTE);
    // A whole minute has passed without an order, so the return has called off the leaving.
    expect(orders).toEqual([]);
    await hearEvents(server, () => leaveCall(server.state, again));
    jest.advanceTimersByTime(MINUTE);
    // The fake connection only takes notes, so the current call is cleared by the app's own
    // leaving and not by the connection.
    expect([orders, getCurrentCall()]).toEqual([[callLostErr], null]);
  });

  test('the end of the call ends the connection', async () => {
    const {server, bob, known} = await withCall({isAliceIn: true});
    const orders = listen();
    await hearEvents(server, () => endCall(server.state, bob.call));
    // A call that ended for everybody is left without a reason, so the plain name is recorded and
    // no error.
    expect([orders, known()]).toEqual([['disconnect'], undefined]);
  });

  test('no event touches it that has no ids, or comes from another server', async () => {
    const {server, mine} = await withCall({isAliceIn: true});
    // The second server has its calls loaded too, so its events are not ignored merely because the
    // app knows nothing of it.
    const other = await signedInServer();
    await load(other);
    const orders = listen();
    const {call} = mine;
    // One object with the fields that the various events read, filled with the real ids of alice's
    // call. Only the server differs, so only the check of the server can stop these events. The
    // new call id would make a replaced call visible.
    const stolen = {
      call: JSON.stringify({...call, id: 'new'}),
      callID: call.id,
      channelID: 'channel',
      channel_id: 'channel',
      emoji: {name: 'tada'},
      hostID: 'user',
      id: call.id,
      jobState: {type: Calls.JOB_TYPE_RECORDING, start_at: 5},
      raised_hand: 5,
      session_id: 'mine',
      text: 'Hello',
      userID: 'user',
      user_id: 'user',
    };
    // The orders are copied because `listen` keeps adding to the same array. Without the copy,
    // `before` would grow along and the comparison would miss new orders.
    const known = () => [getCurrentCall(), getCallsState(server.url), getIncomingCalls(), [...orders]];
    const before = known();
    // Every event comes three times: without data from each of the two servers, then with full
    // data from the other one. The empty channel in the first two leaves no id to fall back on.
    for (const [event] of CALL_EVENT_ROWS) {
      // Some events fail because they lack data. They must change nothing, either.
      await hand(server, event, {}, '').catch(() => undefined);
      await hand(other.server, event, {}, '').catch(() => undefined);
      // Not caught, unlike the two before: complete data from another server must be handled
      // without an error.
      await hand(other.server, event, stolen);
      // The event's name is part of both sides, so that a failure tells which event caused it.
      expect([event, ...known()]).toEqual([event, ...before]);
    }
  });

  test('a later recording, or becoming the host, brings the alert about recordings once more', async () => {
    const {server, serverUrl, bob} = await withCall({isAliceIn: true});
    // Takes the alert twice: the first answer says whether one was waiting, the second that taking
    // it has used it up.
    const asks = async (work: () => unknown) => {
      await hearEvents(server, work);
      return [takeRecordingAlert('recording'), takeRecordingAlert('recording')];
    };
    // The steps run one after the other and build on each other. The first recording leaves no
    // alert to take. The start time 2 marks a later recording and brings one, and so does making
    // alice the host. Handing the call to bob brings none.
    expect([
      await asks(() => changeRecording(server.state, bob.call, {start_at: 1})),
      await asks(() => changeRecording(server.state, bob.call, {start_at: 2})),
      await asks(() => setHost(server.state, bob.call, 'user')),
      await asks(() => setHost(server.state, bob.call, 'other')),
    ]).toEqual([
      [false, false],
      [true, false],
      [true, false],
      [false, false],
    ]);

    // The start time 3 is written straight into the server's call and not passed to
    // `changeRecording`, so the app has to learn of it by loading the call.
    bob.call.recording = {...changeRecording(server.state, bob.call, {}), start_at: 3};
    await loadCallForChannel(serverUrl, 'channel');
    expect(takeRecordingAlert('recording')).toBe(true);
  });
});

test('a call invites also when its conversation has only just come, as after a gap in the line', async () => {
  const signedIn = await signedInServer();
  const {server} = signedIn;
  await load(signedIn);
  // The conversation is made while the argument is evaluated, just before the call begins and long
  // after the app has loaded.
  await hearEvents(server, () => seat(server, 'other', 'bobs', server.addConversation('alice', 'bob').id));
  expect(getIncomingCalls().incomingCalls).toMatchObject([{callerID: 'other'}]);
});

test('an invitation that was dismissed on another device goes here too', async () => {
  const signedIn = await signedInServer({prepare: (server) => server.addConversation('alice', 'bob')});
  const {server} = signedIn;
  await load(signedIn);
  // The conversation was already made before signing in. This call is here for its id.
  const {id} = server.addConversation('alice', 'bob');
  const [{call}] = await heard(server, () => seat(server, 'other', 'bobs', id));
  expect(getIncomingCalls().incomingCalls).toMatchObject([{callID: call.id, callerID: 'other', type: 'DM'}]);
  // Bob's own dismissal must leave alice's invitation alone. The handler compares the user in the
  // event with the user of this app.
  await hearEvents(server, () => dismissCall(server.state, call, 'other'));
  expect(getIncomingCalls().incomingCalls).toHaveLength(1);
  await hearEvents(server, () => dismissCall(server.state, call, 'user'));
  expect(getIncomingCalls().incomingCalls).toEqual([]);
});

/**
 * Hands out what `work` returned, but only once its events have been heard. The result is an
 * array, which is why callers destructure it.
 */
async function heard<T>(server: ChatServer, work: () => T): Promise<T[]> {
  const results: T[] = [];
  await hearEvents(server, () => results.push(work()));
  return results;
}

async function hand(server: ChatServer, event: string, data: Record<string, unknown>, channel_id = 'channel') {
  const message = {event, data, broadcast: {user_id: '', channel_id, team_id: ''}, seq: 0};
  // Each handler runs in its own async function, so one that throws does not keep the next from
  // starting. The error still rejects the whole, and an event without handlers resolves at once.
  await Promise.all(EVENT_HANDLERS.get(event)?.map(async (handle) => handle(server.url, message)) ?? []);
}
