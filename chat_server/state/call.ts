/*
 * Runs voice calls, one per channel, and tells clients about them through the calls plugin's
 * events. Joining finds or starts the channel's call in state.calls and gives back a seat, which
 * pairs the call with one session and is what the in-call actions take. Those actions change the
 * shared call object where there is something to remember, then publish to the channel. When the
 * last session leaves, the call is taken out of state.calls and its end is written into the post
 * that announced it.
 */
import {Calls} from '@/constants/call';
import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import type {CallsVersion, RawCall, RawCallJob, RawCallsConfig, RawCallSession} from '@/types/call';

import {type EventName, publish} from './events';
import {newId} from './ids';
import {createPost, updatePost} from './post';
import {sessionsOf} from './session';
import type {ChatState} from './state';

/**
 * Sessions are the devices connected now, while participants gathers the users who have joined and
 * keeps them after they leave.
 */
export type Call = RawCall & {channel_id: string; post_id: string; participants: string[]};

/** One device of somebody who is in a call. */
export type CallSeat = {call: Call; session: RawCallSession};

export const defaultCallsConfig = (): RawCallsConfig => ({
  AllowEnableCalls: true,
  DefaultEnabled: true,
  EnableRecordings: true,
  EnableRinging: true,
  GroupCallsAllowed: true,
  HostControlsAllowed: true,
  ICEServers: null,
  ICEServersConfigs: null,
  MaxCallParticipants: 0,
});

export const callsVersion = () => ({version: '1.7.0'}) satisfies CallsVersion;

/** Starts the channel's call unless one goes on. */
export function joinCall(
  state: ChatState,
  {channelId, userId, sessionId, title = '', threadId = ''}: NewSeat,
): CallSeat {
  // The title and thread count only when this starts a call. Somebody who joins a running call
  // leaves both as they were.
  const call = state.calls.get(channelId) ?? startCall(state, {channelId, userId, title, threadId});
  const session = {session_id: sessionId, user_id: userId, unmuted: false, raised_hand: 0};
  // Sessions are keyed by device, participants by user. Somebody who joins with a phone and a
  // laptop has two sessions but stands in participants once.
  call.sessions[sessionId] = session;
  call.participants = [...new Set([...call.participants, userId])];
  tell(state, call, 'user_joined', {user_id: userId, session_id: sessionId});
  // Sent after the session is added, so the newcomer finds their own device in the state they
  // receive.
  publishCall(state, call, userId);
  return {call, session};
}

type NewSeat = {channelId: string; userId: string; sessionId: string; title?: string; threadId?: string};

/** The last one to leave ends the call. */
export function leaveCall(state: ChatState, {call, session}: CallSeat): void {
  // Compares the object and not just the id. Leaving twice, leaving after the call has ended, or
  // leaving with a seat that a newer one with the same session id has replaced does nothing.
  if (call.sessions[session.session_id] !== session) {
    return;
  }
  delete call.sessions[session.session_id];
  // A shared screen goes with its device, so clients hear user_screen_off before user_left.
  if (call.screen_sharing_session_id === session.session_id) {
    shareScreen(state, {call, session}, false);
  }
  tell(state, call, 'user_left', {user_id: session.user_id, session_id: session.session_id});
  const [heir] = Object.values(call.sessions);
  // The host's role passes on only when none of the host's devices is left. A host who closes the
  // laptop but stays on the phone remains host; otherwise the user of the first remaining session
  // takes over.
  if (!heir) {
    endCall(state, call);
  } else if (!Object.values(call.sessions).some(({user_id}) => user_id === call.host_id)) {
    setHost(state, call, heir.user_id);
  }
}

export function endCall(state: ChatState, call: Call): void {
  // Ending a call twice has no effect, and an old call object cannot end a newer call in the same
  // channel.
  if (state.calls.get(call.channel_id) !== call) {
    return;
  }
  state.calls.delete(call.channel_id);
  // Emptying the sessions makes seats that are still held stale, so a later leaveCall with one of
  // them returns early.
  call.sessions = {};
  tell(state, call, 'call_end', {});
  // The post may have been removed by now, and the call ends all the same.
  const post = state.posts.get(call.post_id);
  if (post) {
    const ending = {end_at: state.clock.now(), participants: call.participants};
    updatePost(state, post, {props: {...post.props, ...ending}});
  }
}

export function setHost(state: ChatState, call: Call, userId: string): void {
  call.host_id = userId;
  tell(state, call, 'call_host_changed', {hostID: userId, call_id: call.id});
}

export function setUnmuted(state: ChatState, {call, session}: CallSeat, isUnmuted: boolean): void {
  session.unmuted = isUnmuted;
  tellOf(state, {call, session}, isUnmuted ? 'user_unmuted' : 'user_muted');
}

export function raiseHand(state: ChatState, {call, session}: CallSeat, isUp: boolean): void {
  // A raised hand is stored as the time it went up, and a lowered one as 0.
  session.raised_hand = isUp ? state.clock.now() : 0;
  tellOf(state, {call, session}, isUp ? 'user_raise_hand' : 'user_unraise_hand', {raised_hand: session.raised_hand});
}

