import {fetchProfiles, fetchProfilesInTeam, searchProfiles} from '@/actions/remote/user';
import {General} from '@/constants/general';

import type {CreateFilter} from './server_user_list';

/** With a team, only its members. */
export async function fetchPeople(serverUrl: string, page: number, teamId?: string) {
  const result = await (teamId
    ? fetchProfilesInTeam(serverUrl, teamId, page, General.PROFILE_CHUNK_SIZE, '', {active: true})
    : fetchProfiles(serverUrl, page, General.PROFILE_CHUNK_SIZE, {active: true}));
  return 'error' in result ? undefined : result.users;
}

export async function searchPeople(serverUrl: string, term: string, teamId?: string) {
  const options = {...(teamId && {team_id: teamId}), allow_inactive: false};
  const result = await searchProfiles(serverUrl, term.toLowerCase(), options);
  return 'error' in result ? undefined : result.data;
}

export function usernamesFirst(hiddenUserId?: string): CreateFilter {
  return (exactMatches, term) => (user) => {
    if (user.id === hiddenUserId) {
      return false;
    }
    const isExact = user.username.startsWith(term);
    if (isExact) {
      exactMatches.push(user);
    }
    return !isExact;
  };
}
