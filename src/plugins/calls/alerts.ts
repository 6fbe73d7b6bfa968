import type {IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';

export function errorAlert(error: string, intl: IntlShape): void {
  showAlert(
    intl.formatMessage({id: 'mobile.calls_error_title', defaultMessage: 'Error'}),
    intl.formatMessage({id: 'mobile.calls_error_message', defaultMessage: 'Error: {error}'}, {error}),
  );
}
