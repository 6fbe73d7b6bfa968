import {useIntl} from 'react-intl';

import {useServerUrl} from '@/database/server_context';
import {offeringRetry, UNSAVED} from '@/managers/alerts';
import {startDetached} from '@/utils/detached';

import {catchingUp} from './telling_refusal';

/**
 * Saves a text whose screen has closed already. When that fails, an alert offers another try, so that the text is not
 * lost.
 */
export function useSavingText(runId: string) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return (save: () => Promise<object>): void => {
    startDetached(
      offeringRetry(intl, UNSAVED, () => catchingUp(serverUrl, runId, save())),
      'Saving a change of a run',
    );
  };
}
