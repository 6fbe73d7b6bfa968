import {type ActionResult, localAction, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {LOOKUPS_AT_ONCE} from '@/constants/network';
import type {GroupModel} from '@/database/models/group';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById} from '@/database/queries/channel';
import {getTeamById} from '@/database/queries/team';
import type {Model} from '@/database/records/model';
import type {RawGroup} from '@/types/group';
import {fewAtOnce} from '@/utils/promises';
import {containsWords} from '@/utils/search_words';

export function fetchGroupsForAutocomplete(serverUrl: string, term: string) {
  return remoteAction('fetchGroupsForAutocomplete', serverUrl, async ({client, operator}) => {
    const groups = await client.getGroups({query: term, includeMemberCount: true});
    return groups.length > 0 ? operator.handleGroups({groups, prepareRecordsOnly: false}) : [];
  });
}

/** The server searches for each name, so the result may also contain groups with similar names. */
export function fetchGroupsByNames(serverUrl: string, names: readonly string[]) {
  return remoteAction('fetchGroupsByNames', serverUrl, async ({client, operator}) => {
    const answers = await fewAtOnce(names, LOOKUPS_AT_ONCE, (query) =>
      client.getGroups({query, includeMemberCount: true}),
    );
    const groups = answers.flat();
    return groups.length > 0 ? operator.handleGroups({groups, prepareRecordsOnly: false}) : [];
  });
}

export function fetchGroupsForChannel(serverUrl: string, channelId: string, groupLabel?: RequestGroupLabel) {
  const name = 'fetchGroupsForChannel';
  return remoteAction(name, serverUrl, async ({client, operator}) => {
    const answer = await client.getAllGroupsAssociatedToChannel(channelId, groupLabel);
    const [groups, groupChannels] = await storeWithLinks(operator, name, answer.groups, (linked) =>
      operator.handleGroupChannelsForChannel({channelId, groups: linked, prepareRecordsOnly: true}),
    );
    return {groups, groupChannels};
  });
}

export function fetchGroupsForTeam(serverUrl: string, teamId: string) {
  const name = 'fetchGroupsForTeam';
  return remoteAction(
    name,
    serverUrl,
    async ({client, operator}) => {
      const answer = await client.getAllGroupsAssociatedToTeam(teamId);
      const [groups, groupTeams] = await storeWithLinks(operator, name, answer.groups, (linked) =>
        operator.handleGroupTeamsForTeam({teamId, groups: linked, prepareRecordsOnly: true}),
      );
      return {groups, groupTeams};
    },
    {logoutCheck: 'off'},
  );
}

export function fetchGroupsForMember(serverUrl: string, userId: string, groupLabel?: RequestGroupLabel) {
  const name = 'fetchGroupsForMember';
  return remoteAction(
    name,
    serverUrl,
    async ({client, operator}) => {
      const answer = await client.getAllGroupsAssociatedToMembership(userId, groupLabel);
      const [groups, groupMemberships] = await storeWithLinks(operator, name, answer, (linked) =>
        operator.handleGroupMembershipsForMember({userId, groups: linked, prepareRecordsOnly: true}),
      );
      return {groups, groupMemberships};
    },
    {logoutCheck: 'off'},
  );
}

export async function fetchFilteredTeamGroups(serverUrl: string, term: string, teamId: string) {
  return withTermInName(await fetchGroupsForTeam(serverUrl, teamId), term);
}

export async function fetchFilteredChannelGroups(serverUrl: string, term: string, channelId: string) {
  return withTermInName(await fetchGroupsForChannel(serverUrl, channelId), term);
}

export function fetchGroupsForTeamIfConstrained(serverUrl: string, teamId: string) {
  return localAction('fetchGroupsForTeamIfConstrained', serverUrl, async ({database}) => {
    const team = await getTeamById(database, teamId);
    return team?.isGroupConstrained ? fetchGroupsForTeam(serverUrl, teamId) : {};
  });
}

export function fetchGroupsForChannelIfConstrained(
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
) {
  return localAction('fetchGroupsForChannelIfConstrained', serverUrl, async ({database}) => {
    const channel = await getChannelById(database, channelId);
    return channel?.isGroupConstrained ? fetchGroupsForChannel(serverUrl, channelId, groupLabel) : {};
  });
}

/** An answer without groups leaves the stored links as they are. */
async function storeWithLinks<Link extends Model>(
  operator: ServerDataOperator,
  batchName: string,
  groups: RawGroup[] | null,
  prepareLinks: (groups: RawGroup[]) => Promise<Link[]>,
): Promise<[GroupModel[], Link[]]> {
  if (!groups?.length) {
    return [[], []];
  }
  const changes = [operator.handleGroups({groups, prepareRecordsOnly: true}), prepareLinks(groups)] as const;
  await storeChanges(operator, changes, batchName);
  return Promise.all(changes);
}

function withTermInName(result: ActionResult<{groups: GroupModel[]}>, term: string): ActionResult<GroupModel[]> {
  return 'error' in result ? result : result.groups.filter(({name}) => containsWords([name], term));
}
