import {StyleSheet} from 'react-native';

import type {Theme} from '@/constants/themes';
import {oncePer} from '@/utils/functions';

import {readableWith} from './colors';

/**
 * Builds the styles once for each theme object, however many components draw with them. Colours in which some themes'
 * texts would be too pale come in a readable shade.
 */
export function makeStyleSheetFromTheme<Styles extends StyleSheet.NamedStyles<Styles>>(
  define: (theme: Theme) => Styles,
): (theme: Theme) => Styles {
  return oncePer((theme) => StyleSheet.create(define(withReadableTexts(theme))));
}

/**
 * Like `makeStyleSheetFromTheme`, for what depends on a size or a colour of which the app has a few. A style that is
 * made anew at each drawing costs a browser more than the rest of its view.
 */
export function makeStyleSheetFromValue<Value, Styles extends StyleSheet.NamedStyles<Styles>>(
  define: (value: Value) => Styles,
): (value: Value) => Styles {
  const made = new Map<Value, Styles>();
  return (value) => {
    const styles = made.get(value) ?? StyleSheet.create(define(value));
    made.set(value, styles);
    return styles;
  };
}

const withReadableTexts = oncePer((theme: Theme): Theme => {
  const onCenter = (color: string) => readableWith(theme.centerChannelBg, color);
  return {
    ...theme,
    dndIndicator: onCenter(theme.dndIndicator),
    errorTextColor: onCenter(theme.errorTextColor),
    linkColor: onCenter(theme.linkColor),
    newMessageSeparator: onCenter(theme.newMessageSeparator),
  };
});
