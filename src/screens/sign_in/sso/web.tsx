import {useRef, useState} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';

import {links} from '@/platform/links';
import {getFullErrorMessage} from '@/utils/errors';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import type {SsoType} from '@/utils/login_options';
import {type Challenge, createSamlChallenge} from '@/utils/pkce';
import {tryOpenURL} from '@/utils/url/open';
import {buildLoginUrl, getRedirectUrl, readCallback} from '@/utils/web_login';

import {AuthStatus, type FlowProps} from './status';

type Props = FlowProps & {
  ssoType: SsoType;
  /** Whether the provider's page opens in the device's own browser instead of a session inside the app. */
  usesExternalBrowser: boolean;
  doSSOCodeExchange: (loginCode: string, challenge: Challenge) => void;
};

// Safari lets a press open a window for less than a second.
const START_DELAY_MS = process.env.EXPO_OS === 'web' ? 0 : 1000;

const messages = defineMessages({
  otherServer: {
    id: 'mobile.oauth.server_mismatch',
    defaultMessage: 'Login failed: Unable to complete authentication with this server. Please try again.',
  },
  failed: {id: 'mobile.oauth.failed_to_login', defaultMessage: 'Your login attempt failed. Please try again.'},
  noBrowser: {
    id: 'mobile.oauth.failed_to_open_link_no_browser',
    defaultMessage: 'The link failed to open. Please verify that a browser is installed on the device.',
  },
  notFinished: {
    id: 'mobile.oauth.not_finished',
    defaultMessage: 'The login page was closed before you were logged in.',
  },
  notOpened: {id: 'mobile.oauth.failed_to_open_link', defaultMessage: 'The link failed to open. Please try again.'},
});

/** Sends the user to the provider's page, and takes the answer that it redirects to. */
export function SSOAuthentication({serverUrl, ssoType, status, setStatus, ...props}: Props) {
  const intl = useIntl();
  const [challenge] = useState(createSamlChallenge);
  // A callback counts only while an attempt waits for one, and once.
  const isWaiting = useRef(false);
  const fail = (message: MessageDescriptor) => setStatus({error: intl.formatMessage(message)});

  const takeCallback = useLatestCallback((url?: string) => {
    if (!isWaiting.current || !url?.startsWith(getRedirectUrl())) {
      return;
    }
    const callback = readCallback(url, serverUrl, challenge.state);
    if (callback.kind === 'code') {
      isWaiting.current = false;
      props.doSSOCodeExchange(callback.loginCode, challenge);
    } else if (callback.kind === 'session') {
      isWaiting.current = false;
      props.doSSOLogin(callback.token, callback.csrf, {mustConfirm: !callback.isProven});
    } else {
      fail(messages[callback.kind]);
    }
  });

  /** The login page was closed. Its callback may have come by another way, or may still come. */
  function failUnfinished() {
    if (isWaiting.current) {
      fail(messages.notFinished);
    }
  }

  function failToOpen(error: unknown) {
    fail(
      /no activity found to handle intent/i.test(getFullErrorMessage(error)) ? messages.noBrowser : messages.notOpened,
    );
  }

  function start() {
    isWaiting.current = true;
    setStatus('redirecting');
    props.onLeave(challenge);
    const loginUrl = buildLoginUrl(serverUrl, ssoType, challenge);
    if (props.usesExternalBrowser) {
      tryOpenURL(loginUrl, failToOpen);
    } else {
      links
        .signIn(loginUrl, getRedirectUrl())
        .then(({url}) => (url ? takeCallback(url) : failUnfinished()), failToOpen);
    }
  }

  useDidMount(() => {
    const subscription = links.onIncoming(takeCallback);
    const timer = setTimeout(start, START_DELAY_MS);
    return () => {
      isWaiting.current = false;
      subscription.remove();
      clearTimeout(timer);
    };
  });

  return <AuthStatus status={status} retry={start} testID='sso.redirect_url' />;
}
