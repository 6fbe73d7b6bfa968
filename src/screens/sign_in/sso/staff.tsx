import {useEffect, useEffectEvent, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {links} from '@/platform/links';
import {startDetached} from '@/utils/detached';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {
  buildStaffAppUrl,
  createStaffLoginChallenge,
  isStaffLoginCallback,
  parseStaffLoginCallback,
  redeemStaffTicket,
  type StaffCallback,
} from '@/utils/staff_login';
import {tryOpenURL} from '@/utils/url/open';

import {AuthStatus, type FlowProps} from './status';

const OPEN_DELAY_MS = 500;

const messages = defineMessages({
  noApp: {
    id: 'mobile.vesk.staff_login.no_staff_app',
    defaultMessage: 'Could not open the VESK Staff app. Install VESK Staff and log in there first.',
  },
  failed: {id: 'mobile.vesk.staff_login.failed', defaultMessage: 'Could not log in with VESK Staff. Please try again.'},
});

/** Asks the staff app for a ticket, and trades it for a session. Each attempt has a challenge of its own. */
export function StaffAuthentication({serverUrl, status, setStatus, onLeave, doSSOLogin}: FlowProps) {
  const intl = useIntl();
  const [challenge, setChallenge] = useState(createStaffLoginChallenge);
  const redemptions = useNewestRun();
  const fail = (message?: string) => setStatus({error: message || intl.formatMessage(messages.failed)});

  const openStaffApp = useEffectEvent(() => {
    setStatus('redirecting');
    onLeave(challenge);
    tryOpenURL(buildStaffAppUrl(challenge), () => fail(intl.formatMessage(messages.noApp)));
  });

  const takeCallback = useEffectEvent(async (callback: StaffCallback) => {
    if (callback.kind === 'error') {
      fail(callback.message);
      return;
    }
    const isWanted = redemptions.begin();
    const session = await redeemStaffTicket(serverUrl, callback.ticket, challenge.codeVerifier);
    if (!session.ok) {
      fail(session.message);
    } else if (isWanted()) {
      doSSOLogin(session.token, session.csrf);
    }
  });

  useEffect(() => {
    const timer = setTimeout(() => openStaffApp(), OPEN_DELAY_MS);
    const subscription = links.onIncoming((url) => {
      const callback = parseStaffLoginCallback(url, challenge.state);
      const isForeign = callback.kind === 'error' && callback.reason === 'state';
      if (isStaffLoginCallback(url) && !isForeign) {
        subscription.remove();
        startDetached(takeCallback(callback), 'The staff login');
      }
    });
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, [challenge]);

  return <AuthStatus status={status} retry={() => setChallenge(createStaffLoginChallenge())} testID='sso.vesk_staff' />;
}
