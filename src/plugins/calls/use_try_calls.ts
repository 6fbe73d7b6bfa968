import {useState} from 'react';
import {useIntl} from 'react-intl';

import {useServerUrl} from '@/database/server_context';
import {showAlert} from '@/platform/alerts';

import {errorAlert} from './alerts';
import {checkAreCallsEnabled} from './load';

/**
 * Runs the action if the server has calls. Otherwise shows an alert, and `labelSuffix` says so at the control. Over a
 * slow line the server is asked for a while.
 */
export function useTryCallsFunction(
  action: () => unknown,
): [tryAction: () => Promise<void>, labelSuffix: string, isAsking: boolean] {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [isMissing, setIsMissing] = useState(false);
  const [isAsking, setIsAsking] = useState(false);

  async function tryAction() {
    setIsAsking(true);
    const result = await checkAreCallsEnabled(serverUrl);
    setIsAsking(false);
    if ('error' in result) {
      errorAlert(result.error, intl);
      return;
    }
    setIsMissing(!result.data);
    if (result.data) {
      await action();
    } else {
      showAlert(
        intl.formatMessage({id: 'mobile.calls_not_available_title', defaultMessage: 'Calls is not enabled'}),
        intl.formatMessage({
          id: 'mobile.calls_not_available_msg',
          defaultMessage: 'Please contact your System Admin to enable the feature.',
        }),
        [{text: intl.formatMessage({id: 'mobile.calls_ok', defaultMessage: 'Okay'}), style: 'cancel'}],
      );
    }
  }

  const suffix = intl.formatMessage({id: 'mobile.calls_not_available_option', defaultMessage: '(Not available)'});
  return [tryAction, isMissing ? ` ${suffix}` : '', isAsking];
}
