import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {useWindowDimensions, View} from 'react-native';

import {releaseProbed} from '@/actions/remote/ping';
import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {Inbox} from '@/components/illustrations/sign_in';
import {VeskMark} from '@/components/vesk_mark';
import {Screens} from '@/constants/screens';
import {VESK_STAFF_SSO} from '@/constants/staff_login';
import {useBackNavigation} from '@/managers/navigation/back';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {SignInProps} from '@/managers/navigation/screen_props';
import {useIsTablet} from '@/platform/device';
import {links} from '@/platform/links';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {loginOptions, type SignOnType} from '@/utils/login_options';
import {hasStaffLogin} from '@/utils/staff_login';
import {shownAddress} from '@/utils/url/parse';

import {Intro} from '../intro';
import {SignInScreen} from '../sign_in_screen';
import {LoginForm} from './form';
import {SsoOptions} from './sso_options';

const messages = defineMessages({
  heading: {id: 'mobile.login_options.heading', defaultMessage: 'Log In to Your Account'},
  enterCredentials: {id: 'mobile.login_options.enter_credentials', defaultMessage: 'Enter your login details below.'},
  selectOption: {id: 'mobile.login_options.select_option', defaultMessage: 'Select a login option below.'},
  staff: {id: 'mobile.vesk.staff_login.button', defaultMessage: 'Log in with VESK Staff'},
  linkSent: {id: 'login.magic_link.link.sent.title', defaultMessage: 'We sent you a link to login'},
  checkEmail: {
    id: 'login.magic_link.link.sent.description',
    defaultMessage: 'Please check your email for the link to login. Your link will expire in 5 minutes.',
  },
});

/** All ways into one server: the staff app, a password, and each single sign-on that it has turned on. */
export function LoginOptions(props: SignInProps) {
  // Whatever opens from here lies above this screen.
  const signIn = {...props, isStackRoot: false};
  const {hasLoginForm, ssoOptions, enabledSSOs, numberSSOs} = loginOptions(signIn.config);
  const [isLinkSent, setIsLinkSent] = useState(false);
  const {width, height} = useWindowDimensions();
  const offersStaffLogin = links.reachesStaffApp && hasStaffLogin(signIn.serverUrl);
  const isTall = useIsTablet() && height > width;
  const goToSso = (ssoType: SignOnType) => navigateToScreen(Screens.SSO, {...signIn, ssoType});

  useBackNavigation(() => releaseProbed(signIn.serverUrl));

  if (isLinkSent) {
    return (
      <SignInScreen key='link sent'>
        <Intro above={<Inbox />} title={messages.linkSent} description={messages.checkEmail} isCentred />
      </SignInScreen>
    );
  }
  return (
    <SignInScreen
      animated={!signIn.isModal}
      startsAtTop={hasLoginForm && numberSSOs >= 3 && !isTall}
      testID='login.screen'
    >
      <Intro
        above={<VeskMark size={64} shape='app' testID='login.vesk_mark' />}
        title={messages.heading}
        description={hasLoginForm ? messages.enterCredentials : messages.selectOption}
        // A link can have led here, to a server of its author's choice.
        detail={shownAddress(signIn.serverUrl)}
        titleTestID='login_options.title.login_to_account'
        descriptionTestID={`login_options.description.${hasLoginForm ? 'enter_credentials' : 'select_option'}`}
      />
      {offersStaffLogin && <StaffLoginButton onPress={() => goToSso(VESK_STAFF_SSO)} />}
      {hasLoginForm && (
        <>
          {offersStaffLogin && <LoginOptionsSeparator />}
          <LoginForm signIn={signIn} onLinkSent={() => setIsLinkSent(true)} />
          {numberSSOs > 0 && <LoginOptionsSeparator />}
        </>
      )}
      {numberSSOs > 0 && (
        <SsoOptions
          enabled={enabledSSOs.map((type) => ({type, text: ssoOptions[type].text}))}
          ssoOnly={!hasLoginForm}
          goToSso={goToSso}
        />
      )}
    </SignInScreen>
  );
}

function StaffLoginButton({onPress}: {onPress: () => void}) {
  const text = useIntl().formatMessage(messages.staff);
  return <Button size='lg' iconName='account-outline' text={text} onPress={onPress} testID='login.vesk_staff' />;
}

function LoginOptionsSeparator() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.separator}>
      <View style={styles.line} />
      <FormattedText
        id='mobile.login_options.separator_text'
        defaultMessage='or log in with'
        style={styles.or}
        testID='mobile.login_options.separator_text'
      />
      <View style={styles.line} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  separator: {flexDirection: 'row', alignItems: 'center', gap: 8, marginVertical: -4},
  line: {flex: 1, height: 1, backgroundColor: changeOpacity(theme.centerChannelColor, 0.16)},
  or: {...typography('Body', 75), color: dimmedColor(theme)},
}));
