import {getThumbnailAsync} from 'expo-video-thumbnails';
import {useImperativeHandle, useRef} from 'react';
import Video, {type ISO639_1, SelectedTrackType, TextTrackType, type VideoRef, ViewType} from 'react-native-video';

import {emptyFunction} from '@/utils/functions';

import type {MediaDriver, MediaPlayerProps, VideoStillRequest} from '.';
import {files} from '../files';
import {ringtonesWith} from './ringtones';

/** The captions stand clear of the controls at the bottom. */
const CAPTION_STYLE = {fontSize: 14, paddingBottom: 60, paddingLeft: 4, paddingRight: 4};

export const driver: MediaDriver = {
  MediaPlayer,
  makeVideoStill,
  ringtones: {...ringtonesWith(loop), prepare: emptyFunction},
};

function MediaPlayer({ref, uri, headers, captions, showsCaptions, onInterrupted, ...props}: MediaPlayerProps) {
  const video = useRef<VideoRef>(null);
  useImperativeHandle(ref, () => ({seek: (seconds) => video.current?.seek(seconds)}));
  const textTracks = captions && [{...captions, language: captions.language as ISO639_1, type: TextTrackType.VTT}];
  return (
    <Video
      {...props}
      ref={video}
      source={{uri, headers, textTracks}}
      selectedTextTrack={showsCaptions ? {type: SelectedTrackType.INDEX, value: 0} : {type: SelectedTrackType.DISABLED}}
      subtitleStyle={CAPTION_STYLE}
      resizeMode='contain'
      // With `ViewType.SURFACE`, the video would neither fade nor move with its page.
      viewType={ViewType.TEXTURE}
      onAudioFocusChanged={({hasAudioFocus}) => hasAudioFocus || onInterrupted()}
      onAudioBecomingNoisy={onInterrupted}
    />
  );
}

async function makeVideoStill({source, headers, timeMs, destination}: VideoStillRequest) {
  const {uri} = await getThumbnailAsync(source, {time: timeMs, headers});
  files.move(uri, destination);
}

async function loop(sound: number) {
  const {createAudioPlayer, setAudioModeAsync} = await import('expo-audio');
  await setAudioModeAsync({playsInSilentMode: false, interruptionMode: 'duckOthers'});
  const player = createAudioPlayer(sound);
  player.loop = true;
  player.play();
  return () => {
    player.pause();
    // By itself, `remove` only takes the player off a list.
    player.remove();
    player.release();
  };
}
