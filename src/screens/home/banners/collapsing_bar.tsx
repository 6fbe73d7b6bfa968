import type {ReactNode} from 'react';
import {StyleSheet, Text, View, type ViewProps} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {ANNOUNCEMENT_BAR_HEIGHT} from '@/constants/view';
import {typography} from '@/theme/typography';

type Props = Omit<ViewProps, 'style'> & {visible: boolean; color?: string};

const MARGIN = 4;

/** A rounded bar that makes room for itself. It holds its content only while it is visible. */
export function CollapsingBar({visible, color, children, ...props}: Props) {
  const opening = useAnimatedStyle(() => ({
    height: withTiming(visible ? ANNOUNCEMENT_BAR_HEIGHT : 0, {duration: 200}),
  }));
  return (
    <Animated.View style={[styles.room, opening]}>
      <View {...props} style={[styles.bar, {backgroundColor: color}]}>
        {visible && children}
      </View>
    </Animated.View>
  );
}

export function BarLine({icon, color, children}: {icon: IconName; color: string; children: ReactNode}) {
  return (
    <View style={styles.line}>
      <VimbraIcon name={icon} size={18} color={color} />
      <Text numberOfLines={1} style={[styles.text, {color}]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  room: {height: 0, overflow: 'hidden'},
  bar: {
    height: ANNOUNCEMENT_BAR_HEIGHT - MARGIN,
    flexDirection: 'row',
    marginTop: MARGIN,
    marginHorizontal: 2 * MARGIN,
    borderRadius: 7,
  },
  line: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 10},
  text: {...typography('Body', 100, 'SemiBold'), flexShrink: 1},
});
