import type {IntlShape} from 'react-intl';

import type {AudioRoute} from '@/platform/calls';

import type {CallConnection} from './connection_slot';

export type ConnectionOptions = {
  serverUrl: string;
  channelId: string;
  /** The microphone may be opened now. */
  hasMicrophonePermission: boolean;
  intl: IntlShape;
  /** Of a new call. */
  title?: string;
  threadId?: string;
  onClose: (reason?: Error) => void;
  onScreenShare: (streamUrl: string) => void;
  onAudioRoute: (route: AudioRoute) => void;
  /** The mean opinion score of the sound, from 1 to 4.5. */
  onQuality: (score: number) => void;
};

// Not built yet.
/** Resolves as soon as the call's socket opens: `waitForPeerConnection` tells when the call has sound. */
export async function newConnection(_options: ConnectionOptions): Promise<CallConnection> {
  throw new Error('Calls are not available here.');
}
