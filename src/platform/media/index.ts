import type {ComponentType, Ref} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {driver} from './driver';

export type MediaPlayerRef = {seek(seconds: number): void};

/** A WebVTT file. */
export type TextTrack = {title: string; language: string; uri: string};

/** All times are seconds. */
export interface MediaPlayerProps {
  ref?: Ref<MediaPlayerRef>;
  uri: string;
  /** For the server's own API only. Captions travel with them too. */
  headers?: Record<string, string>;
  paused: boolean;
  rate?: number;
  captions?: TextTrack;
  showsCaptions?: boolean;
  onLoad: (event: {duration: number}) => void;
  onProgress: (event: {currentTime: number}) => void;
  /** The device or the browser has stopped the playing: for a call, say. */
  onInterrupted: () => void;
  onEnd: () => void;
  onError: (error: unknown) => void;
  /** The style of the view, into which the whole picture is fitted. */
  style?: StyleProp<ViewStyle>;
}

export type VideoStillRequest = {source: string; headers?: Record<string, string>; timeMs: number; destination: string};

export interface Ringtones {
  /** Called at the start: what a browser may play by itself depends on the presses before. */
  prepare(): void;
  /** With 0 seconds it rings until it is stopped. */
  start(sound: string, seconds: number): Promise<void>;
  /** Does nothing when nothing rings. */
  stop(): Promise<void>;
}

export interface MediaDriver {
  MediaPlayer: ComponentType<MediaPlayerProps>;
  /** Writes a JPEG file. */
  makeVideoStill: (of: VideoStillRequest) => Promise<void>;
  ringtones: Ringtones;
}

export const {MediaPlayer, makeVideoStill, ringtones} = driver;
