import {useIntl} from 'react-intl';

import {useServerUrl} from '@/database/server_context';
import {offeringRetry, UNSAVED} from '@/managers/alerts';
import {startDetached} from '@/utils/detached';

import {catchingUp} from './telling_refusal';

/** Saves a text whose screen has closed. After a failure, an alert offers another try, so that no text is lost. */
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
