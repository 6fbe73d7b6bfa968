import {fetchUsersByIds} from '@/actions/remote/user';
import type {EventHandler, EventRow} from '@/actions/websocket/handler';
import {parseField} from '@/actions/websocket/parse_field';
import {Calls} from '@/constants/call';
import {WebsocketEvents as Event} from '@/constants/websocket';
import {events} from '@/platform/events';
import type {CallCaption, CallReaction, RawCall, RawCallJob} from '@/types/call';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';

import {receivedCaption, setUserVoiceOn, userReacted} from './current_call';
import {hostRemovedErr, leaveCall, muteMyself, unraiseHand} from './in_call';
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

/** The calls plugin's rows of the event table. */
export const CALL_EVENT_ROWS: readonly EventRow[] = [
  [Event.CALLS_CALL_END, [handleCallEnded]],
  [Event.CALLS_CALL_START, [handleCallStarted]],
  [Event.CALLS_CALL_STATE, [handleCallState]],
  [Event.CALLS_CAPTION, [handleCallCaption]],
  [Event.CALLS_CHANNEL_DISABLED, [(url, {broadcast}) => setChannelEnabled(url, broadcast.channel_id, false)]],
  [Event.CALLS_CHANNEL_ENABLED, [(url, {broadcast}) => setChannelEnabled(url, broadcast.channel_id, true)]],
  [Event.CALLS_HOST_CHANGED, [handleCallHostChanged]],
  [Event.CALLS_HOST_LOWER_HAND, [whenAskedByHost(unraiseHand)]],
  [Event.CALLS_HOST_MUTE, [whenAskedByHost(muteMyself)]],
  [Event.CALLS_HOST_REMOVED, [whenAskedByHost(() => leaveCall(hostRemovedErr))]],
  [Event.CALLS_JOB_STATE, [handleCallJobState]],
  [Event.CALLS_SCREEN_OFF, [ofSession(setCallScreenOff)]],
  [Event.CALLS_SCREEN_ON, [ofSession(setCallScreenOn)]],
  [Event.CALLS_USER_DISMISSED_NOTIFICATION, [handleUserDismissedNotification]],
  [Event.CALLS_USER_JOINED, [handleCallUserJoined]],
  [Event.CALLS_USER_LEFT, [ofSession(userLeftCall)]],
  [Event.CALLS_USER_MUTED, [ofSession((...session) => setUserMuted(...session, true))]],
  [Event.CALLS_USER_RAISE_HAND, [handleRaisedHand]],
  [Event.CALLS_USER_REACTED, [handleCallUserReacted]],
  [Event.CALLS_USER_UNMUTED, [ofSession((...session) => setUserMuted(...session, false))]],
  [Event.CALLS_USER_UNRAISE_HAND, [handleRaisedHand]],
  [Event.CALLS_USER_VOICE_OFF, [ofSession((...session) => setUserVoiceOn(...session, false))]],
  [Event.CALLS_USER_VOICE_ON, [ofSession((...session) => setUserVoiceOn(...session, true))]],
];

type SessionEvent = WebSocketMessage<{session_id: string}>;

function ofSession(apply: (serverUrl: string, channelId: string, sessionId: string) => void): EventHandler {
  return (serverUrl, {data, broadcast}: SessionEvent) => apply(serverUrl, broadcast.channel_id, data.session_id);
}

/** The host speaks to one session. The user's other devices hear it too. */
function whenAskedByHost(obey: () => void): EventHandler {
  return (serverUrl, {data}: WebSocketMessage<{channel_id: string; session_id: string}>) => {
    if (currentCallIn({serverUrl, channelId: data.channel_id})?.mySessionId === data.session_id) {
      obey();
    }
  };
}

type StartEvent = WebSocketMessage<{
  id: string;
  channelID: string;
  start_at: number;
  thread_id: string;
  owner_id: string;
  host_id: string;
}>;

function handleCallStarted(serverUrl: string, {data}: StartEvent) {
  // Without them it would take the place of a call that the user may be in.
  if (!data.id || !data.channelID) {
    return undefined;
  }
  return callStarted(serverUrl, {
    ...DefaultCall,
    id: data.id,
    channelId: data.channelID,
    startTime: data.start_at,
    threadId: data.thread_id,
    ownerId: data.owner_id,
    hostId: data.host_id,
  });
}

function handleCallEnded(serverUrl: string, {broadcast}: WebSocketMessage) {
  // The channel's connection, if this device has one, ends itself first.
  events.emit(Event.CALLS_CALL_END, {channelId: broadcast.channel_id});
  callEnded(serverUrl, broadcast.channel_id);
}

function handleCallState(serverUrl: string, event: WebSocketMessage<{channel_id: string}>) {
  const call = parseField<RawCall>(event, 'call');
  if (!call?.id) {
    return;
  }
  const channelId = event.data.channel_id;
  const {recState, capState, ...others} = createCall(channelId, call);
  setCallForChannel(serverUrl, channelId, others);
  // A recording that the user has not seen yet brings its alert.
  if (recState) {
    setRecordingState(serverUrl, channelId, recState);
  }
  if (capState) {
    setCaptioningState(serverUrl, channelId, capState);
  }
}

function handleCallUserJoined(serverUrl: string, event: WebSocketMessage<{user_id: string; session_id: string}>) {
  const {user_id: userId, session_id: sessionId} = event.data;
  startDetached(fetchUsersByIds(serverUrl, [userId]), 'Fetching who joined a call');
  userJoinedCall(serverUrl, event.broadcast.channel_id, userId, sessionId);
}

function handleRaisedHand(serverUrl: string, event: WebSocketMessage<{session_id: string; raised_hand: number}>) {
  setRaisedHand(serverUrl, event.broadcast.channel_id, event.data.session_id, event.data.raised_hand);
}

function handleCallUserReacted(serverUrl: string, {data, broadcast}: WebSocketMessage<CallReaction>) {
  userReacted(serverUrl, broadcast.channel_id, data);
}

function handleCallCaption(serverUrl: string, {data}: WebSocketMessage<CallCaption>) {
  receivedCaption(serverUrl, data);
}

function handleCallJobState(serverUrl: string, {data, broadcast}: WebSocketMessage<{jobState: Partial<RawCallJob>}>) {
  const job = readJob(data.jobState);
  if (job.type === Calls.JOB_TYPE_RECORDING) {
    setRecordingState(serverUrl, broadcast.channel_id, job);
  } else if (job.type === Calls.JOB_TYPE_CAPTIONING) {
    setCaptioningState(serverUrl, broadcast.channel_id, job);
  }
}

function handleCallHostChanged(serverUrl: string, {data, broadcast}: WebSocketMessage<{hostID: string}>) {
  setHost(serverUrl, broadcast.channel_id, data.hostID);
}

/** The user has dismissed the invitation on another device. */
function handleUserDismissedNotification(
  serverUrl: string,
  {data}: WebSocketMessage<{userID: string; callID: string}>,
) {
  if (data.userID === getCallsState(serverUrl).myUserId) {
    removeIncomingCall(serverUrl, data.callID);
  }
}
