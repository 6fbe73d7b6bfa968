import {useEffect, useEffectEvent} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {filter, take} from 'rxjs';

import {handleTeamChange} from '@/actions/remote/team_switch';
import {FormattedText} from '@/components/formatted_text';
import {NoTeamsIllustration} from '@/components/illustrations/teams';
import {EmptyView} from '@/components/states/empty_view';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {TeamList} from '@/components/team/team_list';
import {Screens} from '@/constants/screens';
import {getCurrentTeamId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {afterSheet} from '@/managers/navigation/sheet';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {Header} from './header';
import {useJoinTeam} from './use_join_team';
import {useTeamPages} from './use_team_pages';

/** Replaces the home while the user belongs to no team. */
export function SelectTeam(launch: PropsOf<typeof Screens.SELECT_TEAM>) {
  useLeaveWithFirstTeam(launch);
  return (
    <SafeAreaView style={getStyles(useTheme()).screen} testID='select_team.screen'>
      <Header />
      <Teams />
    </SafeAreaView>
  );
}

function Teams() {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {items: teams, isLoading, hasFailed, fetchMore} = useTeamPages();
  const {joining, join} = useJoinTeam();

  if (joining || (isLoading && teams.length === 0)) {
    return <LoadingView color={theme.sidebarText} />;
  }
  if (teams.length === 0 && hasFailed) {
    return <LoadFailed onRetry={fetchMore} isOnSidebar />;
  }
  if (teams.length === 0) {
    return (
      <EmptyView
        drawing={<NoTeamsIllustration color={theme.sidebarText} />}
        title={intl.formatMessage({id: 'select_team.no_team.title', defaultMessage: 'No teams are available to join'})}
        text={intl.formatMessage({
          id: 'select_team.no_team.description',
          defaultMessage:
            'To join a team, ask a team admin for an invite, or create your own team. You may also want to check your email inbox for an invitation.',
        })}
        isOnSidebar
      />
    );
  }
  return (
    <View style={styles.column}>
      <FormattedText id='select_team.title' defaultMessage='Select a team' role='heading' style={styles.title} />
      <FormattedText
        id='select_team.description'
        defaultMessage='You are not yet a member of any teams. Select one below to get started.'
        style={styles.description}
      />
      <TeamList
        teams={teams}
        textColor={theme.sidebarText}
        iconTextColor={theme.sidebarText}
        iconBackgroundColor={changeOpacity(theme.sidebarText, 0.16)}
        onPress={join}
        onEndReached={fetchMore}
        loading={isLoading}
      />
    </View>
  );
}

/** Goes home once the user has a team: by joining one here, being added by somebody else, or switching the server. */
function useLeaveWithFirstTeam(launch: PropsOf<typeof Screens.SELECT_TEAM>) {
  const {serverUrl, database} = useServer();
  // The home then follows the link with which the user has come.
  const goHome = useEffectEvent(() => navigateToScreen(Screens.HOME, launch, {replace: true}));
  useEffect(() => {
    async function leave(teamIds: string[]) {
      const [firstTeamId] = teamIds;
      if (firstTeamId && !teamIds.includes(await getCurrentTeamId(database))) {
        await handleTeamChange(serverUrl, firstTeamId);
      }
      await afterSheet(() => goHome());
    }
    const subscription = queryMyTeams(database)
      .observe()
      .pipe(
        filter((myTeams) => myTeams.length > 0),
        take(1),
      )
      .subscribe((myTeams) => startDetached(leave(myTeams.map(({id}) => id)), 'Leaving the team selection'));
    return () => subscription.unsubscribe();
  }, [serverUrl, database]);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: theme.sidebarBg},
  column: {flex: 1, alignSelf: 'center', width: '100%', maxWidth: 600, gap: 12, paddingHorizontal: 24},
  title: {...typography('Heading', 800), marginTop: 24, color: theme.sidebarHeaderTextColor},
  description: {...typography('Body', 200), color: changeOpacity(theme.sidebarText, 0.72)},
}));
