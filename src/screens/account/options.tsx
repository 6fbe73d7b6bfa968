import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {ACCOUNT_OUTLINE_IMAGE} from '@/constants/profile';
import {Screens} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {useServerDisplayName, useServerUrl} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {logOutAfterAsking} from '@/managers/session/server_alerts';
import {appInfo} from '@/platform/runtime';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {CustomStatusRow} from './custom_status_row';
import {openEditor} from './editor';
import {PresenceRow} from './presence_row';

export function AccountOptions({user, enableCustomUserStatuses}: {user: UserModel; enableCustomUserStatuses: boolean}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const openProfile = () => openEditor(Screens.EDIT_PROFILE);
  return (
    <View style={styles.card}>
      <PresenceRow user={user} />
      {enableCustomUserStatuses && <CustomStatusRow user={user} />}
      <MenuDivider />
      <OptionItem
        type='default'
        icon={ACCOUNT_OUTLINE_IMAGE}
        label={intl.formatMessage({id: 'account.your_profile', defaultMessage: 'Your Profile'})}
        action={openProfile}
        testID='account.your_profile.option'
      />
      <OptionItem
        type='default'
        icon='settings-outline'
        label={intl.formatMessage({id: 'account.settings', defaultMessage: 'Settings'})}
        action={() => navigateToScreen(Screens.SETTINGS)}
        testID='account.settings.option'
      />
      <MenuDivider />
      <LogOut />
      <VeskAppVersion />
    </View>
  );
}

function LogOut() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const serverName = useServerDisplayName();
  const [logOut] = useOneAtATime(() => logOutAfterAsking(serverUrl, intl));
  return (
    <OptionItem
      type='default'
      icon='exit-to-app'
      label={intl.formatMessage({id: 'account.logout', defaultMessage: 'Log out'})}
      description={intl.formatMessage(
        {id: 'account.logout_from', defaultMessage: 'Log out of {serverName}'},
        {serverName},
      )}
      destructive
      nonDestructiveDescription
      action={logOut}
      testID='account.logout.option'
    />
  );
}

function VeskAppVersion() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.footer} testID='account.vesk_app_version'>
      <Text style={styles.appName}>{'VESK Chat'}</Text>
      <FormattedText
        id='vesk.account.app_version'
        defaultMessage='Version {version} ({build})'
        values={{version: appInfo.version, build: appInfo.build}}
        style={styles.version}
      />
      {appInfo.scriptBundle && <Text style={styles.bundle}>{`JS · ${appInfo.scriptBundle}`}</Text>}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    flexGrow: 1,
    padding: 16,
    paddingTop: 12,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    backgroundColor: theme.centerChannelBg,
  },
  footer: {alignItems: 'center', gap: 2, marginTop: 24},
  appName: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
  version: {...typography('Body', 75), color: dimmedColor(theme)},
  bundle: {...typography('Body', 25), color: dimmedColor(theme)},
}));
