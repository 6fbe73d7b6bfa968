import {type ReactNode, useEffect} from 'react';
import {RawIntlProvider} from 'react-intl';

import {useAppState} from '@/platform/app_state';
import {declareLanguage} from '@/platform/locale';
import {startDetached} from '@/utils/detached';
import {getIntlShape, spokenLocale} from '@/utils/intl';
import {DEFAULT_LOCALE, deviceLocale, getLocaleFromLanguage, loadTranslation} from '@/utils/locale';

type Props = {
  /** The language of an account. If not given, as in an alert, the texts are in that of the account on screen. */
  locale?: string;
  timeZone?: string;
  children: ReactNode;
};

/** The languages of the accounts whose pages are open. The page that was opened last comes last. */
let accountLocales: {locale: string}[] = [];

/** The language used before a sign-in. Its texts are loaded already. */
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
