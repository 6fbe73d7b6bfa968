import {type ReactNode, useEffect} from 'react';
import {RawIntlProvider} from 'react-intl';

import {declareLanguage} from '@/platform/locale';
import {getIntlShape} from '@/utils/intl';
import {DEFAULT_LOCALE, getLocaleFromLanguage} from '@/utils/locale';

type Props = {locale?: string; timeZone?: string; children: ReactNode};

/** Sets the language of all texts below it; the device's, unless another one is given. */
export function LocaleProvider({locale = DEFAULT_LOCALE, timeZone, children}: Props) {
  useEffect(() => {
    declareLanguage(getLocaleFromLanguage(locale));
    return () => declareLanguage(DEFAULT_LOCALE);
  }, [locale]);

  return <RawIntlProvider value={getIntlShape(locale, timeZone)}>{children}</RawIntlProvider>;
}
