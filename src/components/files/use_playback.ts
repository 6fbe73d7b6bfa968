import {useRef, useState} from 'react';
import {defineMessages} from 'react-intl';

import {pictureHeaders} from '@/components/pictures/cached_image/picture_headers';
import {useServerUrl} from '@/database/server_context';
import type {MediaPlayerRef} from '@/platform/media';

const labels = defineMessages({
  pause: {id: 'media.pause', defaultMessage: 'Pause'},
  play: {id: 'media.play', defaultMessage: 'Play'},
});

export type Playback = ReturnType<typeof usePlayback>;

/** The state of a sound or a video, in seconds. Spread `playerProps` on its `MediaPlayer`. */
export function usePlayback(uri: string, {startsAtOnce = false, startTime = 0} = {}) {
  const player = useRef<MediaPlayerRef>(null);
  const [paused, setPaused] = useState(!startsAtOnce);
  const [time, setTime] = useState(startTime);
  const [duration, setDuration] = useState<number>();

  function seek(seconds: number) {
    const goal = Math.min(Math.max(0, seconds), duration ?? 0);
    player.current?.seek(goal);
    setTime(goal);
  }
  const next = paused ? ('play' as const) : ('pause' as const);
  return {
    paused,
    time,
    isLoading: duration === undefined,
    duration: duration ?? 0,
    progress: duration ? time / duration : 0,
    seek,
    button: {iconName: next, label: labels[next], onPress: () => setPaused(!paused)},
    playerProps: {
      ref: player,
      uri,
      headers: pictureHeaders(useServerUrl(), uri),
      paused,
      onLoad(event: {duration: number}) {
        setDuration(event.duration);
        if (time > 0) {
          player.current?.seek(time);
        }
      },
      onProgress: (event: {currentTime: number}) => setTime(event.currentTime),
      onInterrupted: () => setPaused(true),
      onEnd() {
        setPaused(true);
        seek(0);
      },
    },
  };
}
