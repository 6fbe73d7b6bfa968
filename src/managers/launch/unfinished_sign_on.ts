import {defineMessage} from 'react-intl';

import {probeServer, releaseProbed} from '@/actions/remote/ping';
import {type SignInResult, ssoLogin, ssoLoginWithCodeExchange} from '@/actions/remote/sign_in';
import {type UnfinishedSignOn, takeUnfinishedSignOn} from '@/database/credentials';
import {alertErrorWithFallback} from '@/managers/alerts';
import {canReceiveNotifications} from '@/managers/notifications/push_proxy';
import {confirmAccount} from '@/managers/session/server_alerts';
import {hideSplash} from '@/platform/runtime';
import {getIntlShape} from '@/utils/intl';
import {isStaffLoginCallback, parseStaffLoginCallback, redeemStaffTicket} from '@/utils/staff_login';
import {readCallback} from '@/utils/web_login';

const FAILED = defineMessage({
  id: 'mobile.oauth.failed_to_login',
  defaultMessage: 'Your login attempt failed. Please try again.',
});

/**
 * Finishes a sign-on during which Android ended the app, with the answer of the provider or the staff app. After a
 * failure, which the user is told of, it gives the server's address.
 */
export async function finishSignOn(callbackUrl: string): Promise<string | undefined> {
  const signOn = await takeUnfinishedSignOn();
  // Android repeats an old link when the app is opened from the list of recent apps.
  if (!signOn) {
    return undefined;
  }
  const {serverUrl} = signOn;
  const {failed, error} = await signIn(signOn, callbackUrl);
  if (!failed) {
    return undefined;
  }
  releaseProbed(serverUrl);
  alertErrorWithFallback(getIntlShape(), error, FAILED);
  return serverUrl;
}

async function signIn(signOn: UnfinishedSignOn, callbackUrl: string): Promise<SignInResult> {
  const {serverUrl, displayName, identifier, preauthSecret, challenge} = signOn;
  const ping = await probeServer(serverUrl, {verifyPushProxy: true, preauthSecret});
  if ('error' in ping) {
    return {failed: true, error: ping.error};
  }
  await canReceiveNotifications(serverUrl, ping.canReceiveNotifications, getIntlShape());

  const callback = await readAnswer(signOn, callbackUrl);
  if (callback.kind === 'code') {
    return ssoLoginWithCodeExchange(serverUrl, displayName, identifier, callback.loginCode, challenge, preauthSecret);
  }
  if (callback.kind !== 'session') {
    return {failed: true};
  }
  const {token, csrf, isProven} = callback;
  return ssoLogin(serverUrl, displayName, identifier, token, csrf, preauthSecret, {
    async isWanted({username}) {
      if (isProven) {
        return true;
      }
      hideSplash();
      return confirmAccount(username, getIntlShape());
    },
  });
}

async function readAnswer(
  {serverUrl, challenge}: UnfinishedSignOn,
  url: string,
): Promise<ReturnType<typeof readCallback>> {
  if (!isStaffLoginCallback(url)) {
    return readCallback(url, serverUrl, challenge.state);
  }
  const callback = parseStaffLoginCallback(url, challenge.state);
  if (callback.kind === 'error') {
    return {kind: 'failed'};
  }
  const session = await redeemStaffTicket(serverUrl, callback.ticket, challenge.codeVerifier);
  return session.ok ? {kind: 'session', ...session, isProven: true} : {kind: 'failed'};
}
