import {type ReactNode, useEffect} from 'react';
import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {ownTheme} from '@/actions/remote/preference';
import type {Theme} from '@/constants/themes';
import {useObserved} from '@/database/hooks';
import {getServerUrlForDatabase} from '@/database/manager/open_databases';
import {queryThemePreferences} from '@/database/queries/preference';
import {observeCurrentTeamId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {setThemeDefaults} from '@/theme/defaults';
import {CustomThemeProvider, useThemeByAppearanceWithDefault} from '@/theme/provider';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {safeParseJSON} from '@/utils/json';
import {isRecord} from '@/utils/type_tests';

/** Provides the user's theme for the current team, or else a light or dark one, as the device is set. */
export function ThemeProvider({database, children}: {database: Database; children: ReactNode}) {
  const stored = useObserved(() => observeThemePreference(database), [database]);
  const preference = ownTheme.useLatest(getServerUrlForDatabase(database) ?? '', '', stored);
  const appearanceDefault = useThemeByAppearanceWithDefault();
  // Until the database answers, a sheet that opens uses the theme of the screen beneath it.
  const theme = preference === undefined ? EphemeralStore.getTheme() : (parseTheme(preference) ?? appearanceDefault);
  useEffect(() => updateThemeIfNeeded(theme), [theme]);
  return <CustomThemeProvider theme={theme}>{children}</CustomThemeProvider>;
}

/** Sets the theme for everything that is drawn outside the providers. */
export function updateThemeIfNeeded(theme: Theme): void {
  if (contentOf(theme) !== contentOf(EphemeralStore.getTheme())) {
    EphemeralStore.setTheme(theme);
  }
}

/** The stored text of the current team's theme, else that of any team; empty when there is none. */
function observeThemePreference(database: Database): Observable<string> {
  return combineLatest([observeCurrentTeamId(database), queryThemePreferences(database).observe(['value'])]).pipe(
    map(([teamId, preferences]) => {
      const preference = preferences.find(({name}) => name === teamId) ?? preferences.at(0);
      return teamId && preference ? preference.value : '';
    }),
    distinctUntilChanged(),
  );
}

/** Themes are kept by their text, so that all providers share one object. Styles are cached by that object. */
const parsedThemes = new Map<string, Theme | undefined>();

function parseTheme(text: string): Theme | undefined {
  if (!parsedThemes.has(text)) {
    const stored = safeParseJSON(text);
    parsedThemes.set(text, isRecord(stored) ? setThemeDefaults(stored) : undefined);
  }
  return parsedThemes.get(text);
}

function contentOf(theme: Theme): string {
  return JSON.stringify(theme, Object.keys(theme).sort());
}
