import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {Gesture, GestureDetector} from 'react-native-gesture-handler';

import type {Playback} from '@/components/files/use_playback';
import {PressArea} from '@/components/press/press_area';
import {ProgressBar} from '@/components/states/progress_bar';
import {VimbraIcon} from '@/components/vimbra_icon';
import {typography} from '@/theme/typography';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import {formatTime} from '@/utils/time';

import {Action} from '../action';

const RATES = [0.5, 1, 1.5, 2];
const LONG_VIDEO_SECONDS = 15 * 60;

export function PlaybackControls({time, duration, seek, button}: Playback) {
  const step = duration < LONG_VIDEO_SECONDS ? 10 : 30;
  const skip = (seconds: number) => duration >= step && <Skip seconds={seconds} onPress={() => seek(time + seconds)} />;
  return (
    <View style={styles.centre}>
      {skip(-step)}
      <Action {...button} size={66} />
      {skip(step)}
    </View>
  );
}

function Skip({seconds, onPress}: {seconds: number; onPress: () => void}) {
  const {formatMessage} = useIntl();
  const label =
    seconds < 0
      ? formatMessage({id: 'video.rewind', defaultMessage: 'Rewind {seconds} seconds'}, {seconds: -seconds})
      : formatMessage({id: 'video.forward', defaultMessage: 'Forward {seconds} seconds'}, {seconds});
  return (
    <PressArea onPress={onPress} accessibilityLabel={label} style={styles.skip}>
      <VimbraIcon name='refresh' size={40} color='#FFF' style={seconds < 0 && styles.mirrored} />
      <Text style={[styles.text, styles.step]}>{Math.abs(seconds)}</Text>
    </PressArea>
  );
}

export function SeekBar({time, duration, progress, seek}: Playback) {
  const [width, measure] = useMeasuredSize('width');
  const seekTo = ({x}: {x: number}) => width && seek((x / width) * duration);
  // Starts after a shorter distance than the drag that turns the page. With 0, a browser would not know of that drag
  // yet.
  const drag = Gesture.Pan().minDistance(1).runOnJS(true).onBegin(seekTo).onUpdate(seekTo);
  return (
    <View style={styles.bottom}>
      <Text style={styles.text}>{formatTime(time)}</Text>
      <GestureDetector gesture={drag}>
        <View collapsable={false} onLayout={measure} style={styles.bar}>
          <ProgressBar progress={progress} color='#FFF' withCursor style={styles.track} />
        </View>
      </GestureDetector>
      <Text style={styles.text}>{formatTime(duration)}</Text>
    </View>
  );
}

/** A button with the speed, which unfolds to all speeds. */
export function SpeedMenu({rate, onChange}: {rate: number; onChange: (rate: number) => void}) {
  const label = useIntl().formatMessage({id: 'video.speed', defaultMessage: 'Playback speed'});
  const [isOpen, setIsOpen] = useState(false);
  function choose(chosen: number) {
    onChange(chosen);
    setIsOpen(!isOpen);
  }
  return (
    <View role='group' aria-label={label} style={[styles.menu, isOpen && styles.open]}>
      {(isOpen ? RATES : [rate]).map((each) => (
        <PressArea
          key={each}
          onPress={() => choose(each)}
          style={[styles.speed, isOpen && each === rate && styles.chosen]}
        >
          <Text style={styles.text}>{`${each}×`}</Text>
        </PressArea>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  text: {...typography('Body', 100, 'SemiBold'), color: '#FFF', fontVariant: ['tabular-nums']},
  centre: {flexDirection: 'row', alignItems: 'center', alignSelf: 'center', gap: 48},
  skip: {alignItems: 'center', justifyContent: 'center'},
  mirrored: {transform: [{scaleX: -1}]},
  step: {position: 'absolute', top: 36},
  bottom: {height: 40, flexDirection: 'row', alignItems: 'center', gap: 16, paddingHorizontal: 12},
  bar: {flex: 1},
  track: {backgroundColor: 'rgba(255, 255, 255, 0.3)'},
  menu: {flexDirection: 'row', borderRadius: 8, overflow: 'hidden'},
  open: {backgroundColor: 'rgba(0, 0, 0, 0.9)'},
  speed: {width: 48, height: 40, alignItems: 'center', justifyContent: 'center'},
  chosen: {backgroundColor: '#1976D2'},
});
