import {type StyleProp, StyleSheet, Text, type ViewStyle} from 'react-native';
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {type IconName, VimbraIcon} from '../vimbra_icon';

export const OPTION_SIZE = 72;

export type SwipeAction = {icon: IconName; text: string; color: string; onPress: () => void};

type Props = SwipeAction & {
  isReachable: boolean;
  /** How far to the right of its final place the action stands while the row is closed. */
  positionX: number;
  progress: SharedValue<number>;
  style?: StyleProp<ViewStyle>;
};

export function SwipeOption({icon, text, color, onPress, isReachable, positionX, progress, style}: Props) {
  const {buttonColor} = useTheme();
  const sliding = useAnimatedStyle(() => ({transform: [{translateX: positionX * (1 - progress.get())}]}));
  return (
    <Animated.View style={sliding}>
      <TouchFeedback
        onPress={onPress}
        tabIndex={isReachable ? 0 : -1}
        style={[styles.option, {backgroundColor: color}, style]}
      >
        <VimbraIcon name={icon} size={24} color={buttonColor} />
        <Text numberOfLines={1} style={[styles.text, {color: buttonColor}]}>
          {text}
        </Text>
      </TouchFeedback>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  option: {flex: 1, width: OPTION_SIZE, alignItems: 'center', justifyContent: 'center', gap: 4},
  text: typography('Body', 75, 'SemiBold'),
});
