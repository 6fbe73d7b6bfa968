import {type ActionResult, localAction} from '@/actions/frame';
import type {TeamSearchHistoryModel} from '@/database/models/team_search_history';
import {getTeamSearchHistoryById, queryTeamSearchHistoryByTeamId} from '@/database/queries/team';

/** How many earlier searches stay beside a new one. */
const MAX_TEAM_SEARCHES = 15;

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
    await operator.batchRecords([...entries, ...deletions], 'addSearchToTeamSearchHistory');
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
