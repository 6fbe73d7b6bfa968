import {type ActionResult, localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import type {TeamModel} from '@/database/models/team';
import type {ServerDataOperator} from '@/database/operator/server';
import {getLastViewedTeamIdAndServer} from '@/database/queries/global';
import {getCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {queryTeamThreadsSync} from '@/database/queries/thread';
import {has} from '@/database/records/conditions';
import type {Model} from '@/database/records/model';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import {logError} from '@/utils/log';

import {storeChanges} from './batch';
import {prepareDeleteChannels} from './channel_deletion';
import {removeLastViewedTeamIdAndServer} from './global';
import {prepareCommonSystemValues} from './system';
import {removeTeamFromTeamHistory} from './team_history';

const {CATEGORY, CATEGORY_CHANNEL, CHANNEL, MY_TEAM, TEAM, TEAM_CHANNEL_HISTORY, TEAM_MEMBERSHIP, TEAM_SEARCH_HISTORY} =
  QX_TABLES.SERVER;

/** Deletes a team that the user has left, with all that is stored under it. */
export function removeUserFromTeam(serverUrl: string, teamId: string): Promise<ActionResult> {
  return localAction('removeUserFromTeam', serverUrl, async ({database, operator}) => {
    if (await getMyTeamById(database, teamId)) {
      const changes = [
        prepareDeleteTeam(serverUrl, {database, id: teamId}),
        removeTeamFromTeamHistory(operator, teamId, {prepareRecordsOnly: true}),
        // If the team is still current, the user has no other. The next one that they join opens like a first one.
        (await getCurrentTeamId(database)) === teamId
          ? prepareCommonSystemValues(operator, {currentTeamId: '', currentChannelId: ''})
          : [],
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

/**
 * The rows of teams and memberships, each list as a promise: hand them to `collectModels`. None for a team that is
 * archived or that the user has left.
 */
export function prepareMyTeams(
  operator: ServerDataOperator,
  teams: RawTeam[],
  memberships: RawTeamMembership[],
): Array<Promise<Model[]>> {
  const teamIds = new Set(teams.filter((team) => !team.delete_at).map(({id}) => id));
  const teamMemberships = memberships.filter((member) => teamIds.has(member.team_id) && member.delete_at === 0);
  const myTeams = teamMemberships.map((member) => ({id: member.team_id, roles: member.roles ?? ''}));
  const joined = teams.filter(({id}) => myTeams.some((mine) => mine.id === id));
  return [
    operator.handleTeam({teams: joined, prepareRecordsOnly: true}),
    operator.handleTeamMemberships({teamMemberships, prepareRecordsOnly: true}),
    operator.handleMyTeam({myTeams, prepareRecordsOnly: true}),
  ];
}

/** The team with all that is stored under it, also if its own row is missing. An empty list if reading fails. */
export async function prepareDeleteTeam(
  serverUrl: string,
  {database, id}: Pick<TeamModel, 'database' | 'id'>,
): Promise<Model[]> {
  try {
    const categories = database.table(CATEGORY).where({teamId: id});
    const [channels, ...others] = await Promise.all([
      database.table(CHANNEL).where({teamId: id}).fetch(),
      database.table(TEAM).where({id}).fetch(),
      database.table(MY_TEAM).where({id}).fetch(),
      database.table(TEAM_CHANNEL_HISTORY).where({id}).fetch(),
      database.table(TEAM_MEMBERSHIP).where({teamId: id}).fetch(),
      database.table(TEAM_SEARCH_HISTORY).where({teamId: id}).fetch(),
      categories.fetch(),
      database.table(CATEGORY_CHANNEL).where(has(categories)).fetch(),
      // If this row stayed, older threads would not be fetched when the user joins the team again.
      queryTeamThreadsSync(database, id).fetch(),
    ]);
    const ofChannels = await prepareDeleteChannels(serverUrl, channels);
    return [...others.flat().map((row) => row.prepareDestroyPermanently()), ...ofChannels];
  } catch (error) {
    logError('Failed prepareDeleteTeam', error);
    return [];
  }
}
