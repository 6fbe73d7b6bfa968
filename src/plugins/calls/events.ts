/*
 * Turns the websocket events of the calls plugin into changes of the app's state. The table joins
 * the event names to handlers, most of them wrapped by `ofChannel` or `ofSession`, which take the
 * ids out of the event and drop it when one is missing. The handlers read the rest of the data and
 * pass it on: to `server_calls.ts` for the calls of a server, to `current_call.ts` for talking,
 * reactions and captions in the joined call, and to `in_call.ts` for orders to the user's own
 * connection.
 */
import {fetchUsersByIds} from '@/actions/remote/user';
import {channelIdOf, type EventHandler, type EventRow} from '@/actions/websocket/handler';
import {parseField} from '@/actions/websocket/parse_field';
import {Calls} from '@/constants/call';
import {WebsocketEvents as Event} from '@/constants/websocket';
import type {CallCaption, CallReaction, RawCall, RawCallJob} from '@/types/call';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {ensureString} from '@/utils/type_tests';

import {receivedCaption, setUserVoiceOn, userReacted} from './current_call';
import {hostRemovedErr, leaveCall, leaveCallIn, muteMyself, unraiseHand} from './in_call';
import {removeIncomingCall} from './incoming_calls';
import {createCall, readJob} from './load';
import {
  callEnded,
  callStarted,
  setCallForChannel,
  setCallScreenOff,
  setCallScreenOn,
  setCaptioningState,
  setChannelEnabled,
  setHost,
  setRaisedHand,
  setRecordingState,
  setUserMuted,
  userJoinedCall,
  userLeftCall,
} from './server_calls';
import {currentCallIn, DefaultCall, getCallsState} from './state';

/**
 * The calls plugin's rows of the event table. An event without the ids that it needs does nothing. An event of another
 * server never changes the current call, whatever ids it names.
 */
export const CALL_EVENT_ROWS: readonly EventRow[] = [
  [Event.CALLS_CALL_END, [ofChannel(handleCallEnded)]],
  [Event.CALLS_CALL_START, [ofChannel(handleCallStarted)]],
  [Event.CALLS_CALL_STATE, [ofChannel(handleCallState)]],
  [Event.CALLS_CAPTION, [handleCallCaption]],
  [Event.CALLS_CHANNEL_DISABLED, [ofChannel((url, id) => setChannelEnabled(url, id, false))]],
  [Event.CALLS_CHANNEL_ENABLED, [ofChannel((url, id) => setChannelEnabled(url, id, true))]],
  [Event.CALLS_HOST_CHANGED, [ofChannel(handleCallHostChanged)]],
  [Event.CALLS_HOST_LOWER_HAND, [whenAskedByHost(unraiseHand)]],
  [Event.CALLS_HOST_MUTE, [whenAskedByHost(muteMyself)]],
  [Event.CALLS_HOST_REMOVED, [whenAskedByHost(() => leaveCall(hostRemovedErr))]],
  [Event.CALLS_JOB_STATE, [ofChannel(handleCallJobState)]],
  [Event.CALLS_SCREEN_OFF, [ofSession(setCallScreenOff)]],
  [Event.CALLS_SCREEN_ON, [ofSession(setCallScreenOn)]],
  [Event.CALLS_USER_DISMISSED_NOTIFICATION, [handleUserDismissedNotification]],
  [Event.CALLS_USER_JOINED, [ofSession(handleCallUserJoined)]],
  [Event.CALLS_USER_LEFT, [ofSession(userLeftCall)]],
  [Event.CALLS_USER_MUTED, [ofSession((url, id, session) => setUserMuted(url, id, session, true))]],
  [Event.CALLS_USER_RAISE_HAND, [ofSession(handleRaisedHand)]],
  [Event.CALLS_USER_REACTED, [ofSession(handleCallUserReacted)]],
  [Event.CALLS_USER_UNMUTED, [ofSession((url, id, session) => setUserMuted(url, id, session, false))]],
  [Event.CALLS_USER_UNRAISE_HAND, [ofSession(handleRaisedHand)]],
  [Event.CALLS_USER_VOICE_OFF, [ofSession((url, id, session) => setUserVoiceOn(url, id, session, false))]],
  [Event.CALLS_USER_VOICE_ON, [ofSession((url, id, session) => setUserVoiceOn(url, id, session, true))]],
];

// Written as methods, so that each handler may name the fields that the data of its own event has.
type ChannelHandler = {handle(serverUrl: string, channelId: string, event: WebSocketMessage): unknown}['handle'];
/**
 * TypeScript compares the parameters of methods loosely, so a handler that asks for
 * `WebSocketMessage<{hostID: string}>` still fits. Nothing checks those fields at run time. Only
 * the ids are known to be there.
 */
type SessionHandler = {
  handle(serverUrl: string, channelId: string, sessionId: string, event: WebSocketMessage): unknown;
}['handle'];

/**
 * The field in the data wins over what `channelIdOf` finds. The handler's result is passed back,
 * so that a caller can wait for a handler that returns a promise.
 */
function ofChannel(handle: ChannelHandler): EventHandler {
  return (serverUrl, event) => {
    // Only the start of a call spells the field "channelID".
    const channelId = ensureString(event.data.channelID) || channelIdOf(event);
    return channelId ? handle(serverUrl, channelId, event) : undefined;
  };
}

