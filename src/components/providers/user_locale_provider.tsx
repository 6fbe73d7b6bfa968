import type {ReactNode} from 'react';
import {createContext, use, useLayoutEffect} from 'react';
import {from, map, of, switchMap} from 'rxjs';

import {NetworkManager} from '@/client/network_manager';
import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {DEFAULT_LOCALE, loadTranslation} from '@/utils/locale';
import {select} from '@/utils/select';

import {LocaleProvider} from './locale_provider';

const UserLocaleContext = createContext(DEFAULT_LOCALE);

type Props = {serverUrl: string; database: Database; children: ReactNode};

/** A server and its screens speak the language that the user has chosen there. */
export function UserLocaleProvider({serverUrl, database, children}: Props) {
  const locale = useObserved(() => observeUserLocale(database), [database]);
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
      <LocaleProvider locale={locale}>{children}</LocaleProvider>
    </UserLocaleContext>
  );
}

export function useUserLocale(): string {
  return use(UserLocaleContext);
}

function observeUserLocale(database: Database) {
  return select(observeCurrentUser(database), (user) => user?.locale || DEFAULT_LOCALE).pipe(switchMap(onceTranslated));
}

function onceTranslated(locale: string) {
  const loading = loadTranslation(locale);
  return loading ? from(loading).pipe(map(() => locale)) : of(locale);
}
