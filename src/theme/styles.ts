import {StyleSheet} from 'react-native';

import type {Theme} from '@/constants/themes';

import {readableWith} from './colors';

/**
 * Builds the styles once for each theme object, however many components draw with them. Colours in which some themes'
 * texts would be too pale come in a readable shade.
 */
export function makeStyleSheetFromTheme<Styles extends StyleSheet.NamedStyles<Styles>>(
  define: (theme: Theme) => Styles,
): (theme: Theme) => Styles {
  const built = new WeakMap<Theme, Styles>();
  return (theme) => {
    let styles = built.get(theme);
    if (!styles) {
      styles = StyleSheet.create(define(withReadableTexts(theme)));
      built.set(theme, styles);
    }
    return styles;
  };
}

const readableThemes = new WeakMap<Theme, Theme>();

function withReadableTexts(theme: Theme): Theme {
  let readable = readableThemes.get(theme);
  if (!readable) {
    const onCenter = (color: string) => readableWith(theme.centerChannelBg, color);
    readable = {
      ...theme,
      dndIndicator: onCenter(theme.dndIndicator),
      errorTextColor: onCenter(theme.errorTextColor),
      linkColor: onCenter(theme.linkColor),
      newMessageSeparator: onCenter(theme.newMessageSeparator),
    };
    readableThemes.set(theme, readable);
  }
  return readable;
}
