import {useState} from 'react';
import {useIntl} from 'react-intl';

import {getUserLoginType, login} from '@/actions/remote/sign_in';
import {Screens} from '@/constants/screens';
import {LOGIN_TYPE} from '@/constants/sso';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {SignInProps} from '@/managers/navigation/screen_props';
import {useManagedConfig} from '@/platform/device_gates';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {goHomeAfterSignIn} from '../launch';
import {type Account, asksForPassword, getButtonDisabled, getLoginErrorMessage, isMFAError} from './rules';

/** What is typed into the login form, and what comes of submitting it. */
export function useLogin(signIn: SignInProps, onLinkSent: () => void) {
  const {serverUrl, serverDisplayName, config} = signIn;
  const intl = useIntl();
  const {username = ''} = useManagedConfig();
  const [loginId, setLoginId] = useState(username);
  const [password, setPassword] = useState('');
  const [account, setAccount] = useState<Account>();
  const [hasReachedPassword, setHasReachedPassword] = useState(false);
  const [error, setError] = useState('');
  const checks = useNewestRun();
  const needsPassword = asksForPassword(config, account);
  // Somebody who types on while the server is asked about the account loses nothing of the password.
  const showsPassword = needsPassword || (!account && (hasReachedPassword || password !== ''));
  const buttonDisabled = getButtonDisabled(loginId, password, config, account);

  function changeLoginId(text: string) {
    setLoginId(text);
    setError('');
    checks.cancel();
    if (account) {
      setAccount(undefined);
      setPassword('');
      setHasReachedPassword(false);
    }
  }

  function changePassword(text: string) {
    setPassword(text);
    setError('');
  }

  useDidUpdate(() => changeLoginId(username || loginId), [username]);

  async function checkUserLoginType() {
    const isStillTyped = checks.begin();
    const answer = await getUserLoginType(serverUrl, loginId);
    if (!isStillTyped()) {
      return;
    }
    if ('error' in answer) {
      setError(
        intl.formatMessage({id: 'login.magic_link.request.error', defaultMessage: 'Failed to check user login type'}),
      );
      return;
    }
    setAccount({loginType: answer.auth_service, isDeactivated: Boolean(answer.is_deactivated)});
    if (answer.is_deactivated) {
      setError(intl.formatMessage({id: 'login.deactivated', defaultMessage: 'This account is deactivated'}));
    } else if (answer.auth_service === LOGIN_TYPE.MAGIC_LINK) {
      onLinkSent();
    }
  }

  const [logIn, isLoggingIn] = useOneAtATime(async () => {
    checks.cancel();
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    const result = await login(serverUrl, {serverDisplayName, loginId: loginId.toLowerCase(), password, config});
    if (!result.failed) {
      await goHomeAfterSignIn(result, signIn);
    } else if (isMFAError(result.error)) {
      navigateToScreen(Screens.MFA, {...signIn, loginId, password});
    } else {
      setError(getLoginErrorMessage(result.error, intl));
    }
  });
  const [check] = useOneAtATime(checkUserLoginType);

  function submit() {
    if (!buttonDisabled) {
      setError('');
      (password ? logIn : check)();
    }
  }

  return {
    loginId,
    changeLoginId,
    password,
    changePassword,
    reachPassword: () => setHasReachedPassword(true),
    needsPassword,
    showsPassword,
    error,
    buttonDisabled,
    isLoggingIn,
    submit,
  };
}
