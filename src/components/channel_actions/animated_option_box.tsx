import {useEffect, useState} from 'react';
import {Text, View} from 'react-native';
import Animated, {Easing, useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {OptionBox} from '@/components/menu/option_box';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

type Props = {
  iconName: IconName;
  text: string;
  animatedText: string;
  /** Resolves to true if the action has worked, which the tile then confirms. */
  onPress: () => Promise<boolean>;
  /** Not called if the tile is removed before the animation ends. */
  onAnimationEnd?: () => unknown;
  testID: string;
};

const FADE = {duration: 150, easing: Easing.linear};
const HOLD_MS = 1200;

/** A tile that turns green for a moment when its action has worked. */
export function AnimatedOptionBox({animatedText, onPress, onAnimationEnd, ...tile}: Props) {
  const styles = getStyles(useTheme());
  const [isConfirming, setIsConfirming] = useState(false);
  const shown = useSharedValue(0);
  const fading = useAnimatedStyle(() => ({opacity: shown.get()}));
  const growing = useAnimatedStyle(() => ({transform: [{scale: 0.25 + 0.75 * shown.get()}]}));
  const [press] = useOneAtATime(async () => isConfirming || setIsConfirming(await onPress()));
  const end = useLatestCallback(() => {
    setIsConfirming(false);
    onAnimationEnd?.();
  });

  useEffect(() => {
    if (!isConfirming) {
      return undefined;
    }
    shown.set(withTiming(1, FADE));
    const timers = [
      setTimeout(() => shown.set(withTiming(0, FADE)), HOLD_MS),
      setTimeout(end, HOLD_MS + FADE.duration),
    ];
    return () => timers.forEach(clearTimeout);
  }, [isConfirming, shown, end]);

  return (
    <View style={styles.tile}>
      <OptionBox {...tile} onPress={() => press()} />
      <Animated.View aria-live='polite' style={[styles.cover, fading]}>
        {isConfirming && (
          <Animated.View style={[styles.face, growing]}>
            <VimbraIcon name='check' size={24} style={styles.mark} />
            <Text numberOfLines={1} style={[styles.label, styles.mark]} testID={`${tile.testID}.animated`}>
              {animatedText}
            </Text>
          </Animated.View>
        )}
      </Animated.View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  tile: {flex: 1, minWidth: 60},
  cover: {
    position: 'absolute',
    inset: 0,
    borderRadius: 4,
    backgroundColor: readableWith(theme.buttonColor, theme.onlineIndicator),
    pointerEvents: 'none',
  },
  face: {flex: 1, alignItems: 'center', justifyContent: 'center'},
  mark: {color: theme.buttonColor},
  label: typography('Body', 50, 'SemiBold'),
}));
