import {type ReactNode, useEffect} from 'react';
import {RawIntlProvider} from 'react-intl';

import {declareLanguage} from '@/platform/locale';
import {getIntlShape, spokenLocale} from '@/utils/intl';
import {DEFAULT_LOCALE, getLocaleFromLanguage} from '@/utils/locale';

type Props = {
  /** An account's. Whatever has none, like an alert or the share page, speaks that of the account on screen. */
  locale?: string;
  timeZone?: string;
  children: ReactNode;
};

/** Of the accounts whose pages are open, those opened last at the end. */
let accountLocales: {locale: string}[] = [];

/** Sets the language of all texts below it. */
export function LocaleProvider({locale, timeZone, children}: Props) {
  const spoken = spokenLocale.useValue();
  useEffect(() => {
    const own = locale ? [{locale}] : [];
    speakWith([...accountLocales, ...own]);
    return () => speakWith(accountLocales.filter((other) => other !== own[0]));
  }, [locale]);

  return <RawIntlProvider value={getIntlShape(locale ?? spoken, timeZone)}>{children}</RawIntlProvider>;
}

function speakWith(locales: {locale: string}[]) {
  accountLocales = locales;
  const {locale} = locales.at(-1) ?? {locale: DEFAULT_LOCALE};
  spokenLocale.set(locale);
  declareLanguage(getLocaleFromLanguage(locale));
}
