import {createContext, type ReactNode, useContext, useEffect, useState} from 'react';

import type {Theme} from '@/constants/themes';
import {device} from '@/platform/device';

import {getDefaultThemeByAppearance} from './defaults';

const ThemeContext = createContext(getDefaultThemeByAppearance());

export function useTheme(): Theme {
  return useContext(ThemeContext);
}

export function CustomThemeProvider({theme, children}: {theme: Theme; children: ReactNode}) {
  return <ThemeContext value={theme}>{children}</ThemeContext>;
}

/** For screens without a server. The initial theme holds until the device's appearance changes. */
export function useThemeByAppearanceWithDefault(initial?: Theme): Theme {
  const [theme, setTheme] = useState(initial ?? getDefaultThemeByAppearance);
  useEffect(() => {
    const subscription = device.onColorSchemeChange(() => setTheme(getDefaultThemeByAppearance()));
    return () => subscription.remove();
  }, []);
  return theme;
}
