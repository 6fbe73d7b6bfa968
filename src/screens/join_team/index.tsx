import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {handleTeamChange} from '@/actions/remote/team_switch';
import {LoadFailed} from '@/components/load_failed';
import {Loading} from '@/components/loading';
import {TeamList} from '@/components/team_list';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useAndroidHardwareBackHandler, useLeaveWhen} from '@/managers/navigation/back';
import {navigateBack} from '@/managers/navigation/navigate';
import {NoTeams} from '@/screens/select_team/no_teams';
import {useJoinTeam} from '@/screens/select_team/use_join_team';
import {useTeamPages} from '@/screens/select_team/use_team_pages';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';

/** Joins a further team, and makes it the current one. */
export function JoinTeam() {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const {teams, loading, hasFailed, loadMore} = useTeamPages();
  const [hasJoined, setHasJoined] = useState(false);
  const {joining, join} = useJoinTeam((teamId) => {
    startDetached(handleTeamChange(serverUrl, teamId), 'Switching to a joined team');
    setHasJoined(true);
  });
  useLeaveWhen(Screens.JOIN_TEAM, hasJoined);
  useAndroidHardwareBackHandler(Screens.JOIN_TEAM, navigateBack);

  if (joining || (loading && teams.length === 0)) {
    return <Loading size='large' containerStyle={styles.loading} />;
  }
  if (teams.length === 0 && hasFailed) {
    return <LoadFailed onRetry={loadMore} />;
  }
  if (teams.length === 0) {
    return (
      <NoTeams
        title={intl.formatMessage({
          id: 'team_list.no_other_teams.title',
          defaultMessage: 'No additional teams to join',
        })}
        description={intl.formatMessage({
          id: 'team_list.no_other_teams.description',
          defaultMessage: 'To join another team, ask a Team Admin for an invitation, or create your own team.',
        })}
        color={theme.centerChannelColor}
      />
    );
  }
  return (
    <View style={styles.list}>
      <TeamList teams={teams} onPress={join} onEndReached={loadMore} loading={loading} />
    </View>
  );
}

const styles = StyleSheet.create({
  loading: {flex: 1, justifyContent: 'center'},
  list: {flex: 1, paddingTop: 12, paddingHorizontal: 20},
});
