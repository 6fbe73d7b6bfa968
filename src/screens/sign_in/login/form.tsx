import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {Button} from '@/components/button';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {SignInProps} from '@/managers/navigation/screen_props';
import {useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {tryOpenURL} from '@/utils/url/open';

import {Field, useFieldRef} from '../field';
import {COLUMN_GAP} from '../sign_in_screen';
import {getLoginIdLabel, offersPasswordReset} from './rules';
import {useLogin} from './use_login';

const messages = defineMessages({
  password: {id: 'login.password', defaultMessage: 'Password'},
  forgot: {id: 'login.forgot', defaultMessage: 'Forgot your password?'},
  logIn: {id: 'login.signIn', defaultMessage: 'Log In'},
  loggingIn: {id: 'login.signingIn', defaultMessage: 'Logging In'},
});

/** An error without text, which only gives the field a red frame. The text is under the password. */
const MARK_ONLY = ' ';

export function LoginForm({signIn, onLinkSent}: {signIn: SignInProps; onLinkSent: () => void}) {
  const {config} = signIn;
  const intl = useIntl();
  const passwordField = useFieldRef();
  const isWide = useIsTablet();
  const {needsPassword, showsPassword, error, buttonDisabled, isLoggingIn, ...form} = useLogin(signIn, onLinkSent);

  function submit() {
    form.submit();
    if (!form.password) {
      passwordField.current?.focus();
    }
  }

  return (
    <>
      <Field
        label={getLoginIdLabel(config, intl)}
        value={form.loginId}
        error={error && showsPassword ? MARK_ONLY : error}
        hideErrorIcon
        onChangeText={form.changeLoginId}
        onSubmitEditing={() => (needsPassword ? passwordField.current?.focus() : submit())}
        autoFocus={isWide}
        autoComplete='email'
        keyboardType='email-address'
        returnKeyType='next'
        testID='login_form.username.input'
      />
      <View
        collapsable={false}
        aria-hidden={!showsPassword}
        onFocus={form.reachPassword}
        style={showsPassword ? styles.password : styles.hidden}
      >
        <Field
          ref={passwordField}
          hasEye
          label={intl.formatMessage(messages.password)}
          value={form.password}
          error={showsPassword ? error : undefined}
          onChangeText={form.changePassword}
          onSubmitEditing={submit}
          autoComplete='current-password'
          returnKeyType='go'
          testID='login_form.password.input'
        />
        {showsPassword && offersPasswordReset(config) && <ForgotPasswordLink {...signIn} />}
      </View>
      <Button
        size='lg'
        text={intl.formatMessage(isLoggingIn ? messages.loggingIn : messages.logIn)}
        onPress={submit}
        disabled={buttonDisabled}
        showLoader={isLoggingIn}
        testID={buttonDisabled ? 'login_form.signin.button.disabled' : 'login_form.signin.button'}
      />
    </>
  );
}

function ForgotPasswordLink({config, serverUrl, isModal, theme}: SignInProps) {
  const intl = useIntl();
  const color = useTheme().buttonBg;
  const open = usePreventDoubleTap(() =>
    config.ForgotPasswordLink
      ? tryOpenURL(config.ForgotPasswordLink)
      : navigateToScreen(Screens.FORGOT_PASSWORD, {serverUrl, isModal, theme}),
  );
  return (
    <TouchFeedback onPress={open} hitSlop={8} style={styles.link} testID='login_form.forgot_password.button'>
      <Text style={[typography('Body', 100, 'SemiBold'), {color}]}>{intl.formatMessage(messages.forgot)}</Text>
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  password: {gap: 12},
  // Tab and password managers can still reach the hidden field, which then shows. It waits in its final place, so that
  // the page scrolls there above a keyboard.
  hidden: {height: 0, marginBottom: -COLUMN_GAP, opacity: 0, pointerEvents: 'none'},
  link: {alignSelf: 'flex-start', outlineOffset: 2},
});
