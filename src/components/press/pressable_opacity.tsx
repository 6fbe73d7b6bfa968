import {useCallback, type ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {PressArea, type PressAreaProps, type PressState} from './press_area';

type Props = Omit<PressAreaProps, 'children' | 'style' | 'onPressIn' | 'onPressOut'> & {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

const HOVERED = {opacity: 0.85};
const PRESSED = {opacity: 0.72};

/** Fades its content while it is pressed. */
export function PressableOpacity({style, children, ...props}: Props) {
  const opacity = useSharedValue(1);
  const fading = useAnimatedStyle(() => ({opacity: opacity.get()}));
  return (
    <PressArea
      {...props}
      style={({hovered}) => [style, hovered && HOVERED]}
      onPressIn={() => opacity.set(withTiming(0.5, {duration: 100}))}
      onPressOut={() => opacity.set(withTiming(1, {duration: 300}))}
    >
      <Animated.View style={fading}>{children}</Animated.View>
    </PressArea>
  );
}

/** The `style` of a `PressArea` that dims while it is pressed. */
export function usePressableOpacityStyle(style?: StyleProp<ViewStyle>): (state: PressState) => StyleProp<ViewStyle> {
  return useCallback(({pressed, hovered}) => [style, hovered && HOVERED, pressed && PRESSED], [style]);
}
