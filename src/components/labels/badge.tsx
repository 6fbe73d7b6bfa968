import {useEffect, useState} from 'react';
import {StyleSheet, type TextProps} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import type {Theme} from '@/constants/themes';
import {readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useHeldValue} from '@/utils/hooks/use_held_value';

type Props = Omit<TextProps, 'children'> & {
  /** A value below 0 shows a dot. */
  value: number;
  visible?: boolean;
  type?: keyof typeof SIZES;
  isOnCenterBg?: boolean;
  borderColor?: string;
};

const FADE_MS = 200;
const RING = 2;
const SIZES = {
  Normal: {height: 22, minWidth: 26, fontSize: 12},
  Small: {height: 20, minWidth: 24, fontSize: 11},
};

/** A count on the corner of an icon or a row. */
export function Badge({
  value,
  visible = true,
  type = 'Normal',
  isOnCenterBg = false,
  borderColor,
  style,
  ...props
}: Props) {
  const theme = useTheme();
  const {isDrawn, fading} = useFade(visible);
  // While the badge fades out, it keeps its last count instead of showing 0.
  const shownValue = useHeldValue(value, !visible);
  if (!isDrawn) {
    return null;
  }

  const {text, shape} = contentOf(shownValue);
  const {height} = SIZES[type];
  return (
    <Animated.Text
      numberOfLines={1}
      allowFontScaling={false}
      {...props}
      style={[
        styles.badge,
        SIZES[type],
        {
          lineHeight: height - 2 * RING,
          borderRadius: height / 2,
          borderColor: theme.centerChannelBg,
        },
        coloursIn(theme, isOnCenterBg),
        shape,
        style,
        borderColor ? {borderColor} : null,
        fading,
      ]}
    >
      {text}
    </Animated.Text>
  );
}

/** In some themes the badge is made for the sidebar, and would be invisible on the main background. */
function coloursIn(theme: Theme, isOnCenterBg: boolean) {
  return isOnCenterBg && theme.mentionBg === theme.centerChannelBg
    ? {color: theme.buttonColor, backgroundColor: theme.buttonBg}
    : {color: theme.mentionColor, backgroundColor: readableWith(theme.mentionColor, theme.mentionBg)};
}

function contentOf(value: number) {
  if (value < 0) {
    return {text: '', shape: styles.dot};
  }
  return value < 99 ? {text: String(value), shape: styles.count} : {text: '99+', shape: styles.many};
}

/** A hidden badge stays drawn until it has faded. */
function useFade(visible: boolean) {
  const [isDrawn, setIsDrawn] = useState(visible);
  const opacity = useSharedValue(visible ? 1 : 0);
  if (visible && !isDrawn) {
    setIsDrawn(true);
  }

  useEffect(() => {
    if (!isDrawn) {
      return undefined;
    }
    opacity.set(withTiming(visible ? 1 : 0, {duration: FADE_MS}));
    const removal = visible ? undefined : setTimeout(() => setIsDrawn(false), FADE_MS);
    return () => clearTimeout(removal);
  }, [visible, isDrawn, opacity]);

  const fading = useAnimatedStyle(() => ({opacity: opacity.get(), transform: [{scale: 0.5 + opacity.get() / 2}]}));
  return {isDrawn, fading};
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: -1,
    left: 15,
    alignSelf: 'flex-end',
    // A browser holds a text of one line to the width of its parent, which here is a small icon.
    maxWidth: 48,
    overflow: 'hidden',
    borderWidth: RING,
    fontFamily: 'OpenSans-Bold',
    textAlign: 'center',
  },
  dot: {height: 12, minWidth: 12, borderRadius: 6},
  count: {paddingHorizontal: 5},
  many: {paddingLeft: 4, paddingRight: 3},
});
