import {updateThreadFollowing} from '@/actions/remote/thread';
import {inTurnOf} from '@/actions/turns';
import {SECOND} from '@/constants/durations';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {getThreadById} from '@/database/queries/thread';
import {startBackgroundTimer} from '@/platform/time';
import type {RawCallJob} from '@/types/call';
import {startDetached} from '@/utils/detached';
import {without} from '@/utils/records';

import {myselfLeftCall} from './current_call';
import {callLostErr, leaveCall, leaveCallIn} from './in_call';
import {processIncomingCalls, removeIncomingCall, removeIncomingCalls} from './incoming_calls';
import {needsRecordingAlert} from './recording_locks';
import {
  type Call,
  type CallPlace,
  type CallSession,
  type CallsConfig,
  changeCall,
  changeCallsState,
  changeCurrentCall,
  currentCallIn,
  getCallsConfig,
  getCallsState,
  setCallsConfig,
} from './state';

/**
 * How long the user's session may be gone. After a gap in the line, the call's own socket may have brought the user
 * back before the news of the session's end arrives, and that of its return follows.
 */
const RETURN_TIME = 5 * SECOND;

export function setConfig(serverUrl: string, config: Partial<CallsConfig>): void {
  setCallsConfig(serverUrl, {...getCallsConfig(serverUrl), ...config});
}

export function setPluginEnabled(serverUrl: string, pluginEnabled: boolean): void {
  setConfig(serverUrl, {pluginEnabled});
}

/** Replaces all that is known of the server's calls. */
export async function setCalls(
  serverUrl: string,
  myUserId: string,
  calls: Record<string, Call>,
  enabled: Record<string, boolean>,
): Promise<void> {
  changeCallsState(serverUrl, () => ({myUserId, calls, enabled}));
  Object.values(calls).forEach((call) => showInCurrentCall(serverUrl, call));
  // Events about who is talking may have been missed.
  changeCurrentCall({serverUrl}, (current) => ({...current, voiceOn: {}}));
  await processIncomingCalls(serverUrl, Object.values(calls), {replace: true});
}

/** Without `call`, the channel's call is removed. Without `enabled`, the channel's setting stays. */
export function setCallForChannel(serverUrl: string, channelId: string, call?: Call, enabled?: boolean): void {
  if (enabled !== undefined) {
    setChannelEnabled(serverUrl, channelId, enabled);
  }
  if (call) {
    putCall(serverUrl, call);
  } else {
    callEnded(serverUrl, channelId);
  }
}

export function setChannelEnabled(serverUrl: string, channelId: string, isEnabled: boolean): void {
  changeCallsState(serverUrl, (state) => ({...state, enabled: {...state.enabled, [channelId]: isEnabled}}));
}

/** Also follows the thread of the call if the user is in it. */
export async function callStarted(serverUrl: string, call: Call): Promise<void> {
  // The state of a call may arrive before its start event, which names no sessions.
  putCall(serverUrl, call, (known) => (known?.id === call.id ? {...call, ...known} : call));
  // After a gap in the line, the news of the caller's new conversation arrives in the same moment, and is stored first.
  await inTurnOf(serverUrl, [call.channelId], () => processIncomingCalls(serverUrl, [call]));
  if (currentCallIn({serverUrl, channelId: call.channelId})) {
    await followCallThread(serverUrl, call);
  }
}

export async function followCallThread(serverUrl: string, {channelId, threadId}: Call): Promise<void> {
  const database = findServerDatabase(serverUrl);
  const thread = database && threadId ? await getThreadById(database, threadId) : undefined;
  if (database && thread && !thread.isFollowing) {
    const teamId = (await getChannelById(database, channelId))?.teamId ?? '';
    startDetached(updateThreadFollowing(serverUrl, teamId, threadId, true), 'Following the thread of a call');
  }
}

/** Leaves the current call alone, which is cleared when its connection ends. */
export function callEnded(serverUrl: string, channelId: string): void {
  changeCallsState(serverUrl, (state) =>
    state.calls[channelId] ? {...state, calls: without(state.calls, channelId)} : state,
  );
  removeOverInvitations(serverUrl);
}

export function userJoinedCall(serverUrl: string, channelId: string, userId: string, sessionId: string): void {
  const session: CallSession = {userId, sessionId, muted: true, raisedHand: 0};
  const join = <T extends Call>(call: T): T => ({...call, sessions: {...call.sessions, [sessionId]: session}});
  changeCall(serverUrl, channelId, join, (current) => ({
    ...join(current),
    voiceOn: without(current.voiceOn, sessionId),
    ...(userId === current.myUserId && !current.connected && {connected: true, mySessionId: sessionId}),
  }));
  const {calls, myUserId} = getCallsState(serverUrl);
  if (calls[channelId] && userId === myUserId) {
    removeIncomingCall(serverUrl, calls[channelId].id, channelId);
  }
}

