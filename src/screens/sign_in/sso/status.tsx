import type {ReactNode} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {Loading} from '@/components/states/loading';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {Challenge} from '@/utils/pkce';

export type SignOnStatus = 'redirecting' | 'signingIn' | {error: string};

/** The props of each way to sign on, which gets a proof from outside the app. With that, the screen signs in. */
export type FlowProps = {
  serverUrl: string;
  status: SignOnStatus;
  setStatus: (status: SignOnStatus) => void;
  /** Called before another app opens, because Android may then end this one. */
  onLeave: (challenge: Challenge) => void;
  doSSOLogin: (token: string, csrf: string, options?: {mustConfirm?: boolean}) => void;
};

const messages = defineMessages({
  redirecting: {id: 'mobile.oauth.switch_to_browser.title', defaultMessage: 'Redirecting...'},
  toProvider: {id: 'mobile.oauth.switch_to_browser', defaultMessage: 'You are being redirected to your login provider'},
  success: {id: 'mobile.oauth.success.title', defaultMessage: 'Authentication successful'},
  signingIn: {id: 'mobile.oauth.success.description', defaultMessage: 'Signing in now, just a moment...'},
  error: {id: 'mobile.oauth.switch_to_browser.error_title', defaultMessage: 'Sign in error'},
  retry: {id: 'mobile.oauth.try_again', defaultMessage: 'Try again'},
});

export function AuthStatus({status, retry, testID}: {status: SignOnStatus; retry: () => void; testID: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.status} aria-live='polite' testID={testID}>
      {status === 'redirecting' && <AuthRedirect />}
      {status === 'signingIn' && <AuthSuccess />}
      {typeof status === 'object' && <AuthError error={status.error} retry={retry} />}
    </View>
  );
}

function AuthRedirect() {
  return <Notice title={messages.redirecting}>{useIntl().formatMessage(messages.toProvider)}</Notice>;
}

function AuthSuccess() {
  return (
    <>
      <Loading size='large' />
      <Notice title={messages.success}>{useIntl().formatMessage(messages.signingIn)}</Notice>
    </>
  );
}

function AuthError({error, retry}: {error: string; retry: () => void}) {
  const text = useIntl().formatMessage(messages.retry);
  return (
    <>
      <Notice title={messages.error}>{error.endsWith('.') ? error : `${error}.`}</Notice>
      <Button size='lg' text={text} onPress={retry} testID={messages.retry.id} />
    </>
  );
}

function Notice({title, children}: {title: MessageDescriptor; children: ReactNode}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.notice}>
      <Text role='heading' style={styles.title} testID={title.id}>
        {useIntl().formatMessage(title)}
      </Text>
      <Text style={styles.text}>{children}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  status: {alignItems: 'center', gap: 24},
  notice: {alignSelf: 'stretch', gap: 4},
  title: {...typography('Heading', 700), textAlign: 'center', color: theme.centerChannelColor},
  text: {...typography('Body', 200), textAlign: 'center', color: dimmedColor(theme)},
}));
