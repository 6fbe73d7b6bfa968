import type {ReactNode} from 'react';
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {TYPING_HEIGHT} from '@/constants/post_draft';

export const STATUS_INDICATOR_HEIGHT = TYPING_HEIGHT;

type Props = {visible: boolean; style?: StyleProp<ViewStyle>; children: ReactNode};

/** A line above the composer that slides open and shut. */
export function StatusIndicator({visible, style, children}: Props) {
  const height = useAnimatedStyle(() => ({height: withTiming(visible ? STATUS_INDICATOR_HEIGHT : 0)}));
  return <Animated.View style={[styles.line, height, style]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({line: {marginBottom: 4, overflow: 'hidden'}});
