import type {AudioDevice} from '@/platform/calls';

/** What a joined call holds on this device: its socket, its microphone and its peer. */
export type CallConnection = {
  /** Resolves with the user's session id once sound can flow. An earlier failure ends the connection, too. */
  connect(): Promise<string>;
  /** Ends the connection for good, and calls `onClose` before it returns. Further calls do nothing. */
  disconnect(reason?: Error): void;
  mute(): void;
  unmute(): Promise<void>;
  raiseHand(): void;
  unraiseHand(): void;
  sendReaction(emoji: {name: string; unified: string}): void;
  /** Opens the microphone, muted, unless it is open already. Called when its permission is granted during the call. */
  initializeVoiceTrack(): Promise<void>;
  /** Automatic routing leaves the sound on this device for as long as the device is there. */
  setUserSelectedAudioRoute(device: AudioDevice): void;
};

/** The one live call, also while it is being joined. Both the state of calls and the actions import this file. */
export const liveConnection: {current?: CallConnection} = {};
