import {StyleSheet, Text} from 'react-native';

import type {MediaDriver, MediaPlayerProps} from '.';
import {PictureBackground} from '../images';

const UNAVAILABLE = 'Sound and video cannot be played here.';

export const control = {
  /** Each ringtone that was started, and 'stop' for each stop, in order. */
  played: [] as string[],
  reset() {
    control.played = [];
  },
};

export const driver: MediaDriver = {
  MediaPlayer,
  makeVideoStill: () => Promise.reject(new Error(UNAVAILABLE)),
  ringtones: {
    async start(sound) {
      control.played.push(sound);
    },
    async stop() {
      control.played.push('stop');
    },
  },
};

function MediaPlayer({poster, style}: MediaPlayerProps) {
  return (
    <PictureBackground source={poster ? {uri: poster} : undefined} contentFit='contain' style={[styles.player, style]}>
      <Text style={styles.text}>{UNAVAILABLE}</Text>
    </PictureBackground>
  );
}

const styles = StyleSheet.create({
  player: {alignItems: 'center', justifyContent: 'center'},
  text: {padding: 8, color: 'white', backgroundColor: 'rgba(0,0,0,0.64)'},
});
