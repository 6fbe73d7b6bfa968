import {type ActionResult, localAction} from '@/actions/frame';
import {getLastViewedTeamIdAndServer} from '@/database/queries/global';
import {getMyTeamById, getTeamById, prepareDeleteTeam} from '@/database/queries/team';
import {removeTeamFromTeamHistory} from '@/database/queries/team_history';

import {storeChanges} from './batch';
import {removeLastViewedTeamIdAndServer} from './global';

/** Deletes a team that the user has left, with all that is stored under it. */
export function removeUserFromTeam(serverUrl: string, teamId: string): Promise<ActionResult> {
  return localAction('removeUserFromTeam', serverUrl, async ({database, operator}) => {
    if (await getMyTeamById(database, teamId)) {
      const team = await getTeamById(database, teamId);
      if (!team) {
        throw new Error('Team not found');
      }
      const changes = [
        prepareDeleteTeam(serverUrl, team),
        removeTeamFromTeamHistory(operator, teamId, {prepareRecordsOnly: true}),
      ];
      await storeChanges(operator, changes, 'removeUserFromTeam');
    }
    const lastViewed = await getLastViewedTeamIdAndServer();
    if (lastViewed?.server_url === serverUrl && lastViewed.team_id === teamId) {
      await removeLastViewedTeamIdAndServer();
    }
    return {};
  });
}
