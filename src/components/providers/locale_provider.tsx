import type {ReactNode} from 'react';
import {IntlProvider} from 'react-intl';

import {DEFAULT_LOCALE, getIntlConfig} from '@/utils/locale';

type Props = {locale?: string; children: ReactNode};

/** Sets the language of all texts below it; the device's, unless another one is given. */
export function LocaleProvider({locale = DEFAULT_LOCALE, children}: Props) {
  return <IntlProvider {...getIntlConfig(locale)}>{children}</IntlProvider>;
}
