import {createIntl, type IntlShape} from 'react-intl';

import {DEFAULT_LOCALE, getIntlConfig} from './locale';

/** A message formatter for code that runs outside any screen. */
export function getIntlShape(locale: string = DEFAULT_LOCALE): IntlShape {
  return createIntl(getIntlConfig(locale));
}
