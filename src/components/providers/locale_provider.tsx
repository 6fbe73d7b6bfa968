import {type ReactNode, useEffect} from 'react';
import {RawIntlProvider} from 'react-intl';

import {useAppState} from '@/platform/app_state';
import {declareLanguage} from '@/platform/locale';
import {startDetached} from '@/utils/detached';
import {getIntlShape, spokenLocale} from '@/utils/intl';
import {DEFAULT_LOCALE, deviceLocale, getLocaleFromLanguage, loadTranslation} from '@/utils/locale';

type Props = {
  /** An account's. Whatever has none, like an alert or the share page, speaks that of the account on screen. */
  locale?: string;
  timeZone?: string;
  children: ReactNode;
};

/** Of the accounts whose pages are open, those opened last at the end. */
let accountLocales: {locale: string}[] = [];

/** Spoken before a sign-in. Its texts are loaded. */
let deviceLanguage = DEFAULT_LOCALE;

/** Sets the language of all texts below it. */
export function LocaleProvider({locale, timeZone, children}: Props) {
  const spoken = spokenLocale.useValue();
  useEffect(() => {
    const own = locale ? [{locale}] : [];
    speakWith([...accountLocales, ...own]);
    return () => speakWith(accountLocales.filter((other) => other !== own[0]));
  }, [locale]);
  const isInFront = useAppState() === 'active';
  useEffect(() => {
    if (isInFront && !locale) {
      startDetached(followDevice(), "Taking the device's language");
    }
  }, [isInFront, locale]);

  return <RawIntlProvider value={getIntlShape(locale ?? spoken, timeZone)}>{children}</RawIntlProvider>;
}

/** The user may have changed the device's language while the app was in the background. */
async function followDevice() {
  const language = deviceLocale();
  await loadTranslation(language);
  deviceLanguage = language;
  speakWith(accountLocales);
}

function speakWith(locales: {locale: string}[]) {
  accountLocales = locales;
  const {locale} = locales.at(-1) ?? {locale: deviceLanguage};
  spokenLocale.set(locale);
  declareLanguage(getLocaleFromLanguage(locale));
}
