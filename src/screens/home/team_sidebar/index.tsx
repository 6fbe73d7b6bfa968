import {useIntl} from 'react-intl';
import {ScrollView} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {TEAM_SIDEBAR_WIDTH} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {RESIZE} from '../layout';
import {openJoinTeamModal, useCanJoinOtherTeams} from './membership';
import {TeamItem} from './team_item';
import {observeMyOrderedTeams} from './team_order';

const ROOM_FOR_SERVERS_ICON = 44;

/** Takes no room while the user has only one team. */
export function TeamSidebar({iconPad, hasMoreThanOneTeam}: {iconPad: boolean; hasMoreThanOneTeam: boolean}) {
  const styles = getStyles(useTheme());
  const resizing = useAnimatedStyle(() => ({width: withTiming(hasMoreThanOneTeam ? TEAM_SIDEBAR_WIDTH : 0, RESIZE)}));
  const indent = useAnimatedStyle(() => ({marginTop: withTiming(iconPad ? ROOM_FOR_SERVERS_ICON : 0, RESIZE)}));
  return (
    <Animated.View style={[styles.sidebar, resizing]}>
      <Animated.View style={[styles.panel, indent]}>{hasMoreThanOneTeam && <Teams />}</Animated.View>
    </Animated.View>
  );
}

function Teams() {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const teams = useObserved(() => observeMyOrderedTeams(database), [database]);
  const canJoinOtherTeams = useCanJoinOtherTeams();
  return (
    <>
      <ScrollView
        style={styles.list}
        contentContainerStyle={styles.teams}
        overScrollMode='never'
        showsVerticalScrollIndicator={false}
        testID='team_sidebar.team_list'
      >
        {teams?.map((team) => (
          <TeamItem key={team.id} team={team} />
        ))}
      </ScrollView>
      {canJoinOtherTeams && <AddTeam />}
    </>
  );
}

function AddTeam() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <TouchFeedback
      onPress={openJoinTeamModal}
      style={styles.add}
      accessibilityLabel={intl.formatMessage({id: 'mobile.add_team.join_team', defaultMessage: 'Join Another Team'})}
      testID='team_sidebar.add_team.button'
    >
      <VimbraIcon name='plus' size={28} style={styles.plus} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  sidebar: {paddingTop: 10, overflow: 'hidden'},
  panel: {flex: 1, width: TEAM_SIDEBAR_WIDTH, borderTopRightRadius: 12, backgroundColor: theme.sidebarHeaderBg},
  list: {flexGrow: 0},
  teams: {alignItems: 'center', paddingTop: 6},
  add: {
    width: 48,
    height: 48,
    margin: 12,
    marginTop: 6,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: changeOpacity(theme.sidebarText, 0.08),
  },
  plus: {color: changeOpacity(theme.sidebarText, 0.64)},
}));
