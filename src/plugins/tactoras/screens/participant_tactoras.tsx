/*
 * Shows the current user's runs in the current team, as a screen of its own or as a pane on a
 * tablet. `ParticipantTactoras` observes who and where the user is, and `RunsInTeam` joins two
 * sources for `RunList`: runs observed in the database and pages fetched from the server.
 */
import {useIntl} from 'react-intl';
import {View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {PaneHeader} from '@/components/header/pane_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeCurrentTeamId, observeCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {useTeamScreen} from '@/managers/navigation/use_team_screen';
import {useTheme} from '@/theme/provider';
import {useTeamSwitch} from '@/utils/hooks/use_switching';

import {queryTactoraRunsByParticipantAndTeam} from '../queries';
import {fetchTactoraRunsPageForParticipant} from '../run_actions';
import {RunList} from './runs/run_list';

/** The runs of the current team in which the user takes part. */
export function ParticipantTactoras({isTabletView = false}: {isTabletView?: boolean}) {
  const intl = useIntl();
  const {database} = useServer();
  const backgroundColor = useTheme().centerChannelBg;
  const isSwitchingTeam = useTeamSwitch();
  // The user and the team are observed together, so the list below gets both ids from one value.
  const current = useObservedAll(
    () => ({userId: observeCurrentUserId(database), teamId: observeCurrentTeamId(database)}),
    [database],
  );
  useTeamScreen(Screens.PARTICIPANT_TACTORAS, isTabletView);
  // The list is left out while there is no user id and during a team switch. Its key is the team
  // id, so another team mounts a new list and no state, such as pages already fetched, carries
  // over from the former team.
  return (
    <>
      <PaneHeader
        isTabletView={isTabletView}
        title={intl.formatMessage({id: 'tactoras.participant_tactoras.title', defaultMessage: 'Tactora checklists'})}
      />
      <View style={{flex: 1, backgroundColor}}>
        <RoundedHeaderContext />
        <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='participant_tactoras.screen'>
          {current?.userId && !isSwitchingTeam ? <RunsInTeam key={current.teamId} {...current} /> : null}
        </SafeAreaView>
      </View>
    </>
  );
}

function RunsInTeam({userId, teamId}: {userId: string; teamId: string}) {
  const {serverUrl, database} = useServer();
  // The named columns are observed as well, so that a run that finishes or is updated refreshes
  // the list although the set of runs stays the same.
  const storedRuns = useObserved(
    () => queryTactoraRunsByParticipantAndTeam(database, userId, teamId).observe(['currentStatus', 'updateAt']),
    [database, userId, teamId],
  );
  // Fetched pages are returned to the list and not written to the database, so they do not show up
  // in `storedRuns`.
  return (
    <RunList
      location={Screens.PARTICIPANT_TACTORAS}
      storedRuns={storedRuns}
      fetchPage={(page) => fetchTactoraRunsPageForParticipant(serverUrl, userId, teamId, page)}
    />
  );
}
