import type {ReactNode} from 'react';
import {createContext, use} from 'react';
import {distinctUntilChanged, map} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {DEFAULT_LOCALE} from '@/utils/locale';

import {LocaleProvider} from './locale_provider';

const UserLocaleContext = createContext(DEFAULT_LOCALE);

/** The screens of a server speak the language that its user has chosen there. */
export function UserLocaleProvider({database, children}: {database: Database; children: ReactNode}) {
  const locale = useObserved(() => observeUserLocale(database), [database]);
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
  return observeCurrentUser(database).pipe(
    map((user) => user?.locale || DEFAULT_LOCALE),
    distinctUntilChanged(),
  );
}
