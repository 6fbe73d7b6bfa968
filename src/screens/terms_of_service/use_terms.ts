import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {logout} from '@/actions/remote/session';
import {fetchTermsOfService, type Terms, updateTermsOfServiceStatus} from '@/actions/remote/terms_of_service';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {askUser, askYesOrNo} from '@/managers/alerts';
import {goBackFrom} from '@/managers/navigation/navigate';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  failed: {
    id: 'terms_of_service.api_error',
    defaultMessage: 'Unable to complete the request. If this issue persists, contact your System Administrator.',
  },
  cancel: {id: 'terms_of_service.alert_cancel', defaultMessage: 'Cancel'},
  retry: {id: 'terms_of_service.alert_retry', defaultMessage: 'Try Again'},
  declinedTitle: {id: 'terms_of_service.terms_declined.title', defaultMessage: 'You must accept the terms of service'},
  declined: {
    id: 'terms_of_service.terms_declined.text',
    defaultMessage:
      'You must accept the terms of service to access this server. Please contact your system administrator for more details. You will now be logged out. Log in again to accept the terms of service.',
  },
  ok: {id: 'terms_of_service.terms_declined.ok', defaultMessage: 'OK'},
});

/** Loads the server's terms and sends the user's answer. Whoever does not accept them is logged out. */
export function useTerms(siteName: string) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [terms, setTerms] = useState<Terms | 'loading' | 'failed'>('loading');
  const [run] = useOneAtATime((step: () => Promise<void>) => step());

  async function load() {
    setTerms('loading');
    const result = await fetchTermsOfService(serverUrl);
    setTerms('error' in result || !result.terms?.id ? 'failed' : result.terms);
  }

  async function answer(id: string, accepted: boolean): Promise<void> {
    setTerms('loading');
    if ('error' in (await updateTermsOfServiceStatus(serverUrl, id, accepted))) {
      return (await wantsToTryAgain()) ? answer(id, accepted) : logOutAndClose();
    }
    if (!accepted) {
      await askUser(intl.formatMessage(messages.declinedTitle), intl.formatMessage(messages.declined), [
        {text: intl.formatMessage(messages.ok)},
      ]);
      await logOutAndClose();
    }
  }

  function wantsToTryAgain() {
    return askYesOrNo(intl, {title: siteName, question: messages.failed, no: messages.cancel, yes: messages.retry});
  }

  async function logOutAndClose() {
    // Closed first, the terms would be opened again by the home beneath them.
    await logout(serverUrl, intl, {logoutOnAlert: true});
    await goBackFrom(Screens.TERMS_OF_SERVICE);
  }

  const respond = (accepted: boolean) => typeof terms === 'object' && run(() => answer(terms.id, accepted));
  useDidMount(() => run(load));

  return {
    terms,
    retry: () => run(load),
    accept: () => respond(true),
    close: () => (terms === 'failed' ? run(logOutAndClose) : respond(false)),
  };
}
