import {localAction, modelsOf, remoteAction, requestAction} from '@/actions/frame';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {collectModels, removeDuplicatesModels} from '@/database/operator/models';
import {prepareDeleteTeam, prepareMyTeams, queryTeamsById} from '@/database/queries/team';
import type {Model} from '@/database/records/model';
import type {RawTeam} from '@/types/team';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {chunk} from '@/utils/lists';
import {logDebug} from '@/utils/log';

import {syncThreadsIfNeeded} from './thread_sync';

const TEAMS_FOR_A_SCREEN = 10;
const TEAMS_IN_A_THREAD_SYNC = 15;

/** A path without the server's URL; the empty text while the server has no client. */
export function buildTeamIconUrl(serverUrl: string, teamId: string, lastIconUpdate = 0): string {
  return NetworkManager.findClient(serverUrl)?.getTeamIconUrl(teamId, lastIconUpdate) ?? '';
}

/** The result also holds the teams that the user has left; those are deleted here with all their content. */
export function fetchMyTeams(serverUrl: string, fetchOnly = false, groupLabel?: RequestGroupLabel) {
  return remoteAction('fetchMyTeams', serverUrl, async ({client, database, operator}) => {
    const [teams, memberships] = await Promise.all([
      client.getMyTeams(groupLabel),
      client.getMyTeamMembers(groupLabel),
    ]);
    if (!fetchOnly) {
      const leftIds = memberships.filter((member) => member.delete_at > 0).map((member) => member.team_id);
      const left = await queryTeamsById(database, leftIds).fetch();
      const kept = teams.filter(({id}) => !leftIds.includes(id));
      const models = await collectModels(database, [
        ...prepareMyTeams(operator, kept, memberships),
        ...left.map((team) => prepareDeleteTeam(serverUrl, team)),
      ]);
      await operator.batchRecords(models, 'fetchMyTeams');
    }
    return {teams, memberships};
  });
}

export function fetchMyTeam(serverUrl: string, teamId: string, fetchOnly = false, groupLabel?: RequestGroupLabel) {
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

export function fetchTeamByName(serverUrl: string, teamName: string, fetchOnly = false) {
  return remoteAction('fetchTeamByName', serverUrl, async ({client, operator}) => {
    const team = await client.getTeamByName(teamName);
    if (!fetchOnly) {
      const models = await operator.handleTeam({teams: [team], prepareRecordsOnly: true});
      await operator.batchRecords(models, 'fetchTeamByName');
    }
    return {team};
  });
}

/** Stores nothing. */
export function fetchTeamById(serverUrl: string, teamId: string) {
  return requestAction('fetchTeamById', serverUrl, async (client) => ({team: await client.getTeam(teamId)}));
}

/** Stores nothing. */
export function fetchAllTeams(serverUrl: string, page = 0, perPage = PER_PAGE_DEFAULT) {
  return requestAction('fetchAllTeams', serverUrl, async (client) => ({teams: await client.getTeams(page, perPage)}));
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

export function updateCanJoinTeams(serverUrl: string, groupLabel?: RequestGroupLabel) {
  return requestAction('updateCanJoinTeams', serverUrl, async (client) => {
    EphemeralStore.setCanJoinOtherTeams(serverUrl, await hasTeamToJoin(client, groupLabel));
    return {};
  });
}

/** A few teams at a time, each share stored as soon as it has come. */
export function fetchTeamsThreads(
  serverUrl: string,
  teams: readonly RawTeam[],
  isCRTEnabled = false,
  fetchOnly = false,
  groupLabel?: RequestGroupLabel,
) {
  return localAction(
    'fetchTeamsThreads',
    serverUrl,
    async ({operator}) => {
      const shares: Model[][] = [];
      for (const share of chunk(teams, TEAMS_IN_A_THREAD_SYNC)) {
        const models = modelsOf(await syncThreadsIfNeeded(serverUrl, isCRTEnabled, share, true, groupLabel));
        if (!fetchOnly) {
          await operator.batchRecords(removeDuplicatesModels(models), 'fetchTeamsThreads');
        }
        shares.push(models);
      }
      return {models: shares.flat()};
    },
    {log: logDebug, logText: 'error on fetchTeamsThreads'},
  );
}

async function hasTeamToJoin(client: Client, groupLabel?: RequestGroupLabel): Promise<boolean> {
  const joinedIds = new Set((await client.getMyTeams(groupLabel)).map(({id}) => id));
  for (let page = 0; ; page++) {
    const teams = await client.getTeams(page, PER_PAGE_DEFAULT, false, groupLabel);
    const isFound = teams.some((team) => team.delete_at === 0 && !joinedIds.has(team.id));
    if (isFound || teams.length < PER_PAGE_DEFAULT) {
      return isFound;
    }
  }
}
