import {useState} from 'react';
import {useIntl} from 'react-intl';

import {releaseProbed} from '@/actions/remote/ping';
import {type SignInResult, ssoLogin, ssoLoginWithCodeExchange} from '@/actions/remote/sign_in';
import {Screens} from '@/constants/screens';
import {VESK_STAFF_SSO} from '@/constants/staff_login';
import {getPreauthSecret, storeUnfinishedSignOn, takeUnfinishedSignOn} from '@/database/credentials';
import {useBackNavigation} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {confirmAccount} from '@/managers/session/server_alerts';
import {startDetached} from '@/utils/detached';
import {getErrorMessage} from '@/utils/errors';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import type {Challenge} from '@/utils/pkce';

import {goHomeAfterSignIn} from '../launch';
import {SignInScreen} from '../sign_in_screen';
import {StaffAuthentication} from './staff';
import type {SignOnStatus} from './status';
import {SSOAuthentication} from './web';

/** Signs in without a password typed into the app: through the staff app, or a provider's web page. */
export function SSO({ssoType, ...signIn}: PropsOf<typeof Screens.SSO>) {
  const {serverUrl, serverDisplayName, config, isModal, isStackRoot} = signIn;
  const intl = useIntl();
  const identifier = config.DiagnosticId ?? '';
  const [status, setStatus] = useState<SignOnStatus>('redirecting');

  // A screen beneath this one still needs the client, and releases it itself.
  useBackNavigation(() => isStackRoot && releaseProbed(serverUrl));

  const [complete] = useOneAtATime(async (logIn: (preauthSecret?: string) => Promise<SignInResult>) => {
    setStatus('signingIn');
    // Signing in without a secret would delete the one that a known server has stored.
    const result = await logIn(signIn.serverPreauthSecret ?? (await getPreauthSecret(serverUrl)));
    if (result.failed) {
      setStatus({error: getErrorMessage(result.error, intl)});
    } else {
      await goHomeAfterSignIn(result, signIn);
    }
  });

  const doSSOLogin = (token: string, csrf: string, {mustConfirm = false} = {}) =>
    complete((secret) =>
      ssoLogin(serverUrl, serverDisplayName, identifier, token, csrf, secret, {
        isWanted: async ({username}) => !mustConfirm || confirmAccount(username, intl),
      }),
    );
  const doSSOCodeExchange = (loginCode: string, {codeVerifier, state}: Challenge) =>
    complete((secret) =>
      ssoLoginWithCodeExchange(serverUrl, serverDisplayName, identifier, loginCode, {codeVerifier, state}, secret),
    );

  async function keepForNextRun(challenge: Challenge) {
    const preauthSecret = signIn.serverPreauthSecret ?? (await getPreauthSecret(serverUrl));
    await storeUnfinishedSignOn({serverUrl, displayName: serverDisplayName, identifier, preauthSecret, challenge});
  }
  const onLeave = (challenge: Challenge) => startDetached(keepForNextRun(challenge), 'Keeping a sign-on');
  useDidMount(() => () => startDetached(takeUnfinishedSignOn(), 'Dropping a sign-on'));

  const flow = {serverUrl, status, setStatus, onLeave, doSSOLogin};
  return (
    <SignInScreen animated={!isModal}>
      {ssoType === VESK_STAFF_SSO ? (
        <StaffAuthentication {...flow} />
      ) : (
        <SSOAuthentication
          {...flow}
          ssoType={ssoType}
          usesExternalBrowser={config.MobileExternalBrowser === 'true'}
          doSSOCodeExchange={doSSOCodeExchange}
        />
      )}
    </SignInScreen>
  );
}