/** Takes somebody who has left out of the call. The last one to leave ends it. */
export function userLeftCall(serverUrl: string, channelId: string, sessionId: string): void {
  const current = currentCallIn({serverUrl, channelId});
  if (current?.mySessionId === sessionId && current.sessions[sessionId]) {
    startBackgroundTimer(RETURN_TIME, () => leaveUnlessBack(serverUrl, channelId, sessionId));
  }
  const leave = <T extends Call>(call: T): T =>
    call.sessions[sessionId]
      ? {
          ...call,
          sessions: without(call.sessions, sessionId),
          screenOn: call.screenOn === sessionId ? '' : call.screenOn,
        }
      : call;
  changeCall(serverUrl, channelId, leave, (call) => ({
    ...leave(call),
    voiceOn: without(call.voiceOn, sessionId),
  }));
  removeOverInvitations(serverUrl);
}

/**
 * Leaves the current call if our session there has ended and not come back. The microphone would stay open without any
 * button to close it.
 */
function leaveUnlessBack(serverUrl: string, channelId: string, sessionId: string) {
  const current = currentCallIn({serverUrl, channelId});
  if (current?.mySessionId === sessionId && !current.sessions[sessionId]) {
    leaveCall(callLostErr);
    startDetached(myselfLeftCall(), 'Leaving the screen of a call');
  }
}

export function setUserMuted(serverUrl: string, channelId: string, sessionId: string, muted: boolean): void {
  changeSession(serverUrl, channelId, sessionId, {muted});
}

export function setRaisedHand(serverUrl: string, channelId: string, sessionId: string, raisedHand: number): void {
  changeSession(serverUrl, channelId, sessionId, {raisedHand});
}

export function setCallScreenOn(serverUrl: string, channelId: string, sessionId: string): void {
  changeCall(serverUrl, channelId, (call) => (call.sessions[sessionId] ? {...call, screenOn: sessionId} : call));
}

export function setCallScreenOff(serverUrl: string, channelId: string, sessionId: string): void {
  changeCall(serverUrl, channelId, (call) => (call.screenOn === sessionId ? {...call, screenOn: ''} : call));
}

export function setRecordingState(serverUrl: string, channelId: string, recState: RawCallJob): void {
  noteRecording({serverUrl, channelId}, recState);
  changeCall(serverUrl, channelId, (call) => ({...call, recState}));
}

export function setCaptioningState(serverUrl: string, channelId: string, capState: RawCallJob): void {
  changeCall(serverUrl, channelId, (call) => ({...call, capState}));
}

/** The host gets another alert about the recording than the others, so a new host gets it, too. */
export function setHost(serverUrl: string, channelId: string, hostId: string): void {
  if (currentCallIn({serverUrl, channelId})?.myUserId === hostId) {
    needsRecordingAlert();
  }
  changeCall(serverUrl, channelId, (call) => ({...call, hostId}));
}

/** Called when the session on the server ends, and all that is known of its calls is removed. */
export function leaveServerCalls(serverUrl: string): void {
  if (leaveCallIn({serverUrl})) {
    startDetached(myselfLeftCall(), 'Leaving the screen of a call');
  }
  removeIncomingCalls((call) => call.serverUrl === serverUrl);
}

function changeSession(serverUrl: string, channelId: string, sessionId: string, change: Partial<CallSession>) {
  changeCall(serverUrl, channelId, (call) => {
    const session = call.sessions[sessionId];
    return session ? {...call, sessions: {...call.sessions, [sessionId]: {...session, ...change}}} : call;
  });
}

function putCall(serverUrl: string, call: Call, merge = (_known?: Call) => call) {
  const {channelId} = call;
  changeCallsState(serverUrl, (state) => ({
    ...state,
    calls: {...state.calls, [channelId]: merge(state.calls[channelId])},
  }));
  showInCurrentCall(serverUrl, getCallsState(serverUrl).calls[channelId]);
}

/** Shows the server's state of the call in the current call, and keeps what only that knows, such as its captions. */
function showInCurrentCall(serverUrl: string, call: Call) {
  const {channelId, recState} = call;
  noteRecording({serverUrl, channelId}, recState);
  changeCurrentCall({serverUrl, channelId}, (current) => ({...current, ...call}));
}

/** Has a recording that begins told to those who are in the call, also when it has begun during a gap in the line. */
function noteRecording(place: CallPlace, recState?: RawCallJob) {
  const known = currentCallIn(place)?.recState;
  if (known && recState && recState.start_at > known.start_at) {
    needsRecordingAlert();
  }
}

function removeOverInvitations(serverUrl: string) {
  const {calls} = getCallsState(serverUrl);
  removeIncomingCalls((call) => call.serverUrl === serverUrl && calls[call.channelID]?.id !== call.callID);
}
