// A call speaks the web's own WebRTC, which react-native-webrtc and, in tests, werift offer under the same names.

export type RtcConnection = RTCPeerConnection;
export type CallStream = MediaStream;
export type CallTrack = MediaStreamTrack;

export interface RtcStack {
  newConnection(config: RTCConfiguration): RtcConnection;
  newStream(tracks: CallTrack[]): CallStream;
  /** Undefined when the library cannot tell. */
  receiverCodecs(kind: 'video'): ReadonlyArray<Pick<RTCRtpCodec, 'mimeType'>> | undefined;
}
