import {type ReactNode, useEffect} from 'react';
import {StyleSheet, View} from 'react-native';
import Animated, {
  type CSSAnimationProperties,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

const TURN = {duration: 200};

/** An agent that has died leaves these on the page for good. So no script moves them, which would cost every frame. */
const PULSING: CSSAnimationProperties = {
  animationName: {from: {opacity: 0.3}, to: {opacity: 1}},
  animationDuration: 800,
  animationDirection: 'alternate',
  animationIterationCount: 'infinite',
};
const TURNING: CSSAnimationProperties = {
  animationName: {from: {transform: [{rotate: '0deg'}]}, to: {transform: [{rotate: '360deg'}]}},
  animationTimingFunction: 'linear',
  animationIterationCount: 'infinite',
};

/** Blinks behind what an agent is writing. */
export function StreamingIndicator() {
  const backgroundColor = useTheme().centerChannelColor;
  return (
    <View style={styles.cursorLine} testID='agents.streaming_indicator'>
      <Animated.View style={[styles.cursor, {backgroundColor}, !useReducedMotion() && PULSING]} />
    </View>
  );
}

/** A ring of which a quarter is dark. */
export function Spinner({size, duration}: {size: number; duration: number}) {
  const theme = useTheme();
  const ring = {
    width: size,
    height: size,
    borderRadius: size / 2,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    borderTopColor: changeOpacity(theme.centerChannelColor, 0.7),
    animationDuration: duration,
  };
  return <Animated.View style={[styles.ring, ring, !useReducedMotion() && TURNING]} />;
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
