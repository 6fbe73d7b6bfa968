export interface RtcStack {
  /** Ignores the fields of the configuration that it does not know. */
  newConnection(config: object): RtcConnection;
  newStream(tracks: CallTrack[]): CallStream;
  /** A codec can be listed twice: take the first. */
  receiverCodecs(kind: 'video'): RtcCodec[] | undefined;
  userAgent(): string;
}

export interface RtcConnection {
  onNegotiationNeeded: (() => void) | null;
  onIceCandidate: ((candidate: RtcCandidate | null) => void) | null;
  onIceConnectionState: (() => void) | null;
  onConnectionState: (() => void) | null;
  onTrack: ((track: CallTrack) => void) | null;
  readonly signalingState: string;
  readonly connectionState: string;
  readonly iceConnectionState: string;
  readonly localDescription: RtcDescription | null;
  readonly remoteDescription: RtcDescription | null;
  /** Makes the offer or the answer that is due. */
  setLocalDescription(): Promise<void>;
  /** A remote offer rolls our own back. */
  setRemoteDescription(description: RtcDescription): Promise<void>;
  addIceCandidate(candidate: RtcCandidate): Promise<void>;
  addTrack(track: CallTrack, stream: CallStream): RtcSender;
  addTransceiver(
    track: CallTrack,
    options: {direction: 'sendonly'; streams: CallStream[]; sendEncodings: RtcEncoding[]},
  ): RtcTransceiver;
  transceivers(): RtcTransceiver[];
  removeTrack(sender: RtcSender): void;
  createDataChannel(label: 'calls-dc'): RtcDataChannel;
  getStats(): Promise<RtcStats>;
  close(): void;
}

export interface RtcTransceiver {
  receiver: {track: CallTrack};
  sender: RtcSender;
  direction: string;
  setCodecPreferences?(codecs: RtcCodec[]): void;
}

export interface RtcSender {
  replaceTrack(track: CallTrack | null): Promise<void>;
}

export interface RtcDataChannel {
  binaryType: 'arraybuffer';
  readyState: 'connecting' | 'open' | 'closing' | 'closed';
  send(bytes: Uint8Array): void;
  onmessage: ((event: {data: ArrayBuffer}) => void) | null;
}

export type RtcDescription = {type: string; sdp: string};
export type RtcCandidate = {candidate: string; sdpMid?: string | null; sdpMLineIndex?: number | null};
export type RtcCodec = {mimeType: string; clockRate: number; channels?: number; sdpFmtpLine?: string};
export type RtcEncoding = {rid?: string; maxBitrate: number; maxFramerate: number; scaleResolutionDownBy: number};
export type RtcStats = {forEach(visit: (entry: Record<string, unknown>) => void): void};

export interface CallStream {
  id: string;
  url: string;
  tracks(kind?: 'audio' | 'video'): CallTrack[];
}

export interface CallTrack {
  id: string;
  kind: 'audio' | 'video';
  enabled: boolean;
  stop(): void;
  release(): void;
}
