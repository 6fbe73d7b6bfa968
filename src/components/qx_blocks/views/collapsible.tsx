import {type ReactNode, useEffect, useState} from 'react';
import {View} from 'react-native';
import Animated, {Easing, useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {PressArea} from '@/components/press/press_area';
import {VimbraIcon} from '@/components/vimbra_icon';
import {CLIPPED} from '@/platform/clipping';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

const COLLAPSIBLE_ANIMATION_MS = 250;

/** An animated style cannot remove a value again, so an open section gets a limit that it never reaches. */
const UNLIMITED = 1_000_000;

type Props = {header: ReactNode; startsOpen: boolean; children: ReactNode};

export function Collapsible({header, startsOpen, children}: Props) {
  const styles = getStyles(useTheme());
  const [isOpen, setIsOpen] = useState(startsOpen);
  const [height = 0, measure] = useMeasuredSize('height');
  const openness = useSharedValue(Number(startsOpen));

  useEffect(() => {
    openness.set(withTiming(Number(isOpen), {duration: COLLAPSIBLE_ANIMATION_MS, easing: Easing.out(Easing.cubic)}));
  }, [isOpen, openness]);

  const turning = useAnimatedStyle(() => ({transform: [{rotate: `${openness.get() * 90}deg`}]}));
  const unfolding = useAnimatedStyle(
    () => ({
      // Without `display`, the keyboard could still reach the closed content.
      display: openness.get() > 0 ? 'flex' : 'none',
      maxHeight: openness.get() < 1 ? openness.get() * height : UNLIMITED,
      opacity: openness.get(),
    }),
    [height, openness],
  );

  return (
    <View style={styles.box}>
      <PressArea
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={({pressed, hovered}) => [styles.header, (pressed || hovered) && styles.touched]}
      >
        <Animated.View style={[styles.chevron, turning]}>
          <VimbraIcon name='chevron-right' style={styles.icon} />
        </Animated.View>
        <View style={styles.title}>{header}</View>
      </PressArea>
      <Animated.View style={[CLIPPED, unfolding]} aria-hidden={!isOpen}>
        <View style={styles.content} onLayout={measure}>
          {children}
        </View>
      </Animated.View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  box: {flexShrink: 1, borderWidth: 1, borderRadius: 4, borderColor: changeOpacity(theme.centerChannelColor, 0.12)},
  header: {flexDirection: 'row', alignItems: 'flex-start', gap: 8, paddingVertical: 8, paddingHorizontal: 10},
  touched: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.04)},
  chevron: {marginTop: 2},
  icon: {fontSize: 18, color: dimmedColor(theme)},
  title: {flexGrow: 1, flexShrink: 1},
  content: {paddingHorizontal: 10, paddingBottom: 10},
}));
