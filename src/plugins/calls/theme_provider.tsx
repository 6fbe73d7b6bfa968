import type {ReactNode} from 'react';

import {CustomThemeProvider, useTheme} from '@/theme/provider';

import {makeCallsTheme} from './theme';

/** Draws its children in the colours for the dark ground of a call. */
export function CallsThemeProvider({children}: {children: ReactNode}) {
  return <CustomThemeProvider theme={makeCallsTheme(useTheme())}>{children}</CustomThemeProvider>;
}
