import type {RTCPeerConnectionConfig} from 'werift';

import type {CallsDriver, CallStream, CallTrack, RtcConnection} from '.';
import {permissions} from '../permissions';
import {routeChanged, state} from './control';

// This library has the names of the WebRTC standard, but types of its own, hence the casts.
const loadWebRtc = () => import('werift');

/** Speaks real WebRTC from Node. Its microphone is open, and silent. */
export const driver: CallsDriver = {
  async callsStack() {
    const {RTCPeerConnection, MediaStream} = await loadWebRtc();
    return {
      newConnection: (config) => new RTCPeerConnection(config as RTCPeerConnectionConfig) as unknown as RtcConnection,
      newStream: (tracks) => new MediaStream(tracks as never) as unknown as CallStream,
      receiverCodecs: () => undefined,
    };
  },
  callMedia: {
    async captureMicrophone() {
      const {MediaStream, MediaStreamTrack} = await loadWebRtc();
      const error = state.microphoneError;
      state.microphoneError = undefined;
      if (error) {
        throw error;
      }
      await state.microphoneReady;
      const stream = new MediaStream([
        new MediaStreamTrack({kind: 'audio', id: `microphone ${state.microphones.length}`}),
      ]) as unknown as CallStream;
      state.microphones.push(stream);
      return stream;
    },
    play: (stream) => void state.played.push(stream),
    urlOf: (stream) => stream.id,
    release(stream) {
      stream.getTracks().forEach((track: CallTrack) => track.stop());
      state.played = state.played.filter((other) => other !== stream);
    },
    VideoView: () => null,
  },
  callAudio: {
    async start() {
      state.isAudioStarted = true;
    },
    stop() {
      state.isAudioStarted = false;
    },
    current: async () => state.route,
    async setRoute(selectedAudioDevice) {
      state.route = {...state.route, selectedAudioDevice};
      routeChanged.emit(state.route);
    },
    onRouteChange: routeChanged.on,
  },
  callService: {
    async start(notice) {
      state.notice = notice;
      state.keepsMicrophone = (await permissions.check('recordAudio')) === 'granted';
    },
    async stop() {
      state.notice = undefined;
    },
  },
};
