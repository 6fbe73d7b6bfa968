import type {RawCategory} from '@/types/category';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawPreference} from '@/types/preference';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import type {RawUser} from '@/types/user';

/** As the server sends it: a team that the user has left may be among them, with an ended membership. */
export type TeamData = {teams: RawTeam[]; memberships: RawTeamMembership[]};

/** The user's channels in one team, and their direct and group conversations. */
export type ChannelData = {channels: RawChannel[]; memberships: RawChannelMembership[]; categories?: RawCategory[]};

export type SyncData = {
  teamData: TeamData;
  /** Absent when the request failed, which must never be taken for "the user has no channels". */
  chData?: ChannelData;
  preferences: RawPreference[];
  user: RawUser;
  isCRTEnabled: boolean;
};

export function joinedTeams({teams, memberships}: TeamData): RawTeam[] {
  const joinedIds = new Set(memberships.filter(({delete_at}) => !delete_at).map(({team_id}) => team_id));
  return teams.filter(({id, delete_at}) => !delete_at && joinedIds.has(id));
}

export function onlyTeam({teams, memberships}: TeamData, teamId: string): TeamData {
  return {
    teams: teams.filter(({id}) => id === teamId),
    memberships: memberships.filter((membership) => membership.team_id === teamId),
  };
}