/**
 * Builds on `ofChannel`, so a handler in here runs only when both ids are there.
 */
function ofSession(handle: SessionHandler): EventHandler {
  return ofChannel((serverUrl, channelId, event) => {
    const sessionId = ensureString(event.data.session_id);
    return sessionId ? handle(serverUrl, channelId, sessionId, event) : undefined;
  });
}

/** For orders of the host to one session. The user's other devices receive them, too, and ignore them. */
function whenAskedByHost(obey: () => void): EventHandler {
  return ofSession((serverUrl, channelId, sessionId) => {
    // Without a current call in this place the left side is undefined, which cannot equal the
    // session id, because `ofSession` has already dropped events without one.
    if (currentCallIn({serverUrl, channelId})?.mySessionId === sessionId) {
      obey();
    }
  });
}

type StartEvent = WebSocketMessage<Pick<RawCall, 'id' | 'start_at' | 'thread_id' | 'owner_id' | 'host_id'>>;

function handleCallStarted(serverUrl: string, channelId: string, {data}: StartEvent) {
  // An event without an id would replace a call that the user may be in.
  if (!data.id) {
    return undefined;
  }
  // The event tells nothing of participants, so `DefaultCall` supplies that part. `callStarted`
  // has to cope with a call that is already known and has its sessions.
  return callStarted(serverUrl, {
    ...DefaultCall,
    id: data.id,
    channelId,
    startTime: data.start_at,
    threadId: data.thread_id,
    ownerId: data.owner_id,
    hostId: data.host_id,
  });
}

function handleCallEnded(serverUrl: string, channelId: string) {
  // Leaving comes first, while the record of the call is still there. It concerns only a user who
  // is in this very call.
  leaveCallIn({serverUrl, channelId});
  callEnded(serverUrl, channelId);
}

function handleCallState(serverUrl: string, channelId: string, event: WebSocketMessage) {
  const call = parseField<RawCall>(event, 'call');
  if (!call?.id) {
    return;
  }
  // The states of recording and captions are split off, because they go through their own setters
  // below, as they do when a job event brings them. The call is stored first, so that there is one
  // for them to belong to.
  const {recState, capState, ...others} = createCall(channelId, call);
  setCallForChannel(serverUrl, channelId, others);
  // Shows the alert about a recording that the user has not seen yet.
  if (recState) {
    setRecordingState(serverUrl, channelId, recState);
  }
  // A call without captions skips this, just as one without a recording skips the step above.
  if (capState) {
    setCaptioningState(serverUrl, channelId, capState);
  }
}

function handleCallUserJoined(
  serverUrl: string,
  channelId: string,
  sessionId: string,
  {data}: WebSocketMessage<{user_id: string}>,
) {
  // Not waited for: the participant shows up at once, and the name follows when the user has been
  // loaded.
  startDetached(fetchUsersByIds(serverUrl, [data.user_id]), 'Fetching who joined a call');
  userJoinedCall(serverUrl, channelId, data.user_id, sessionId);
}

/**
 * Serves both raising and lowering. The number in the data makes the difference, not the name of
 * the event.
 */
function handleRaisedHand(
  serverUrl: string,
  channelId: string,
  sessionId: string,
  {data}: WebSocketMessage<{raised_hand: number}>,
) {
  setRaisedHand(serverUrl, channelId, sessionId, data.raised_hand);
}

function handleCallUserReacted(
  serverUrl: string,
  channelId: string,
  _sessionId: string,
  {data}: WebSocketMessage<CallReaction>,
) {
  // The session is read again from the data, where `ofSession` has already found it.
  userReacted(serverUrl, channelId, data);
}

function handleCallCaption(serverUrl: string, {data}: WebSocketMessage<CallCaption>) {
  // Needs no wrapper, because `receivedCaption` takes the ids from the data and changes the
  // current call only if it is in that server and channel.
  receivedCaption(serverUrl, data);
}

type JobEvent = WebSocketMessage<{jobState: Partial<RawCallJob>}>;

function handleCallJobState(serverUrl: string, channelId: string, {data}: JobEvent) {
  // A job of any other type falls through both branches and changes nothing.
  const job = readJob(data.jobState);
  if (job.type === Calls.JOB_TYPE_RECORDING) {
    setRecordingState(serverUrl, channelId, job);
  } else if (job.type === Calls.JOB_TYPE_CAPTIONING) {
    setCaptioningState(serverUrl, channelId, job);
  }
}

function handleCallHostChanged(serverUrl: string, channelId: string, {data}: WebSocketMessage<{hostID: string}>) {
  setHost(serverUrl, channelId, data.hostID);
}

/** The user has dismissed the invitation on another device. */
function handleUserDismissedNotification(
  serverUrl: string,
  {data}: WebSocketMessage<{userID: string; callID: string}>,
) {
  // The first test matters when `myUserId` is not set yet: an event with an equally empty user id
  // would otherwise count as the user's own.
  if (data.userID && data.userID === getCallsState(serverUrl).myUserId) {
    removeIncomingCall(serverUrl, data.callID);
  }
}
