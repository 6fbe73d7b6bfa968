import {type FetchOptions, remoteAction, requestAction} from '@/actions/frame';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {collectModels} from '@/database/operator/models';
import {prepareMyTeams} from '@/database/queries/team';
import type {RawTeam} from '@/types/team';
import {EphemeralStore} from '@/utils/ephemeral_store';

const TEAMS_FOR_A_SCREEN = 10;

/** A path without the server's URL; the empty text while the server has no client. */
export function buildTeamIconUrl(serverUrl: string, teamId: string, lastIconUpdate = 0): string {
  return NetworkManager.findClient(serverUrl)?.getTeamIconUrl(teamId, lastIconUpdate) ?? '';
}

/** The result also holds the teams that the user has left. Stores nothing. */
export function fetchMyTeams(serverUrl: string, groupLabel?: RequestGroupLabel) {
  return requestAction('fetchMyTeams', serverUrl, async (client) => {
    const [teams, memberships] = await Promise.all([
      client.getMyTeams(groupLabel),
      client.getMyTeamMembers(groupLabel),
    ]);
    return {teams, memberships};
  });
}

export function fetchMyTeam(serverUrl: string, teamId: string, {fetchOnly, groupLabel}: FetchOptions = {}) {
  return remoteAction('fetchMyTeam', serverUrl, async ({client, database, operator}) => {
    const [team, membership] = await Promise.all([
      client.getTeam(teamId, groupLabel),
      client.getTeamMember(teamId, 'me', groupLabel),
    ]);
    if (!fetchOnly) {
      const models = await collectModels(database, prepareMyTeams(operator, [team], [membership]));
      await operator.batchRecords(models, 'fetchMyTeam');
    }
    return {teams: [team], memberships: [membership]};
  });
}

/** Stores nothing. */
export function fetchTeamByName(serverUrl: string, name: string) {
  return requestAction('fetchTeamByName', serverUrl, async (client) => ({team: await client.getTeamByName(name)}));
}

/** Stores nothing. */
export function fetchTeamById(serverUrl: string, teamId: string) {
  return requestAction('fetchTeamById', serverUrl, async (client) => ({team: await client.getTeam(teamId)}));
}

/** Turns pages until there are teams enough to fill a screen, and tells the `page` to go on with. Archived teams don't count. */
export async function fetchTeamsForComponent(
  serverUrl: string,
  page: number,
  excludedIds?: ReadonlySet<string>,
  gathered: RawTeam[] = [],
): Promise<{teams: RawTeam[]; hasMore: boolean; page: number; hasFailed?: true}> {
  const fetched = await fetchAllTeams(serverUrl, page);
  if ('error' in fetched) {
    return {teams: gathered, hasMore: true, page, hasFailed: true};
  }
  if (fetched.teams.length === 0) {
    return {teams: gathered, hasMore: false, page};
  }
  const teams = [...gathered, ...fetched.teams.filter(({id, delete_at}) => !delete_at && !excludedIds?.has(id))];
  const hasMore = fetched.teams.length === PER_PAGE_DEFAULT;
  return hasMore && teams.length < TEAMS_FOR_A_SCREEN
    ? fetchTeamsForComponent(serverUrl, page + 1, excludedIds, teams)
    : {teams, hasMore, page: page + 1};
}

export function updateCanJoinTeams(serverUrl: string) {
  return requestAction('updateCanJoinTeams', serverUrl, async (client) => {
    EphemeralStore.setCanJoinOtherTeams(serverUrl, await hasTeamToJoin(client));
    return {};
  });
}

/** Stores nothing. */
function fetchAllTeams(serverUrl: string, page: number) {
  return requestAction('fetchAllTeams', serverUrl, async (client) => ({
    teams: await client.getTeams(page, PER_PAGE_DEFAULT),
  }));
}

async function hasTeamToJoin(client: Client): Promise<boolean> {
  const joinedIds = new Set((await client.getMyTeams()).map(({id}) => id));
  for (let page = 0; ; page++) {
    const teams = await client.getTeams(page, PER_PAGE_DEFAULT);
    const isFound = teams.some((team) => team.delete_at === 0 && !joinedIds.has(team.id));
    if (isFound || teams.length < PER_PAGE_DEFAULT) {
      return isFound;
    }
  }
}
