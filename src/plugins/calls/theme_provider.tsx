import type {ReactNode} from 'react';

import {CustomThemeProvider, useTheme} from '@/theme/provider';

import {makeCallsTheme} from './theme';

/** Whatever stands on the dark ground of a call is drawn in its colours. */
export function CallsThemeProvider({children}: {children: ReactNode}) {
  return <CustomThemeProvider theme={makeCallsTheme(useTheme())}>{children}</CustomThemeProvider>;
}
