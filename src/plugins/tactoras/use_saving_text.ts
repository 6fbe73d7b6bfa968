import {useIntl} from 'react-intl';

import {useServerUrl} from '@/database/server_context';
import {offeringRetry, UNSAVED} from '@/managers/alerts';
import {startDetached} from '@/utils/detached';

import {catchingUp} from './telling_refusal';

/** For what was typed on a screen that has gone by the time that the server refuses it: it lives on in the offer. */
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
