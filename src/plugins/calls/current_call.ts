/*
 * Changes the state of the call that the user is in, and the two global values for joining and
 * microphone permission. A call is set up by `newCurrentCall`, marked as connected by
 * `setCurrentCallConnected` and cleared by `myselfLeftCall`. In between, changes that come with a
 * server and a channel hand both to `changeCurrentCall`, while changes from this device hand it an
 * empty place. Reactions and captions start timers that later go through `changeCurrentCall`
 * again, so that they work on the state of that moment and not on an old copy.
 */
import {Calls, mosThreshold} from '@/constants/call';
import {Screens} from '@/constants/screens';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {NavigationStore} from '@/managers/navigation/store';
import type {AudioRoute} from '@/platform/calls';
import type {CallCaption, CallReaction} from '@/types/call';
import {generateId} from '@/utils/ids';
import {without} from '@/utils/records';

import {
  changeCurrentCall,
  DefaultCall,
  DefaultCurrentCall,
  getCallsState,
  getCurrentCall,
  getGlobalCallsState,
  setCurrentCall,
  setGlobalCallsState,
} from './state';

export function newCurrentCall(serverUrl: string, channelId: string, myUserId: string): void {
  // Later spreads win: what is known of the channel's call replaces the defaults, and the three
  // ids replace both. A channel without a known call starts from `DefaultCall`.
  const call = getCallsState(serverUrl).calls[channelId] ?? DefaultCall;
  setCurrentCall({...DefaultCurrentCall, ...call, serverUrl, channelId, myUserId});
}

export function setCurrentCallConnected(serverUrl: string, channelId: string, mySessionId: string): void {
  changeCurrentCall({serverUrl, channelId}, (call) => ({...call, connected: true, mySessionId}));
}

/** Clears the current call, and closes the sheets on its screen, which then leaves by itself. */
export async function myselfLeftCall(): Promise<void> {
  if (getCurrentCall()) {
    // Cleared before the wait below, so that code running in the meantime finds no current call,
    // and a second `myselfLeftCall` does nothing.
    setCurrentCall(null);
    if (NavigationStore.isScreenInStack(Screens.CALL)) {
      await dismissBottomSheet();
    }
  }
}

export function setUserVoiceOn(serverUrl: string, channelId: string, sessionId: string, isTalking: boolean): void {
  changeCurrentCall({serverUrl, channelId}, (call) => ({
    ...call,
    voiceOn: isTalking ? {...call.voiceOn, [sessionId]: true} : without(call.voiceOn, sessionId),
  }));
}

/** An empty address ends the display of the shared screen. */
export function setScreenShareURL(screenShareURL: string): void {
  changeCurrentCall({}, (call) => ({...call, screenShareURL}));
}

export function setAudioDeviceInfo(audioDeviceInfo: AudioRoute): void {
  changeCurrentCall({}, (call) => ({...call, audioDeviceInfo}));
}

/** Shows the microphone as open or muted. `muteMyself` and `unmuteMyself` (`in_call.ts`) change it. */
export function noteMicrophone(isOpen: boolean): void {
  changeCurrentCall({}, (call) => ({...call, isMuted: !isOpen}));
}

export function setMicPermissionsErrorDismissed(): void {
  changeCurrentCall({}, (call) => ({...call, micPermissionsErrorDismissed: true}));
}

export function setMicPermissionsGranted(micPermissionsGranted: boolean): void {
  setGlobalCallsState({...getGlobalCallsState(), micPermissionsGranted});
}

export function setJoiningChannelId(joiningChannelId: string | null): void {
  setGlobalCallsState({...getGlobalCallsState(), joiningChannelId});
}

/** Shows the reaction at its author's picture and in the stream. There, a repeated emoji only raises its count. */
export function userReacted(serverUrl: string, channelId: string, reaction: CallReaction): void {
  const {emoji, timestamp, session_id: sessionId} = reaction;
  changeCurrentCall({serverUrl, channelId}, (call) => {
    // With tada at 2 and heart at 1 in the stream, another tada gets the count 3 and moves to the
    // front, before heart. The slice then drops entries from the far end.
    const count = (call.reactionStream.find(({name}) => name === emoji.name)?.count ?? 0) + 1;
    const entry = {name: emoji.name, literal: emoji.literal, count, latestTimestamp: timestamp};
    const others = call.reactionStream.filter(({name}) => name !== emoji.name);
    // A reaction from an unknown session still counts in the stream, but no session is made up for
    // it.
    const session = call.sessions[sessionId];
    setTimeout(() => forgetReaction(serverUrl, channelId, reaction), Calls.REACTION_TIMEOUT);
    return {
      ...call,
      reactionStream: [entry, ...others].slice(0, Calls.REACTION_LIMIT),
      sessions: session ? {...call.sessions, [sessionId]: {...session, reaction}} : call.sessions,
    };
  });
}

/**
 * Timestamps tell whether a reaction is still the latest. If tada comes at 100 and again at 200,
 * the timer of the first finds 200 in the entry and leaves it. The second timer removes the entry
 * with its whole count.
 */
function forgetReaction(serverUrl: string, channelId: string, {session_id: sessionId, timestamp}: CallReaction) {
  changeCurrentCall({serverUrl, channelId}, (call) => {
    const session = call.sessions[sessionId];
    const isShown = session?.reaction?.timestamp === timestamp;
    return {
      ...call,
      reactionStream: call.reactionStream.filter(({latestTimestamp}) => latestTimestamp !== timestamp),
      sessions: isShown ? {...call.sessions, [sessionId]: {...session, reaction: undefined}} : call.sessions,
    };
  });
}

export function receivedCaption(serverUrl: string, caption: CallCaption): void {
  const {channel_id: channelId, session_id: sessionId, user_id: userId, text} = caption;
  const place = {serverUrl, channelId};
  changeCurrentCall(place, (call) => {
    // The id ties the timer to this one caption. When the session has spoken again, the stored id
    // differs, and the older timer leaves the newer caption alone.
    const captionId = generateId();
    setTimeout(() => {
      changeCurrentCall(place, (later) =>
        later.captions[sessionId]?.captionId === captionId
          ? {...later, captions: without(later.captions, sessionId)}
          : later,
      );
    }, Calls.CAPTION_TIMEOUT);
    return {...call, captions: {...call.captions, [sessionId]: {captionId, sessionId, userId, text}}};
  });
}

export function processMeanOpinionScore(score: number): void {
  // A score exactly at the threshold raises no warning.
  setCallQualityAlert(score < mosThreshold);
}

/** A dismissed warning stays away for a while. */
function setCallQualityAlert(callQualityAlert: boolean): void {
  changeCurrentCall({}, (call) => {
    // Only raising the warning is held back after a dismissal. A good score clears it at any time,
    // and a call that needs no change is returned as the same object.
    const isSnoozed = call.callQualityAlertDismissed + Calls.CALL_QUALITY_RESET_MS > Date.now();
    const isUnchanged = call.callQualityAlert === callQualityAlert;
    return isUnchanged || (callQualityAlert && isSnoozed) ? call : {...call, callQualityAlert};
  });
}

export function setCallQualityAlertDismissed(): void {
  changeCurrentCall({}, (call) => ({...call, callQualityAlert: false, callQualityAlertDismissed: Date.now()}));
}
