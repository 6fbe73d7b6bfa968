import {useEffect, useEffectEvent, useState} from 'react';
import {defineMessages} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {usePlayback} from '@/components/files/use_playback';
import {Loading} from '@/components/states/loading';
import {GALLERY_FOOTER_HEIGHT} from '@/constants/gallery';
import {useServerUrl} from '@/database/server_context';
import {device} from '@/platform/device';
import {MediaPlayer} from '@/platform/media';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {Action} from '../action';
import {useVideoPlace} from '../room_for_bars';
import {TapArea} from '../tap_area';
import {captionsOf} from './captions';
import {PlaybackControls, SeekBar, SpeedMenu} from './controls';

/** How long the controls of a playing video stay: at its start, and after each use. */
const SHOWN_MS = {start: 1000, use: 4000};

const labels = defineMessages({
  captions: {id: 'video.captions', defaultMessage: 'Captions'},
  fullscreen: {id: 'video.fullscreen', defaultMessage: 'Full screen'},
});

type Props = {
  uri: string;
  postProps?: Record<string, unknown>;
  startsAtOnce: boolean;
  startTime?: number;
  onTime: (seconds: number) => void;
  isFullscreen: boolean;
  onFullscreen: () => void;
  onError: () => void;
};

export function Player({uri, postProps, startsAtOnce, startTime, isFullscreen, ...on}: Props) {
  const playback = usePlayback(uri, {startsAtOnce, startTime});
  const tellTime = useEffectEvent(on.onTime);
  useEffect(() => {
    tellTime(playback.time);
  }, [playback.time]);
  const [rate, setRate] = useState(1);
  const [showsCaptions, setShowsCaptions] = useState(true);
  const captions = captionsOf(useServerUrl(), postProps);
  const {isShown, show, toggle} = useControlsShowing(!playback.paused && playback.time > 0);
  const fading = useAnimatedStyle(() => ({opacity: withTiming(isShown ? 1 : 0)}));
  const room = useRoom(isFullscreen);
  const place = useVideoPlace(!isFullscreen);

  useEffect(() => {
    device.setStatusBarHidden(isFullscreen);
    return () => device.setStatusBarHidden(false);
  }, [isFullscreen]);

  return (
    <>
      <MediaPlayer {...playback.playerProps} {...{rate, captions, showsCaptions}} onError={on.onError} style={place} />
      <TapArea onTap={toggle} />
      <Animated.View
        aria-hidden={!isShown}
        onFocus={show}
        onPointerUp={show}
        pointerEvents={isShown ? 'box-none' : 'none'}
        style={[styles.controls, room, fading]}
      >
        <View style={styles.shade} />
        <View style={styles.top}>
          <Action
            iconName={isFullscreen ? 'arrow-collapse' : 'arrow-expand'}
            label={labels.fullscreen}
            onPress={on.onFullscreen}
          />
          <View style={styles.settings}>
            {captions && (
              <Action
                iconName='closed-caption-outline'
                label={labels.captions}
                isOn={showsCaptions}
                onPress={() => setShowsCaptions(!showsCaptions)}
              />
            )}
            <SpeedMenu rate={rate} onChange={setRate} />
          </View>
        </View>
        {playback.isLoading ? <Loading size='large' color='#FFF' /> : <PlaybackControls {...playback} />}
        <SeekBar {...playback} />
      </Animated.View>
    </>
  );
}

/** While the video does not play, the controls stay until they are tapped away. They come back when it stops. */
function useControlsShowing(isPlaying: boolean) {
  // A new record for each use starts the time anew.
  const [showing, setShowing] = useState<{ms: number} | undefined>({ms: SHOWN_MS.start});
  useEffect(() => {
    const timer = isPlaying && showing ? setTimeout(() => setShowing(undefined), showing.ms) : undefined;
    return () => clearTimeout(timer);
  }, [isPlaying, showing]);
  const show = () => setShowing({ms: SHOWN_MS.use});
  useDidUpdate(() => {
    if (!isPlaying) {
      show();
    }
  }, [isPlaying]);
  return {isShown: Boolean(showing), show, toggle: showing ? () => setShowing(undefined) : show};
}

/** What the gallery's header and footer leave free. */
function useRoom(isFullscreen: boolean) {
  const {top, bottom, left, right} = useSafeAreaInsets();
  const headerHeight = useDefaultHeaderHeight();
  return {
    paddingTop: (isFullscreen ? top : headerHeight) + 8,
    paddingBottom: bottom + (isFullscreen ? 0 : GALLERY_FOOTER_HEIGHT) + 8,
    paddingLeft: left + 8,
    paddingRight: right + 8,
  };
}

const styles = StyleSheet.create({
  controls: {flex: 1, justifyContent: 'space-between'},
  shade: {position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.4)', pointerEvents: 'none'},
  top: {flexDirection: 'row', justifyContent: 'space-between', pointerEvents: 'box-none'},
  settings: {flexDirection: 'row', gap: 8},
});