export function reactInCall(state: ChatState, seat: CallSeat, emoji: Record<string, unknown>): void {
  tellOf(state, seat, 'user_reacted', {emoji, timestamp: state.clock.now()});
}

export function setVoiceOn(state: ChatState, seat: CallSeat, isOn: boolean): void {
  tellOf(state, seat, isOn ? 'user_voice_on' : 'user_voice_off');
}

export function shareScreen(state: ChatState, seat: CallSeat, isOn: boolean): void {
  seat.call.screen_sharing_session_id = isOn ? seat.session.session_id : '';
  tellOf(state, seat, isOn ? 'user_screen_on' : 'user_screen_off');
}

export function changeRecording(state: ChatState, call: Call, change: Partial<RawCallJob>): RawCallJob {
  // Later spreads win: zeros, then the job so far, then the change. Starting with {init_at: 5} and
  // then passing {start_at: 8} gives init_at 5, start_at 8 and end_at 0. The type comes last, so a
  // change cannot alter it.
  const job = {init_at: 0, start_at: 0, end_at: 0, ...call.recording, ...change, type: Calls.JOB_TYPE_RECORDING};
  call.recording = job;
  tell(state, call, 'call_job_state', {jobState: job});
  return job;
}

/** Adds a caption of what somebody says. The first one switches on the call's live captions. */
export function addCaption(state: ChatState, seat: CallSeat, text: string): void {
  const {call} = seat;
  if (!call.live_captions) {
    const now = state.clock.now();
    call.live_captions = {type: Calls.JOB_TYPE_CAPTIONING, init_at: now, start_at: now, end_at: 0};
    tell(state, call, 'call_job_state', {jobState: call.live_captions});
  }
  tellOf(state, seat, 'caption', {channel_id: call.channel_id, text});
}

/** The user's other devices stop ringing too. */
export function dismissCall(state: ChatState, call: Call, userId: string): void {
  // Starts out as null, which spreads to nothing, so the first dismissal needs no special case.
  call.dismissed_notification = {...call.dismissed_notification, [userId]: true};
  publish(state, eventName('user_dismissed_notification'), {userID: userId, callID: call.id}, {user_id: userId});
}

/**
 * Sends the host's order to the participant's app, which obeys it. People whom the server plays have no app, so the
 * order is carried out here by `obey`.
 */
export function giveOrder(
  state: ChatState,
  {call, session}: CallSeat,
  order: 'host_lower_hand' | 'host_mute' | 'host_removed',
  obey: () => void,
): void {
  const data = {channel_id: call.channel_id, session_id: session.session_id};
  publish(state, eventName(order), data, {user_id: session.user_id});
  // While the user has a session, nothing changes here: the app has to act on the order and report
  // back. Without one, obey runs at once.
  if (sessionsOf(state, session.user_id).length === 0) {
    obey();
  }
}

export function switchCalls(state: ChatState, channelId: string, isEnabled: boolean): void {
  state.callSwitches.set(channelId, isEnabled);
  const event = isEnabled ? 'channel_enable_voice' : 'channel_disable_voice';
  publish(state, eventName(event), {}, {channel_id: channelId});
}

function startCall(state: ChatState, {channelId, userId, title, threadId}: Omit<Required<NewSeat>, 'sessionId'>): Call {
  // Read once, because the clock gives a new time on each call, and the post, the call and the
  // event have to agree on the start.
  const startAt = state.clock.now();
  // The post comes first because the call needs its id, both as post_id and as the thread when the
  // call was not started inside one.
  const post = createPost(state, {
    channel_id: channelId,
    user_id: userId,
    root_id: threadId,
    type: 'custom_calls',
    message: 'Call started',
    props: {title, start_at: startAt},
  });
  const call: Call = {
    id: newId(),
    channel_id: channelId,
    post_id: post.id,
    participants: [],
    start_at: startAt,
    thread_id: threadId || post.id,
    owner_id: userId,
    host_id: userId,
    sessions: {},
    screen_sharing_session_id: '',
    dismissed_notification: null,
  };
  // The call is stored without sessions, and joinCall adds the first one right after this function
  // returns.
  state.calls.set(channelId, call);
  const {id, thread_id, owner_id, host_id} = call;
  tell(state, call, 'call_start', {id, channelID: channelId, start_at: startAt, thread_id, owner_id, host_id});
  return call;
}

/** Tells a user who joins the whole state of the call. */
function publishCall(state: ChatState, call: Call, userId: string): void {
  // The call travels as a JSON string inside the event, a snapshot that later changes to the call
  // object don't touch.
  const data = {channel_id: call.channel_id, call: JSON.stringify(call)};
  publish(state, eventName('call_state'), data, {user_id: userId, channel_id: call.channel_id});
}

function tellOf(state: ChatState, {call, session}: CallSeat, event: string, data: object = {}): void {
  tell(state, call, event, {user_id: session.user_id, session_id: session.session_id, ...data});
}

function tell(state: ChatState, call: Call, event: string, data: Record<string, unknown>): void {
  publish(state, eventName(event), data, {channel_id: call.channel_id});
}

const eventName = (event: string): EventName => `custom_${CALLS_PLUGIN_ID}_${event}`;
