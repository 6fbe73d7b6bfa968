import {useEffect, useRef} from 'react';
import {View} from 'react-native';

import {logWarning} from '@/utils/log';

import type {AudioRoute, CallsDriver, CallStream, VideoViewProps} from '.';

/** A page cannot choose where its sound is played. The system decides that. */
const ROUTE: AudioRoute = {selectedAudioDevice: 'Speakerphone', availableAudioDeviceList: ['Speakerphone']};

const players = new Map<CallStream, HTMLAudioElement>();
const shown = new Map<string, CallStream>();

export const driver: CallsDriver = {
  callsStack: async () => ({
    newConnection: (config) => new RTCPeerConnection(config),
    newStream: (tracks) => new MediaStream(tracks),
    receiverCodecs: (kind) => RTCRtpReceiver.getCapabilities(kind)?.codecs,
  }),
  callMedia: {
    captureMicrophone: async () => navigator.mediaDevices.getUserMedia({audio: true, video: false}),
    play(stream) {
      const player = new Audio();
      players.set(stream, player);
      player.srcObject = stream;
      player.play().catch((error: unknown) => logWarning('calls: the browser does not play a voice', error));
    },
    urlOf(stream) {
      shown.set(stream.id, stream);
      return stream.id;
    },
    release(stream) {
      stream.getTracks().forEach((track) => track.stop());
      const player = players.get(stream);
      if (player) {
        player.srcObject = null;
      }
      players.delete(stream);
      shown.delete(stream.id);
    },
    VideoView,
  },
  callAudio: {
    start: async () => undefined,
    stop: () => undefined,
    current: async () => ROUTE,
    setRoute: async () => undefined,
    onRouteChange: () => ({remove: () => undefined}),
  },
  callService: {start: async () => undefined, stop: async () => undefined},
};

function VideoView({streamURL, style}: VideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    if (video.current) {
      video.current.srcObject = shown.get(streamURL) ?? null;
    }
  }, [streamURL]);
  return (
    <View style={style}>
      {/* Muted, because the sound comes as a stream of its own. */}
      <video ref={video} autoPlay muted playsInline style={{width: '100%', height: '100%', objectFit: 'contain'}} />
    </View>
  );
}
