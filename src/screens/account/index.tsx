import {useState} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, View} from 'react-native';
import Animated from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {useTabSlide} from '@/components/tabs/use_tab_slide';
import {VeskMark} from '@/components/vesk_mark';
import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {TABLET_SIDEBAR_WIDTH} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue, observeConfigValue} from '@/database/queries/config';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {useFocusedScreen} from '@/managers/navigation/store';
import {useIsTablet} from '@/platform/device';
import {usePageTitle} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {isMinimumServerVersion} from '@/utils/server_version';

import {CustomStatus} from './custom_status';
import {EditProfile} from './edit_profile';
import {closePane} from './editor';
import {AccountOptions} from './options';
import {AccountUserInfo} from './user_info';

const CUSTOM_STATUS_VERSION = [5, 36] as const;

export function AccountScreen() {
  const styles = getStyles(useTheme());
  const isTablet = useIsTablet();
  const {top} = useSafeAreaInsets();
  usePageTitle(useIntl().formatMessage({id: 'tab_bar.account', defaultMessage: 'Account'}));
  const slide = useTabSlide(Screens.ACCOUNT);
  const [selected, setSelected] = useState<ScreenName | ''>('');
  useAppEvent(Events.ACCOUNT_SELECT_TABLET_VIEW, setSelected);
  const isEditing = selected !== '';
  // When a tablet's window becomes narrow, an open editor stays with all that was typed, and gets the whole width.
  const isEditorAlone = !isTablet && isEditing;
  const isOnTop = useFocusedScreen() === Screens.ACCOUNT;
  useBackKey(() => closePane(), isEditing && isOnTop);
  return (
    <View style={styles.screen} testID='account.screen'>
      <Animated.View style={[styles.row, slide]}>
        {!isEditorAlone && (
          <View style={[styles.column, isTablet && styles.tabletColumn, {paddingTop: top}]}>
            <Account />
          </View>
        )}
        {(isTablet || isEditorAlone) && (
          <View style={[styles.pane, {paddingTop: top}]}>
            <AccountTabletView selected={selected} />
          </View>
        )}
      </Animated.View>
    </View>
  );
}

function Account() {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const account = useObservedAll(
    () => ({
      user: observeCurrentUser(database),
      showFullName: observeConfigBooleanValue(database, 'ShowFullName'),
      allowsStatuses: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
      version: observeConfigValue(database, 'Version'),
    }),
    [database],
  );
  if (!account?.user) {
    return null;
  }
  const {user, showFullName, allowsStatuses, version} = account;
  return (
    <ScrollView bounces={false} contentContainerStyle={styles.content} testID='account.scroll_view'>
      <AccountUserInfo user={user} showFullName={showFullName} />
      <AccountOptions
        user={user}
        enableCustomUserStatuses={allowsStatuses && isMinimumServerVersion(version, ...CUSTOM_STATUS_VERSION)}
      />
    </ScrollView>
  );
}

function AccountTabletView({selected}: {selected: ScreenName | ''}) {
  const styles = getStyles(useTheme());
  if (selected === Screens.EDIT_PROFILE) {
    return <EditProfile isTablet />;
  }
  if (selected === Screens.CUSTOM_STATUS) {
    return <CustomStatus isTablet />;
  }
  return (
    <View style={styles.idlePane} aria-hidden>
      <VeskMark size={120} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, overflow: 'hidden', backgroundColor: theme.centerChannelBg},
  row: {flex: 1, flexDirection: 'row'},
  column: {flex: 1, backgroundColor: theme.sidebarBg},
  tabletColumn: {maxWidth: TABLET_SIDEBAR_WIDTH},
  content: {flexGrow: 1},
  pane: {flex: 1, borderLeftWidth: 1, borderLeftColor: changeOpacity(theme.centerChannelColor, 0.16)},
  idlePane: {flex: 1, alignItems: 'center', justifyContent: 'center', opacity: 0.32},
}));
