/*
 * Hands a theme down the component tree through a React context, and picks one by the device's
 * appearance where no other is given.
 */
import {createContext, type ReactNode, useContext, useState} from 'react';

import type {Theme} from '@/constants/themes';
import {device} from '@/platform/device';
import {useListener} from '@/utils/hooks/use_listener';

import {getDefaultThemeByAppearance} from './defaults';

/**
 * Computed once, when the module loads: a component outside `CustomThemeProvider` gets this theme
 * and does not follow later appearance changes.
 */
const ThemeContext = createContext(getDefaultThemeByAppearance());

export function useTheme(): Theme {
  return useContext(ThemeContext);
}

export function CustomThemeProvider({theme, children}: {theme: Theme; children: ReactNode}) {
  return <ThemeContext value={theme}>{children}</ThemeContext>;
}

/** For screens without a server. The initial theme holds until the device's appearance changes. */
export function useThemeByAppearanceWithDefault(initial?: Theme): Theme {
  // The function is passed uncalled, so React runs it for the first render only. A later change of
  // `initial` has no effect.
  const [theme, setTheme] = useState(initial ?? getDefaultThemeByAppearance);
  useListener(device.onColorSchemeChange, () => setTheme(getDefaultThemeByAppearance()));
  return theme;
}
