import type {ReactNode} from 'react';
import {StyleSheet} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {TYPING_HEIGHT} from '@/constants/draft';
import {useTheme} from '@/theme/provider';

/** The list leaves this much room under its newest message. */
export const STATUS_INDICATOR_HEIGHT = TYPING_HEIGHT + 4;

type Props = {
  visible: boolean;
  /** Puts the line at the other side, where its content can be pressed. */
  isAtEnd?: boolean;
  children: ReactNode;
};

/** A line above the composer. It lies over the list: one that took room would move the messages under the finger. */
export function StatusIndicator({visible, isAtEnd, children}: Props) {
  const backgroundColor = useTheme().centerChannelBg;
  const fading = useAnimatedStyle(() => ({opacity: withTiming(visible ? 1 : 0)}));
  return (
    <Animated.View style={[styles.line, isAtEnd ? styles.end : styles.start, {backgroundColor}, fading]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  line: {
    position: 'absolute',
    top: -STATUS_INDICATOR_HEIGHT,
    height: STATUS_INDICATOR_HEIGHT,
    maxWidth: '100%',
    justifyContent: 'center',
  },
  start: {borderTopEndRadius: 8, pointerEvents: 'none'},
  end: {end: 0, borderTopStartRadius: 8, pointerEvents: 'box-none'},
});
