import {lazy, Suspense} from 'react';
import {DeviceEventEmitter} from 'react-native';
import type {MediaStream as NativeStream} from 'react-native-webrtc';

import {startDetached} from '@/utils/detached';
import {logWarning} from '@/utils/log';

import type {AudioDevice, AudioRoute, CallsDriver, CallStream, RtcConnection} from '.';
import {deviceBridge} from '../device_bridge';

// The library's objects work like the browser's, but their types lack some members.
const asStream = (stream: NativeStream) => stream as unknown as CallStream;
const asNative = (stream: CallStream) => stream as unknown as NativeStream;

const loadWebRtc = () => import('react-native-webrtc');
const loadAudioManager = async () => (await import('react-native-incall-manager')).default;

const RTCView = lazy(async () => ({default: (await loadWebRtc()).RTCView}));

const DEVICE_NAMES: Record<AudioDevice, string> = {
  Bluetooth: 'BLUETOOTH',
  Earpiece: 'EARPIECE',
  Speakerphone: 'SPEAKER_PHONE',
  WiredHeadset: 'WIRED_HEADSET',
};
const DEVICES = Object.keys(DEVICE_NAMES) as AudioDevice[];

/** The devices come as the JSON text of a list. */
type NativeRoute = {selectedAudioDevice: string; availableAudioDeviceList: string};

function readRoute({selectedAudioDevice, availableAudioDeviceList}: NativeRoute): AudioRoute {
  const available: string[] = JSON.parse(availableAudioDeviceList);
  return {
    selectedAudioDevice: DEVICES.find((device) => DEVICE_NAMES[device] === selectedAudioDevice),
    availableAudioDeviceList: DEVICES.filter((device) => available.includes(DEVICE_NAMES[device])),
  };
}

export const driver: CallsDriver = {
  async callsStack() {
    const {RTCPeerConnection, MediaStream, RTCRtpReceiver} = await loadWebRtc();
    return {
      // Copied, because the library changes the servers that it is given.
      newConnection: ({iceServers = [], ...config}) =>
        new RTCPeerConnection({
          ...config,
          iceServers: iceServers.map((server) => ({...server})),
        } as ConstructorParameters<typeof RTCPeerConnection>[0]) as unknown as RtcConnection,
      newStream: (tracks) =>
        asStream(new MediaStream(tracks as unknown as ConstructorParameters<typeof MediaStream>[0])),
      receiverCodecs: (kind) => RTCRtpReceiver.getCapabilities(kind).codecs,
    };
  },
  callMedia: {
    captureMicrophone: async () =>
      asStream(await (await loadWebRtc()).mediaDevices.getUserMedia({audio: true, video: false})),
    // A phone plays remote streams by itself.
    play: () => undefined,
    urlOf: (stream) => asNative(stream).toURL(),
    release(stream) {
      stream.getTracks().forEach((track) => track.stop());
      asNative(stream).release();
    },
    VideoView: ({streamURL, style}) => (
      <Suspense fallback={null}>
        <RTCView streamURL={streamURL} style={style} objectFit='contain' />
      </Suspense>
    ),
  },
  callAudio: {
    start: async () => (await loadAudioManager()).start({media: 'audio'}),
    stop: () =>
      startDetached(
        loadAudioManager().then((manager) => manager.stop()),
        'Ending the audio session',
      ),
    // There is no getter. Choosing no device changes nothing, and answers the present route.
    current: async () => readRoute(await (await loadAudioManager()).chooseAudioRoute('')),
    setRoute: async (device) => (await loadAudioManager()).chooseAudioRoute(DEVICE_NAMES[device]),
    onRouteChange: (listener) =>
      DeviceEventEmitter.addListener('onAudioDeviceChanged', (route: NativeRoute) => listener(readRoute(route))),
  },
  callService: {
    async start(notice) {
      if (deviceBridge) {
        await deviceBridge.startCallService(notice);
      } else {
        logWarning('calls: this build cannot keep a call alive in the background');
      }
    },
    stop: async () => deviceBridge?.stopCallService(),
  },
};
