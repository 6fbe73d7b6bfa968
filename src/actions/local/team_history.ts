import {type ActionResult, localAction} from '@/actions/frame';
import type {TeamSearchHistoryModel} from '@/database/models/team_search_history';
import {getLastViewedTeamIdAndServer} from '@/database/queries/global';
import {
  getMyTeamById,
  getTeamById,
  getTeamSearchHistoryById,
  prepareDeleteTeam,
  queryTeamSearchHistoryByTeamId,
} from '@/database/queries/team';
import {removeTeamFromTeamHistory} from '@/database/queries/team_history';

import {resolveAndFlattenModels} from './batch';
import {removeLastViewedTeamIdAndServer} from './global';

/** How many earlier searches stay beside a new one. */
const MAX_TEAM_SEARCHES = 15;

/** Deletes a team that the user has left, with all that is stored under it. */
export function removeUserFromTeam(serverUrl: string, teamId: string): Promise<ActionResult> {
  return localAction('removeUserFromTeam', serverUrl, async ({database, operator}) => {
    if (await getMyTeamById(database, teamId)) {
      const team = await getTeamById(database, teamId);
      if (!team) {
        throw new Error('Team not found');
      }
      const changes = [prepareDeleteTeam(serverUrl, team), removeTeamFromTeamHistory(operator, teamId, true)];
      await resolveAndFlattenModels(operator, changes, 'removeUserFromTeam');
    }
    const lastViewed = await getLastViewedTeamIdAndServer();
    if (lastViewed?.server_url === serverUrl && lastViewed.team_id === teamId) {
      await removeLastViewedTeamIdAndServer();
    }
    return {};
  });
}

export function addSearchToTeamSearchHistory(
  serverUrl: string,
  teamId: string,
  term: string,
): Promise<ActionResult<{searchModel: TeamSearchHistoryModel}>> {
  return localAction('addSearchToTeamSearchHistory', serverUrl, async ({database, operator}) => {
    const earlier = await queryTeamSearchHistoryByTeamId(database, teamId).fetch();
    const entries = await operator.handleTeamSearchHistory({
      teamSearchHistories: [{created_at: Date.now(), display_term: term, term, team_id: teamId}],
      prepareRecordsOnly: true,
    });
    const [searchModel] = entries;
    const oldest = earlier.includes(searchModel) ? [] : earlier.slice(MAX_TEAM_SEARCHES);
    const deletions = oldest.map((entry) => entry.prepareDestroyPermanently());
    await operator.batchRecords([...entries, ...deletions], 'addSearchToTeamHistory');
    return {searchModel};
  });
}

export function removeSearchFromTeamSearchHistory(
  serverUrl: string,
  entryId: string,
): Promise<ActionResult<{teamSearch?: TeamSearchHistoryModel}>> {
  return localAction('removeSearchFromTeamSearchHistory', serverUrl, async ({database}) => {
    const teamSearch = await getTeamSearchHistoryById(database, entryId);
    await teamSearch?.destroyPermanently();
    return {teamSearch};
  });
}
