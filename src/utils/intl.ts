import {createIntl, type IntlShape} from 'react-intl';

import {DEFAULT_LOCALE, formattingLocale, getTranslations} from './locale';

/** A message formatter for code that runs outside any screen. */
export function getIntlShape(locale: string = DEFAULT_LOCALE): IntlShape {
  return createIntl({locale: formattingLocale(locale), messages: getTranslations(locale)});
}
