import type {Ref} from 'react';
import {StyleSheet, Text, type ColorValue, type TextProps} from 'react-native';

import {ICON_FONT} from '@/theme/fonts';
import {makeStyleSheetFromValue} from '@/theme/styles';

import {GLYPHS} from './glyphs';

export type IconName = keyof typeof GLYPHS;

type Props = Omit<TextProps, 'children'> & {name: IconName; size?: number; color?: ColorValue; ref?: Ref<Text>};

/**
 * A colour or font size in `style` takes precedence over `color` and `size`. Screen readers skip the icon unless it has
 * an `accessibilityLabel`, which every icon with `onPress` needs.
 */
export function VimbraIcon({name, size = 24, color, style, ...props}: Props) {
  const isNamed = Boolean(props.accessibilityLabel ?? props['aria-label']);
  const role = props.onPress ? 'button' : isNamed ? 'img' : undefined;
  const fontSize = StyleSheet.flatten(style)?.fontSize ?? size;
  const glyph = String.fromCodePoint(GLYPHS[name]);
  return (
    <Text
      role={role}
      aria-hidden={!role}
      allowFontScaling={false}
      {...ICON}
      {...props}
      style={[ofSize(fontSize).icon, ofColor(color).icon, style, styles.glyph]}
    >
      {role ? <Text aria-hidden>{glyph}</Text> : glyph}
    </Text>
  );
}

/** For names that come from outside, like the icon of an app's button. */
export function isIconName(name: unknown): name is IconName {
  return typeof name === 'string' && Object.hasOwn(GLYPHS, name);
}

/** With this attribute, `public/index.html` keeps the icon's font where users have set their own for all pages. */
const ICON = {dataSet: {icon: ''}};

const ofSize = makeStyleSheetFromValue((fontSize: number) => ({icon: {fontSize, lineHeight: fontSize}}));
const ofColor = makeStyleSheetFromValue((color: ColorValue | undefined) => ({icon: {color}}));

const styles = StyleSheet.create({
  glyph: {
    fontFamily: ICON_FONT,
    fontStyle: 'normal',
    fontWeight: 'normal',
    includeFontPadding: false,
    userSelect: 'none',
  },
});
