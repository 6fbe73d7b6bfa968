import {type ReactNode, useEffect} from 'react';
import {StyleSheet, View} from 'react-native';
import Animated, {Easing, useAnimatedStyle, useSharedValue, withRepeat, withTiming} from 'react-native-reanimated';

import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

const PULSE = {duration: 800};
const TURN = {duration: 200};

/** Blinks behind what an agent is writing. */
export function StreamingIndicator() {
  const opacity = useSharedValue(0.3);
  const pulsing = useAnimatedStyle(() => ({opacity: opacity.get()}));
  useEffect(() => opacity.set(withRepeat(withTiming(1, PULSE), -1, true)), [opacity]);
  const backgroundColor = useTheme().centerChannelColor;
  return (
    <View style={styles.cursorLine} testID='agents.streaming_indicator'>
      <Animated.View style={[styles.cursor, {backgroundColor}, pulsing]} />
    </View>
  );
}

/** A ring of which a quarter is dark. */
export function Spinner({size, duration}: {size: number; duration: number}) {
  const theme = useTheme();
  const angle = useSharedValue(0);
  const turning = useAnimatedStyle(() => ({transform: [{rotate: `${angle.get()}deg`}]}));
  useEffect(() => {
    angle.set(withRepeat(withTiming(360, {duration, easing: Easing.linear}), -1));
  }, [angle, duration]);
  const ring = {
    width: size,
    height: size,
    borderRadius: size / 2,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    borderTopColor: changeOpacity(theme.centerChannelColor, 0.7),
  };
  return <Animated.View style={[styles.ring, ring, turning]} />;
}

/** Points to the right, and down while its part is open. */
export function TurningChevron({isOpen}: {isOpen: boolean}) {
  const theme = useTheme();
  const turning = useAnimatedStyle(() => ({transform: [{rotate: withTiming(isOpen ? '90deg' : '0deg', TURN)}]}));
  return (
    <Animated.View style={turning}>
      <VimbraIcon name='chevron-right' size={16} color={dimmedColor(theme)} />
    </Animated.View>
  );
}

/** Fades in when it appears, and disappears at once. */
export function FadingIn({duration, children}: {duration: number; children: ReactNode}) {
  const opacity = useSharedValue(0);
  const fading = useAnimatedStyle(() => ({opacity: opacity.get()}));
  useEffect(() => opacity.set(withTiming(1, {duration})), [opacity, duration]);
  return <Animated.View style={fading}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  cursorLine: {minHeight: 20, justifyContent: 'center'},
  cursor: {width: 2, height: 16, marginLeft: 2, borderRadius: 1},
  ring: {borderWidth: 2},
});
