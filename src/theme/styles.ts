import {StyleSheet} from 'react-native';

import type {Theme} from '@/constants/themes';

/** Builds the styles once for each theme object, however many components draw with them. */
export function makeStyleSheetFromTheme<Styles extends StyleSheet.NamedStyles<Styles>>(
  define: (theme: Theme) => Styles,
): (theme: Theme) => Styles {
  const built = new WeakMap<Theme, Styles>();
  return (theme) => {
    let styles = built.get(theme);
    if (!styles) {
      styles = StyleSheet.create(define(theme));
      built.set(theme, styles);
    }
    return styles;
  };
}
