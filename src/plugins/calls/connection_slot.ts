import type {AudioDevice} from '@/platform/calls';

/** What a joined call holds on this device: its socket, its microphone and its peer. */
export type CallConnection = {
  /** Resolves with the user's session id once sound can flow. Whatever fails before, ends the connection too. */
  connect(): Promise<string>;
  /** Ends it for good and calls `onClose` before it returns. Only the first time counts. */
  disconnect(reason?: Error): void;
  mute(): void;
  unmute(): Promise<void>;
  raiseHand(): void;
  unraiseHand(): void;
  sendReaction(emoji: {name: string; unified: string}): void;
  /** Opens the microphone, muted, unless it is open already: for a permission that was granted late. */
  initializeVoiceTrack(): Promise<void>;
  /** Automatic routing leaves the sound on this device for as long as the device is there. */
  setUserSelectedAudioRoute(device: AudioDevice): void;
};

/** The one live call, also while it is being joined. A file of its own, because the state of calls ends the connection that the actions opened. */
export const connectionSlot: {current?: CallConnection} = {};
