import type {ComponentType} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import type {Subscription} from '../types';
import {driver} from './driver';
import type {CallStream, RtcStack} from './rtc';

export type * from './rtc';

export type VideoViewProps = {streamURL: string; style?: StyleProp<ViewStyle>};

interface CallMedia {
  /** Rejects when the user refuses, or without a microphone. */
  captureMicrophone(): Promise<CallStream>;
  /** Lets a remote stream be heard: a browser is silent until then. */
  play(stream: CallStream): void;
  /** What `VideoView` takes, until the stream is released. */
  urlOf(stream: CallStream): string;
  /** Ends its tracks, the microphone's too, and frees what it held. */
  release(stream: CallStream): void;
  VideoView: ComponentType<VideoViewProps>;
}

export type AudioDevice = 'Earpiece' | 'Speakerphone' | 'WiredHeadset' | 'Bluetooth';
export type AudioRoute = {selectedAudioDevice?: AudioDevice; availableAudioDeviceList: AudioDevice[]};

interface CallAudio {
  /** A rejected start fails the join. */
  start(): Promise<void>;
  stop(): void;
  current(): Promise<AudioRoute>;
  setRoute(device: AudioDevice): Promise<void>;
  onRouteChange(listener: (route: AudioRoute) => void): Subscription;
}

export type CallNotice = {
  channelId: 'calls_channel';
  channelName: string;
  channelDescription: string;
  title: string;
  text: string;
};

export interface CallsDriver {
  /** Loaded with the first call, never at the start of the app. */
  callsStack: () => Promise<RtcStack>;
  callMedia: CallMedia;
  callAudio: CallAudio;
  /** The foreground service that keeps a call alive behind other apps. */
  callService: {start(notice: CallNotice): Promise<void>; stop(): Promise<void>};
}

export const {callsStack, callMedia, callAudio, callService} = driver;
