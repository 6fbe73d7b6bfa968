import {type FetchOptions, remoteAction, requestAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareMyTeams} from '@/actions/local/team';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {queryMyTeams} from '@/database/queries/team';
import type {RawTeam} from '@/types/team';
import {EphemeralStore} from '@/utils/ephemeral_store';

/** A path without the server's URL; the empty string while the server has no client. */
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
  return remoteAction('fetchMyTeam', serverUrl, async ({client, operator}) => {
    const [team, membership] = await Promise.all([
      client.getTeam(teamId, groupLabel),
      client.getTeamMember(teamId, 'me', groupLabel),
    ]);
    if (!fetchOnly) {
      await storeChanges(operator, prepareMyTeams(operator, [team], [membership]), 'fetchMyTeam');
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

/** The teams on one page of the server's list that the user could join. Stores nothing. */
export function fetchTeamsForComponent(serverUrl: string, page: number) {
  return remoteAction('fetchTeamsForComponent', serverUrl, async ({client, database}) => {
    const teams = await client.getTeams(page, PER_PAGE_DEFAULT);
    const joinedIds = new Set(await queryMyTeams(database).fetchIds());
    return joinableOf(teams, joinedIds);
  });
}

export function updateCanJoinTeams(serverUrl: string) {
  return requestAction('updateCanJoinTeams', serverUrl, async (client) => {
    EphemeralStore.setCanJoinOtherTeams(serverUrl, await hasTeamToJoin(client));
    return {};
  });
}

async function hasTeamToJoin(client: Client): Promise<boolean> {
  const joinedIds = new Set((await client.getMyTeams()).map(({id}) => id));
  for (let page = 0; ; page++) {
    const {teams, hasMore} = joinableOf(await client.getTeams(page, PER_PAGE_DEFAULT), joinedIds);
    if (teams.length > 0 || !hasMore) {
      return teams.length > 0;
    }
  }
}

function joinableOf(page: RawTeam[], joinedIds: ReadonlySet<string>) {
  const teams = page.filter(({id, delete_at}) => !delete_at && !joinedIds.has(id));
  return {teams, hasMore: page.length === PER_PAGE_DEFAULT};
}
