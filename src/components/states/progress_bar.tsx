import {useState} from 'react';
import {StyleSheet, View, type GestureResponderEvent, type StyleProp, type ViewStyle} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

const CURSOR_SIZE = 15;
const TRACK_ON_DARK = 'rgba(255, 255, 255, 0.16)';

type Props = {
  /** From 0 to 1. */
  progress: number;
  color: string;
  withCursor?: boolean;
  /** Called with the touched position, from 0 to 1. The bar itself moves only when `progress` changes. */
  onSeek?: (position: number) => void;
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
};

export function ProgressBar({progress, color, withCursor, onSeek, style, containerStyle}: Props) {
  const theme = useTheme();
  const [width, setWidth] = useState(0);
  const [isTouched, setIsTouched] = useState(false);
  const fraction = asFraction(progress);
  const end = fraction * width;
  const fill = useAnimatedStyle(() => ({transform: [{translateX: withTiming(end, {duration: isTouched ? 0 : 200})}]}));
  const cursor = useAnimatedStyle(() => ({
    transform: [{translateX: withTiming(end, {duration: isTouched ? 0 : 100})}],
  }));

  const seek = ({nativeEvent}: GestureResponderEvent) => {
    setIsTouched(true);
    onSeek?.(asFraction(nativeEvent.locationX / width));
  };
  const trackColor = withCursor ? changeOpacity(theme.centerChannelColor, 0.2) : TRACK_ON_DARK;
  return (
    <View
      role='progressbar'
      aria-valuenow={Math.round(fraction * 100)}
      style={[styles.touchArea, containerStyle]}
      onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onResponderGrant={seek}
      onResponderMove={seek}
      onResponderRelease={() => setIsTouched(false)}
      onResponderTerminate={() => setIsTouched(false)}
    >
      <View style={[styles.track, {backgroundColor: trackColor}, style]}>
        <Animated.View style={[styles.fill, {backgroundColor: color}, fill]} />
      </View>
      {withCursor && <Animated.View style={[styles.cursor, {backgroundColor: color}, cursor]} />}
    </View>
  );
}

function asFraction(value: number) {
  return Math.min(Math.max(value || 0, 0), 1);
}

const styles = StyleSheet.create({
  touchArea: {justifyContent: 'center', paddingVertical: 10},
  track: {height: 4, borderRadius: 2, overflow: 'hidden', pointerEvents: 'none'},
  // The filled part is moved in from the left end of the track.
  fill: {width: '100%', height: '100%', left: '-100%'},
  cursor: {
    position: 'absolute',
    left: -CURSOR_SIZE / 2,
    width: CURSOR_SIZE,
    height: CURSOR_SIZE,
    borderRadius: CURSOR_SIZE / 2,
    pointerEvents: 'none',
  },
});
