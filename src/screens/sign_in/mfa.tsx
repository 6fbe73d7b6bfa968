import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {login} from '@/actions/remote/sign_in';
import {Button} from '@/components/button';
import {Shield} from '@/components/illustrations/sign_in';
import {Screens} from '@/constants/screens';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {getErrorMessage} from '@/utils/errors';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {Field} from './field';
import {Intro} from './intro';
import {goHomeAfterSignIn} from './launch';
import {SignInScreen} from './sign_in_screen';

const messages = defineMessages({
  token: {id: 'login_mfa.token', defaultMessage: 'Enter MFA Token'},
  description: {
    id: 'login_mfa.enterToken',
    defaultMessage:
      "To complete the sign in process, please enter the code from your mobile device's authenticator app.",
  },
  missing: {id: 'login_mfa.tokenReq', defaultMessage: 'Please enter an MFA token'},
  proceed: {id: 'mobile.components.select_server_view.proceed', defaultMessage: 'Proceed'},
});

/** The second step of a login: it is repeated with the code of the user's authenticator. */
export function MFA(props: PropsOf<typeof Screens.MFA>) {
  const {serverUrl, serverDisplayName, config, loginId, password} = props;
  const intl = useIntl();
  const [mfaToken, setMfaToken] = useState('');
  const [error, setError] = useState('');

  const [submit, isLoggingIn] = useOneAtATime(async () => {
    if (!mfaToken) {
      setError(intl.formatMessage(messages.missing));
      return;
    }
    setError('');
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    // Authenticators show and copy a code in two halves.
    const code = mfaToken.replace(/\s/g, '');
    const result = await login(serverUrl, {loginId, password, mfaToken: code, config, serverDisplayName});
    if (result.failed) {
      setError(getErrorMessage(result.error, intl));
    } else {
      await goHomeAfterSignIn(result, props);
    }
  });

  return (
    <SignInScreen maxWidth={480} testID='mfa.screen'>
      <Intro
        above={<Shield />}
        title={messages.token}
        description={messages.description}
        titleTestID='login_mfa.token'
        isCentred
      />
      <Field
        label={intl.formatMessage(messages.token)}
        value={mfaToken}
        error={error}
        onChangeText={(text) => {
          setMfaToken(text);
          setError('');
        }}
        onSubmitEditing={submit}
        autoFocus
        autoComplete='one-time-code'
        keyboardType='numeric'
        returnKeyType='go'
        testID='login_mfa.input'
      />
      <Button
        size='lg'
        text={intl.formatMessage(messages.proceed)}
        onPress={submit}
        disabled={!mfaToken}
        showLoader={isLoggingIn}
        isDestructive={Boolean(error)}
        testID='login_mfa.submit'
      />
    </SignInScreen>
  );
}
