import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {handleTeamChange} from '@/actions/remote/team_switch';
import {NoTeamsIllustration} from '@/components/illustrations/teams';
import {EmptyView} from '@/components/states/empty_view';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {TeamList} from '@/components/team/team_list';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';

import {useJoinTeam} from './use_join_team';
import {useTeamPages} from './use_team_pages';

/** Joins a further team, and makes it the current one. */
export function JoinTeam() {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const {items: teams, isLoading, hasFailed, fetchMore} = useTeamPages();
  const [hasJoined, setHasJoined] = useState(false);
  const {joining, join} = useJoinTeam((teamId) => {
    startDetached(handleTeamChange(serverUrl, teamId), 'Switching to a joined team');
    setHasJoined(true);
  });
  useLeaveWhen(Screens.JOIN_TEAM, hasJoined);

  if (joining || (isLoading && teams.length === 0)) {
    return <LoadingView />;
  }
  if (teams.length === 0 && hasFailed) {
    return <LoadFailed onRetry={fetchMore} />;
  }
  if (teams.length === 0) {
    return (
      <EmptyView
        drawing={<NoTeamsIllustration color={theme.centerChannelColor} />}
        title={intl.formatMessage({
          id: 'team_list.no_other_teams.title',
          defaultMessage: 'No additional teams to join',
        })}
        text={intl.formatMessage({
          id: 'team_list.no_other_teams.description',
          defaultMessage: 'To join another team, ask a Team Admin for an invitation, or create your own team.',
        })}
      />
    );
  }
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.list}>
      <TeamList teams={teams} onPress={join} onEndReached={fetchMore} loading={isLoading} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  list: {...LIST_COLUMN, paddingTop: 12, paddingHorizontal: 20},
});
