import {firstValueFrom} from 'rxjs';

import {fetchFilteredChannelGroups, fetchFilteredTeamGroups, fetchGroupsForAutocomplete} from '@/actions/remote/group';
import {searchUsers} from '@/actions/remote/user';
import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {GroupModel} from '@/database/models/group';
import {getChannelById} from '@/database/queries/channel';
import {queryGroupsByName, queryGroupsByNameInChannel, queryGroupsByNameInTeam} from '@/database/queries/group';
import {observePermissionForChannel} from '@/database/queries/role';
import {getTeamById} from '@/database/queries/team';
import {getCurrentUser, getUsersFromDMSorted, queryAllUsers} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {type AnyUser, userFields} from '@/utils/fields';
import {containsWords, matchesWordPrefix} from '@/utils/search_words';
import {filterProfilesMatchingTerm} from '@/utils/user_search';

import type {Scope} from '../suggestion';

type Server = {serverUrl: string; database: Database};
type UserSection = 'teamMembers' | 'inChannel' | 'outChannel' | 'agents';

/** Who can be mentioned, and the section that lists them. */
export type Mentionable =
  | {section: UserSection; user: AnyUser}
  | {section: 'groups'; group: GroupModel}
  | {section: 'special'; handle: (typeof General.SPECIAL_MENTIONS)[number]};

const MAX_USERS_PER_SECTION = 20;

/** Asks the server, and falls back on what is stored. */
export async function searchMentionables(server: Server, scope: Scope, term: string): Promise<Mentionable[]> {
  const [users, groups, special] = await Promise.all([
    searchPeople(server, scope, term),
    searchGroups(server, scope, term),
    isAllowed(server.database, scope, Permissions.USE_CHANNEL_MENTIONS),
  ]);
  const handles = special ? General.SPECIAL_MENTIONS.filter((handle) => handle.startsWith(term)) : [];
  return [
    ...users,
    ...groups.map((group) => ({section: 'groups' as const, group})),
    ...handles.map((handle) => ({section: 'special' as const, handle})),
  ];
}

export function matchesTerm(found: Mentionable, term: string): boolean {
  switch (found.section) {
    case 'special':
      return found.handle.startsWith(term);
    case 'groups':
      return containsWords([found.group.name, found.group.displayName], term);
    default:
      return userMatches(found.user, term);
  }
}

async function searchPeople({serverUrl, database}: Server, scope: Scope, term: string): Promise<Mentionable[]> {
  const listed = (section: UserSection, users: AnyUser[]) => users.map((user) => ({section, user}));
  const answer = await searchUsers(serverUrl, term, scope.teamId, scope.channelId);
  if ('error' in answer) {
    const stored = await queryAllUsers(database).fetch();
    return listed(
      'teamMembers',
      stored.filter((user) => userMatches(user, term)),
    );
  }

  const agents = answer.users.agents ?? [];
  const best = (users: AnyUser[]) => {
    const people = users.filter((user) => userMatches(user, term) && !agents.some(({id}) => id === user.id));
    return withPartnersFirst(database, people);
  };
  const [inside, outside] = await Promise.all([best(answer.users.users), best(answer.users.out_of_channel ?? [])]);
  const byChannel = scope.channelId && !scope.isSearch;
  return [
    ...listed(byChannel ? 'inChannel' : 'teamMembers', inside),
    ...listed(byChannel ? 'outChannel' : 'teamMembers', outside),
    ...listed('agents', filterProfilesMatchingTerm(agents, term)),
  ];
}

function userMatches(user: AnyUser, term: string): boolean {
  const {username, nickname, firstName, lastName, email} = userFields(user);
  return matchesWordPrefix([username, nickname, `${firstName} ${lastName}`, email], term);
}

async function withPartnersFirst(database: Database, users: AnyUser[]): Promise<AnyUser[]> {
  const partners = await getUsersFromDMSorted(
    database,
    users.map(({id}) => id),
  );
  const others = users.filter((user) => !partners.some(({id}) => id === user.id));
  return [...partners, ...others].slice(0, MAX_USERS_PER_SECTION);
}

async function searchGroups(server: Server, scope: Scope, term: string): Promise<GroupModel[]> {
  if (!term || !(await isAllowed(server.database, scope, Permissions.USE_GROUP_MENTIONS))) {
    return [];
  }
  const {answer, stored} = await askForGroups(server, scope, term);
  return 'error' in answer ? stored.fetch() : answer;
}

/** Where groups decide who belongs to the channel or team, only those groups can be mentioned. */
async function askForGroups({serverUrl, database}: Server, {channelId = '', teamId}: Scope, term: string) {
  if ((await getChannelById(database, channelId))?.isGroupConstrained) {
    const answer = await fetchFilteredChannelGroups(serverUrl, term, channelId);
    return {answer, stored: queryGroupsByNameInChannel(database, term, channelId)};
  }
  if ((await getTeamById(database, teamId))?.isGroupConstrained) {
    const answer = await fetchFilteredTeamGroups(serverUrl, term, teamId);
    return {answer, stored: queryGroupsByNameInTeam(database, term, teamId)};
  }
  return {answer: await fetchGroupsForAutocomplete(serverUrl, term), stored: queryGroupsByName(database, term)};
}

async function isAllowed(database: Database, {channelId, isSearch}: Scope, permission: string): Promise<boolean> {
  if (!channelId || isSearch) {
    return false;
  }
  const [channel, user] = await Promise.all([getChannelById(database, channelId), getCurrentUser(database)]);
  return firstValueFrom(observePermissionForChannel(database, channel, user, permission, false));
}
