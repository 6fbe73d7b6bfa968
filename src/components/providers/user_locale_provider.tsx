import type {ReactNode} from 'react';
import {createContext, use, useLayoutEffect} from 'react';
import {from, map, of, switchMap} from 'rxjs';

import {NetworkManager} from '@/client/network_manager';
import {useObservedAll} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {minutesEastOfUtc} from '@/platform/time';
import {DEFAULT_LOCALE, loadTranslation} from '@/utils/locale';
import {select} from '@/utils/select';
import {getUserTimezone} from '@/utils/timezone';

import {LocaleProvider} from './locale_provider';

const UserLocaleContext = createContext(DEFAULT_LOCALE);

type Props = {serverUrl: string; database: Database; children: ReactNode};

/** Uses the language and time zone that the user has chosen on this server, for its screens and for requests to it. */
export function UserLocaleProvider({serverUrl, database, children}: Props) {
  const {locale, zone} =
    useObservedAll(() => ({locale: observeUserLocale(database), zone: observeZone(database)}), [database]) ?? {};
  useLayoutEffect(() => {
    if (locale) {
      NetworkManager.setLanguage(serverUrl, locale);
    }
  }, [serverUrl, locale]);
  if (!locale) {
    return null;
  }
  return (
    <UserLocaleContext value={locale}>
      <LocaleProvider locale={locale} timeZone={zone}>
        {children}
      </LocaleProvider>
    </UserLocaleContext>
  );
}

export function useUserLocale(): string {
  return use(UserLocaleContext);
}

function observeUserLocale(database: Database) {
  return select(observeCurrentUser(database), (user) => user?.locale || DEFAULT_LOCALE).pipe(switchMap(onceTranslated));
}

/** `undefined` means the device's zone. It stands in for a zone that is unknown here, where formatters would fail. */
function observeZone(database: Database) {
  return select(observeCurrentUser(database), (user) => {
    const zone = getUserTimezone(user);
    return minutesEastOfUtc(zone, Date.now()) === undefined ? undefined : zone;
  });
}

function onceTranslated(locale: string) {
  const loading = loadTranslation(locale);
  return loading ? from(loading).pipe(map(() => locale)) : of(locale);
}
