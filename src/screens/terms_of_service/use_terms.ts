import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {firstValueFrom} from 'rxjs';

import {logout} from '@/actions/remote/session';
import {fetchTermsOfService, type Terms, updateTermsOfServiceStatus} from '@/actions/remote/terms_of_service';
import {Screens} from '@/constants/screens';
import {observeShowToS} from '@/database/queries/terms_of_service';
import {useServer} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {navigateBack} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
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
    id: 'terms_of_service.terms_declined.question',
    defaultMessage:
      'Without accepting them you cannot use this server. Logging out deletes drafts and unsent messages from this device.',
  },
  back: {id: 'terms_of_service.terms_declined.back', defaultMessage: 'Back to the terms'},
  logout: {id: 'terms_of_service.error.logout', defaultMessage: 'Logout'},
});

/** Loads the server's terms and sends the user's answer. Whoever does not accept them can only log out. */
export function useTerms(siteName: string) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const [terms, setTerms] = useState<Terms | 'loading' | 'failed'>('loading');
  const [run] = useOneAtATime((step: () => Promise<void>) => step());

  async function load() {
    setTerms('loading');
    const result = await fetchTermsOfService(serverUrl);
    setTerms('error' in result || !result.terms?.id ? 'failed' : result.terms);
  }

  async function accept(shown: Terms): Promise<void> {
    setTerms('loading');
    if ('error' in (await updateTermsOfServiceStatus(serverUrl, shown.id, true))) {
      const question = {title: siteName, question: messages.failed, no: messages.cancel, yes: messages.retry};
      await ((await askYesOrNo(intl, question)) ? accept(shown) : setTerms(shown));
    } else if (await firstValueFrom(observeShowToS(database))) {
      // The server has newer terms by now.
      await load();
    }
  }

  async function decline(shown?: Terms) {
    const question = {
      title: messages.declinedTitle,
      question: messages.declined,
      no: messages.back,
      yes: messages.logout,
    };
    if (!(await askYesOrNo(intl, {...question, isDestructive: true}))) {
      return;
    }
    if (shown) {
      // If this request fails, logging out is answer enough.
      await updateTermsOfServiceStatus(serverUrl, shown.id, false);
    }
    // The terms close after the logout. Before it, the home beneath them would open them again.
    await logout(serverUrl, intl, {logoutOnAlert: true});
    if (NavigationStore.getFocusedScreen() === Screens.TERMS_OF_SERVICE) {
      await navigateBack();
    }
  }

  const shown = typeof terms === 'object' ? terms : undefined;
  useDidMount(() => run(load));

  return {
    terms,
    retry: () => run(load),
    accept: () => shown && run(() => accept(shown)),
    close: () => run(() => decline(shown)),
  };
}
