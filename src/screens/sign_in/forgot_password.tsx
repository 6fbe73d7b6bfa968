import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {sendPasswordResetEmail} from '@/actions/remote/sign_in';
import {Button} from '@/components/button';
import {Inbox} from '@/components/illustrations/sign_in';
import {navigateBack} from '@/managers/navigation/navigate';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {isEmail} from '@/utils/text';

import {Field} from './field';
import {Intro} from './intro';
import {SignInScreen} from './sign_in_screen';

const messages = defineMessages({
  reset: {id: 'password_send.reset', defaultMessage: 'Reset Your Password'},
  description: {
    id: 'password_send.description',
    defaultMessage: 'To reset your password, enter the email address you used to sign up',
  },
  email: {id: 'login.email', defaultMessage: 'Email'},
  invalid: {id: 'password_send.error', defaultMessage: 'Please enter a valid email address.'},
  failed: {
    id: 'password_send.generic_error',
    defaultMessage:
      'We were unable to send you a reset password link. Please contact your System Admin for assistance.',
  },
  sent: {id: 'password_send.link.title', defaultMessage: 'Reset Link Sent'},
  sentTo: {id: 'password_send.link', defaultMessage: 'If the account exists, a password reset email will be sent to:'},
  back: {id: 'password_send.return', defaultMessage: 'Return to Log In'},
});

export function ForgotPassword({serverUrl}: {serverUrl: string}) {
  const [sentTo, setSentTo] = useState<string>();
  return (
    <SignInScreen testID='forgot.password.screen'>
      {sentTo ? <ResetLinkSent email={sentTo} /> : <ResetRequest serverUrl={serverUrl} onSent={setSentTo} />}
    </SignInScreen>
  );
}

function ResetRequest({serverUrl, onSent}: {serverUrl: string; onSent: (email: string) => void}) {
  const intl = useIntl();
  const [email, setEmail] = useState('');
  const [error, setError] = useState('');

  const [submit] = useOneAtATime(async () => {
    if (!isEmail(email)) {
      setError(intl.formatMessage(messages.invalid));
      return;
    }
    setError('');
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    const result = await sendPasswordResetEmail(serverUrl, email);
    if ('error' in result || result.status !== 'OK') {
      setError(intl.formatMessage(messages.failed));
    } else {
      onSent(email);
    }
  });

  return (
    <>
      <Intro title={messages.reset} description={messages.description} titleTestID='password_send.reset' />
      <Field
        label={intl.formatMessage(messages.email)}
        value={email}
        error={error}
        onChangeText={(text) => {
          setEmail(text);
          setError('');
        }}
        onSubmitEditing={submit}
        autoFocus
        autoComplete='email'
        keyboardType='email-address'
        returnKeyType='next'
        testID='forgot.password.email'
      />
      <Button
        size='lg'
        text={intl.formatMessage(messages.reset)}
        onPress={submit}
        disabled={!email}
        testID='forgot.password.button'
      />
    </>
  );
}

function ResetLinkSent({email}: {email: string}) {
  const intl = useIntl();
  return (
    <>
      <Intro above={<Inbox />} title={messages.sent} description={messages.sentTo} detail={email} isCentred />
      <Button size='lg' text={intl.formatMessage(messages.back)} onPress={navigateBack} testID='password_send.return' />
    </>
  );
}
