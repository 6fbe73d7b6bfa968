import type {ReactNode} from 'react';
import {
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import Animated, {type AnimatedStyle} from 'react-native-reanimated';

import {VimbraIcon, type IconName} from '@/components/vimbra_icon';
import {useAnnouncement} from '@/platform/announcer';
import {useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getContrastingSimpleColor} from '@/utils/contrast';

const WIDEST = {phone: 400, tablet: 484};
const MARGINS = 40;

type Props = {
  /** The toast is invisible until this gives it an opacity. */
  animatedStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  style?: StyleProp<ViewStyle>;
  iconName?: IconName;
  message?: string;
  /** The icon takes the colour of this style too. */
  textStyle?: StyleProp<TextStyle>;
  children?: ReactNode;
  testID?: string;
};

/** The box of a short notice. The component that uses it decides when it is shown, and moves it. */
export function Toast({animatedStyle, style, iconName, message, textStyle, children, testID}: Props) {
  useAnnouncement(message);
  const theme = useTheme();
  const styles = getStyles(theme);
  const {width, height} = useWindowDimensions();
  const boxWidth = Math.min(width, height, useIsTablet() ? WIDEST.tablet : WIDEST.phone) - MARGINS;
  const {backgroundColor} = StyleSheet.flatten([styles.box, style]);
  const ink = {color: getContrastingSimpleColor(String(backgroundColor)) || theme.buttonColor};
  return (
    <Animated.View style={[styles.place, animatedStyle]} testID={testID}>
      <View style={[styles.box, {width: boxWidth}, style]}>
        {iconName && <VimbraIcon name={iconName} size={18} style={[ink, textStyle]} />}
        {Boolean(message) && (
          <Text numberOfLines={4} style={[styles.message, ink, textStyle]} testID='toast.message'>
            {message}
          </Text>
        )}
        {children}
      </View>
    </Animated.View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  place: {width: '100%', alignItems: 'center', opacity: 0, pointerEvents: 'box-none'},
  box: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 8,
    backgroundColor: theme.onlineIndicator,
    boxShadow: '0 4px 6px rgba(0,0,0,0.12)',
  },
  message: {...typography('Body', 100, 'SemiBold'), flex: 1, marginLeft: 10},
}));
