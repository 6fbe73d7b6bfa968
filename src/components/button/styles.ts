import {StyleSheet, type TextStyle, type ViewStyle} from 'react-native';

import type {Theme} from '@/constants/themes';
import {blendColors, changeOpacity, readableOnTint, readableWith} from '@/theme/colors';
import {typography} from '@/theme/typography';
import {oncePer} from '@/utils/functions';

export type ButtonSize = 'xs' | 's' | 'm' | 'lg';
export type ButtonEmphasis = 'primary' | 'secondary' | 'tertiary' | 'link';
export type ButtonType = 'default' | 'destructive' | 'inverted' | 'disabled';
type ButtonState = 'default' | 'hover' | 'active' | 'focus';

type States = Record<ButtonState, ViewStyle>;
type BackgroundStyles = Record<ButtonEmphasis, Record<ButtonType, States>>;

const DEFAULT_TINT = 0.08;

const buttonStyles = StyleSheet.create({
  main: {borderRadius: 4},
  fullWidth: {width: '100%'},
});

const buttonSizeStyles = StyleSheet.create({
  xs: {paddingVertical: 4, paddingHorizontal: 10},
  s: {paddingVertical: 8, paddingHorizontal: 16},
  m: {paddingVertical: 10, paddingHorizontal: 20},
  lg: {paddingVertical: 12, paddingHorizontal: 24},
});

const buttonTextSizeStyles = StyleSheet.create({
  xs: typography('Body', 50, 'SemiBold'),
  s: typography('Body', 75, 'SemiBold'),
  m: typography('Body', 100, 'SemiBold'),
  lg: typography('Body', 200, 'SemiBold'),
});

export function buttonBackgroundStyle(
  theme: Theme,
  size: ButtonSize = 'm',
  emphasis: ButtonEmphasis = 'primary',
  type: ButtonType = 'default',
  state: ButtonState = 'default',
): ViewStyle[] {
  return [buttonStyles.main, buttonSizeStyles[size], getBackgroundStyles(theme)[emphasis][type][state]];
}

export function buttonTextStyle(
  theme: Theme,
  size: ButtonSize = 'm',
  emphasis: ButtonEmphasis = 'primary',
  type: ButtonType = 'default',
): TextStyle[] {
  return [buttonTextSizeStyles[size], {color: getColorByType(theme, type, emphasis)}];
}

export function getColorByType(theme: Theme, type: ButtonType, emphasis: ButtonEmphasis): string {
  const isFilled = emphasis === 'primary';
  const onTint = (color: string) => readableOnTint(theme, color, DEFAULT_TINT);
  switch (type) {
    case 'default':
      return isFilled ? theme.buttonColor : onTint(theme.buttonBg);
    case 'destructive':
      return isFilled ? theme.buttonColor : onTint(theme.errorTextColor);
    case 'inverted':
      return isFilled ? theme.buttonBg : theme.buttonColor;
    case 'disabled':
      return changeOpacity(theme.centerChannelColor, 0.32);
  }
}

const getBackgroundStyles = oncePer((theme: Theme): BackgroundStyles => {
  const {buttonBg, buttonColor, errorTextColor, centerChannelColor, sidebarTextActiveBorder: ring} = theme;
  const errorRing = changeOpacity(errorTextColor, 0.68);
  const greyed = always(tint(centerChannelColor, 0.08));
  const clear = always({backgroundColor: 'transparent'});
  return {
    primary: {
      default: filled(readableWith(buttonColor, buttonBg)),
      destructive: filled(readableWith(buttonColor, errorTextColor)),
      inverted: filled(buttonColor),
      disabled: greyed,
    },
    secondary: {
      default: outlined(buttonBg, ring),
      destructive: outlined(errorTextColor, errorRing),
      inverted: outlined(buttonColor, ring),
      disabled: always({...tint(centerChannelColor, 0), ...border(1, changeOpacity(centerChannelColor, 0.32))}),
    },
    tertiary: {
      default: tinted(buttonBg, ring),
      destructive: tinted(errorTextColor, errorRing),
      inverted: {
        default: tint(buttonColor, 0.12),
        hover: tint(theme.sidebarText, 0.16),
        active: tint(theme.sidebarText, 0.24),
        focus: {...tint(theme.sidebarText, 0.08), ...border(2, ring)},
      },
      disabled: greyed,
    },
    link: {default: clear, destructive: clear, inverted: clear, disabled: clear},
  };
});

function filled(color: string): States {
  return {
    default: {backgroundColor: color},
    hover: {backgroundColor: blendColors(color, '#000000', 0.08)},
    active: {backgroundColor: blendColors(color, '#000000', 0.16)},
    focus: {backgroundColor: color, ...border(2, changeOpacity('#FFFFFF', 0.32))},
  };
}

function outlined(color: string, focusColor: string): States {
  return {
    default: {...tint(color, 0), ...border(1, color)},
    hover: {...tint(color, 0.08), ...border(1, color)},
    active: {...tint(color, 0.16), ...border(1, color)},
    focus: {...tint(color, 0), ...border(2, focusColor)},
  };
}

function tinted(color: string, focusColor: string): States {
  return {
    default: tint(color, DEFAULT_TINT),
    hover: tint(color, 0.12),
    active: tint(color, 0.16),
    focus: {...tint(color, 0.08), ...border(2, focusColor)},
  };
}

function always(style: ViewStyle): States {
  return {default: style, hover: style, active: style, focus: style};
}

function tint(color: string, opacity: number): ViewStyle {
  return {backgroundColor: changeOpacity(color, opacity)};
}

function border(borderWidth: number, borderColor: string): ViewStyle {
  return {borderWidth, borderColor};
}
