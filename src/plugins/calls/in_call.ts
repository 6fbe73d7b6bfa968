import {type AudioDevice, callAudio} from '@/platform/calls';

import {type CallConnection, liveConnection} from './live_connection';
import {type CallPlace, currentCallIn} from './state';

// What the user can do in the joined call. While there is none, these functions do nothing.

/** Reasons for leaving a call, compared by identity. The user gets a text of its own for each. */
export const userRemovedFromChannelErr = new Error('user was removed from channel');
export const userLeftChannelErr = new Error('user has left channel');
export const hostRemovedErr = new Error('user was removed by host');
/** The connection of a call that had sound broke off. */
export const callLostErr = new Error('the connection to the call was lost');

export function leaveCall(reason?: Error): void {
  liveConnection.current?.disconnect(reason);
}

/** Leaves the call if it is at `place`, and tells whether it was. */
export function leaveCallIn(place: Partial<CallPlace>, reason?: Error): boolean {
  const isThere = currentCallIn(place) !== undefined;
  if (isThere) {
    leaveCall(reason);
  }
  return isThere;
}

export function muteMyself(): void {
  liveConnection.current?.mute();
}

export async function unmuteMyself(): Promise<void> {
  await liveConnection.current?.unmute();
}

export async function initializeVoiceTrack(): Promise<void> {
  await liveConnection.current?.initializeVoiceTrack();
}

export function raiseHand(): void {
  liveConnection.current?.raiseHand();
}

export function unraiseHand(): void {
  liveConnection.current?.unraiseHand();
}

export function sendReaction(emoji: Parameters<CallConnection['sendReaction']>[0]): void {
  liveConnection.current?.sendReaction(emoji);
}

/** A device that the user has chosen is not replaced by automatic routing. */
export function setPreferredAudioRoute(device: AudioDevice, {isChosenByUser = false} = {}): Promise<void> {
  if (isChosenByUser) {
    liveConnection.current?.setUserSelectedAudioRoute(device);
  }
  return callAudio.setRoute(device);
}
