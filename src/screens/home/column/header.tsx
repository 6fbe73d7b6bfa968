import {useEffect} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {PUSH_PROXY_STATUS_NOT_AVAILABLE, PUSH_PROXY_STATUS_VERIFIED} from '@/constants/push_proxy';
import {HOME_PADDING} from '@/constants/view';
import {useObserved, useObservedAll} from '@/database/hooks';
import type {TeamModel} from '@/database/models/team';
import {observePushVerificationStatus} from '@/database/queries/system';
import {observeCurrentTeam} from '@/database/queries/team';
import {observeCanCreateChannels, observeCanInvitePeople, observeCanJoinChannels} from '@/database/queries/team_rights';
import {useServer} from '@/database/server_context';
import {alertPushProxyError, alertPushProxyUnknown} from '@/managers/notifications/push_proxy';
import {logOutAfterAsking} from '@/managers/session/server_alerts';
import {useIsTablet} from '@/platform/device';
import {notifications} from '@/platform/notifications';
import {usePageTitle} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {ConnectionBanner} from '../banners/connection_banner';
import {RESIZE} from '../layout';
import {useTeamsLoading} from '../sync_state';
import {useCanJoinOtherTeams} from '../team_sidebar/membership';
import {openPlusMenu, openTeamMenu} from './menus';

const ROOM_FOR_SERVERS_ICON = 50;
const PLUS_REACH = {top: 10, bottom: 20, left: 12, right: 20};

export function ChannelListHeader({iconPad, hasMoreThanOneTeam}: {iconPad: boolean; hasMoreThanOneTeam: boolean}) {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const current = useObservedAll(() => ({team: observeCurrentTeam(database)}), [database]);
  const indent = useAnimatedStyle(() => ({marginLeft: withTiming(iconPad ? ROOM_FOR_SERVERS_ICON : 0, RESIZE)}));
  return (
    <Animated.View style={[styles.header, indent]}>
      {current?.team ? (
        <>
          <View style={styles.names}>
            <TeamName team={current.team} hasMoreThanOneTeam={hasMoreThanOneTeam} />
            <View style={styles.underPlus}>
              <ConnectionBanner>
                <ServerLine />
              </ConnectionBanner>
            </View>
          </View>
          <PlusButton />
        </>
      ) : (
        current && <WithoutTeam />
      )}
    </Animated.View>
  );
}

function TeamName({team, hasMoreThanOneTeam}: {team: TeamModel; hasMoreThanOneTeam: boolean}) {
  const intl = useIntl();
  const {serverUrl} = useServer();
  const styles = getStyles(useTheme());
  const canJoinOtherTeams = useCanJoinOtherTeams();
  // On a tablet, the channel beside this column sets the page's title.
  usePageTitle(useIsTablet() ? undefined : team.displayName);
  const openMenu = () => openTeamMenu(intl, serverUrl, team, {canJoinOtherTeams, hasMoreThanOneTeam});
  const name = (
    <Text role='heading' numberOfLines={2} style={styles.teamName} testID='channel_list_header.team_display_name'>
      {team.displayName}
    </Text>
  );
  if (!canJoinOtherTeams && !hasMoreThanOneTeam) {
    return name;
  }
  return (
    <TouchFeedback
      onPress={openMenu}
      activeOpacity={0.72}
      style={styles.teamLine}
      testID='channel_list_header.team_menu'
    >
      {name}
      <VimbraIcon name='chevron-down' style={styles.glyph} />
    </TouchFeedback>
  );
}

function ServerLine() {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, database, displayName} = useServer();
  const isLoading = useTeamsLoading(serverUrl);
  const pushStatus = useObserved(() => observePushVerificationStatus(database), [database]);
  const explain = pushStatus === PUSH_PROXY_STATUS_NOT_AVAILABLE ? alertPushProxyError : alertPushProxyUnknown;
  return (
    <View style={styles.serverLine}>
      <Text numberOfLines={1} style={styles.serverName} testID='channel_list_header.server_display_name'>
        {displayName}
      </Text>
      {notifications.receivesPush && pushStatus !== undefined && pushStatus !== PUSH_PROXY_STATUS_VERIFIED && (
        <TouchFeedback
          onPress={() => explain(intl)}
          hitSlop={6}
          accessibilityLabel={intl.formatMessage({
            id: 'channel_list.push_warning',
            defaultMessage: 'Problem with notifications',
          })}
          testID='channel_list_header.push_alert'
        >
          <VimbraIcon name='alert-outline' size={14} color={theme.errorTextColor} />
        </TouchFeedback>
      )}
      {isLoading && <LoadingUnreads />}
    </View>
  );
}

function LoadingUnreads() {
  const styles = getStyles(useTheme());
  const angle = useSharedValue(0);
  useEffect(() => {
    angle.set(withRepeat(withTiming(360, {duration: 750, easing: Easing.linear}), -1));
    return () => cancelAnimation(angle);
  }, [angle]);
  const turning = useAnimatedStyle(() => ({transform: [{rotate: `${angle.get()}deg`}]}));
  return <Animated.View style={[styles.ring, turning]} testID='channel_list_header.loading' />;
}

function PlusButton() {
  const intl = useIntl();
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const rights = useObservedAll(
    () => ({
      canCreateChannels: observeCanCreateChannels(database),
      canInvitePeople: observeCanInvitePeople(database),
      canJoinChannels: observeCanJoinChannels(database),
    }),
    [database],
  );
  const openMenu = () => rights && openPlusMenu(intl, rights);
  return (
    <TouchFeedback
      onPress={openMenu}
      hitSlop={PLUS_REACH}
      style={styles.plus}
      accessibilityLabel={intl.formatMessage({id: 'plus_menu.label', defaultMessage: 'Add channels or people'})}
      testID='channel_list_header.plus.button'
    >
      <VimbraIcon name='plus' size={18} style={styles.glyph} />
    </TouchFeedback>
  );
}

function WithoutTeam() {
  const intl = useIntl();
  const {serverUrl, displayName} = useServer();
  const styles = getStyles(useTheme());
  return (
    <View style={styles.withoutTeam}>
      <Text numberOfLines={1} style={[styles.serverName, styles.alone]}>
        {displayName}
      </Text>
      <TouchFeedback onPress={() => logOutAfterAsking(serverUrl, intl)} hitSlop={10}>
        <FormattedText id='account.logout' defaultMessage='Log out' style={[styles.serverName, styles.alone]} />
      </TouchFeedback>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {...HOME_PADDING, flexDirection: 'row', gap: 12},
  names: {flex: 1},
  underPlus: {marginRight: -40},
  teamLine: {flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', maxWidth: '100%', gap: 4},
  teamName: {...typography('Heading', 700), flexShrink: 1, color: theme.sidebarText},
  glyph: {color: changeOpacity(theme.sidebarText, 0.8)},
  serverLine: {flexDirection: 'row', alignItems: 'center', gap: 5},
  serverName: {...typography('Heading', 50), flexShrink: 1, color: changeOpacity(theme.sidebarText, 0.64)},
  ring: {
    width: 14,
    height: 14,
    borderWidth: 2,
    borderRadius: 7,
    borderColor: changeOpacity(theme.sidebarText, 0.16),
    borderTopColor: theme.sidebarText,
  },
  plus: {
    width: 28,
    height: 28,
    marginTop: 2,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: changeOpacity(theme.sidebarText, 0.08),
  },
  withoutTeam: {
    flex: 1,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  alone: typography('Body', 100, 'SemiBold'),
}));
