import type {ComponentType, Ref} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {driver} from './driver';

export type MediaPlayerRef = {seek(seconds: number): void};

/** All times are seconds. */
export interface MediaPlayerProps {
  ref?: Ref<MediaPlayerRef>;
  uri: string;
  /** For the server's own API only. Captions travel with them too. */
  headers?: Record<string, string>;
  paused: boolean;
  rate?: number;
  soundOnly?: boolean;
  playWhenInactive?: boolean;
  poster?: string;
  textTracks?: {title: string; language: string; type: 'text/vtt'; uri: string}[];
  selectedTextTrack?: {type: 'index'; value: number} | {type: 'disabled'; value: ''};
  subtitleStyle?: {fontSize: number; paddingBottom: number; paddingLeft: number; paddingRight: number};
  onLoad: (event: {duration: number}) => void;
  onProgress: (event: {currentTime: number; playableDuration: number}) => void;
  onPlaybackStateChanged?: (event: {isPlaying: boolean}) => void;
  onReadyForDisplay?: () => void;
  onEnd: () => void;
  onError: (error: unknown) => void;
  onAudioFocusChanged?: (event: {hasAudioFocus: boolean}) => void;
  style?: StyleProp<ViewStyle>;
}

export type VideoStillRequest = {source: string; headers: Record<string, string>; timeMs: number; folder: string};

export interface Ringtones {
  /** With 0 seconds it rings until it is stopped. */
  start(sound: string, seconds: number): Promise<void>;
  /** It is no error when nothing rings. */
  stop(): Promise<void>;
}

export interface MediaDriver {
  MediaPlayer: ComponentType<MediaPlayerProps>;
  makeVideoStill: (of: VideoStillRequest) => Promise<{uri: string; width: number; height: number}>;
  ringtones: Ringtones;
}

export const {MediaPlayer, makeVideoStill, ringtones} = driver;
