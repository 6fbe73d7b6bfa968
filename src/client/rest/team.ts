import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawTeam, RawTeamMembership, TeamInviteOutcome, TeamMemberOutcome} from '@/types/team';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import type {RequestGroupLabel} from './request_options';
import {isList} from './shapes';

/** The "graceful" requests return one outcome for each person, instead of failing as a whole. */
export class ClientTeams extends ClientBase {
  async getTeams(
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    includeTotalCount = false,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawTeam[]> {
    const query = buildQueryString({page, per_page: perPage, include_total_count: includeTotalCount});
    return this.getList(`${this.getTeamsRoute()}${query}`, {groupLabel});
  }

  async getTeam(teamId: string, groupLabel?: RequestGroupLabel): Promise<RawTeam> {
    return this.get(this.getTeamRoute(teamId), {groupLabel});
  }

  async getTeamByName(teamName: string): Promise<RawTeam> {
    return this.get(this.getTeamNameRoute(teamName));
  }

  async getMyTeams(groupLabel?: RequestGroupLabel): Promise<RawTeam[]> {
    return this.getList(`${this.getUserRoute('me')}/teams`, {groupLabel, shape: isList});
  }

  async getTeamsForUser(userId: string): Promise<RawTeam[]> {
    return this.getList(`${this.getUserRoute(userId)}/teams`);
  }

  async getTeamStats(
    teamId: string,
  ): Promise<{team_id: string; total_member_count: number; active_member_count: number}> {
    return this.get(`${this.getTeamRoute(teamId)}/stats`);
  }

  getTeamIconUrl(teamId: string, lastIconUpdate?: number): string {
    return `${this.getTeamRoute(teamId)}/image${lastIconUpdate ? `?_=${lastIconUpdate}` : ''}`;
  }

  async createTeam(team: Partial<RawTeam>): Promise<RawTeam> {
    return this.post(this.getTeamsRoute(), team);
  }

  async updateTeam(team: RawTeam): Promise<RawTeam> {
    return this.put(this.getTeamRoute(team.id), team);
  }

  async patchTeam(patch: Partial<RawTeam> & {id: string}): Promise<RawTeam> {
    return this.put(`${this.getTeamRoute(patch.id)}/patch`, patch);
  }

  async deleteTeam(teamId: string): Promise<StatusAnswer> {
    return this.delete(this.getTeamRoute(teamId));
  }

  async getMyTeamMembers(groupLabel?: RequestGroupLabel): Promise<RawTeamMembership[]> {
    return this.getList(`${this.getUserRoute('me')}/teams/members`, {groupLabel, shape: isList});
  }

  async getTeamMembers(teamId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<RawTeamMembership[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getTeamMembersRoute(teamId)}${query}`);
  }

  async getTeamMember(teamId: string, userId: string, groupLabel?: RequestGroupLabel): Promise<RawTeamMembership> {
    return this.get(this.getTeamMemberRoute(teamId, userId), {groupLabel});
  }

  async getTeamMembersByIds(teamId: string, userIds: readonly string[]): Promise<RawTeamMembership[]> {
    return this.lookUp(`${this.getTeamMembersRoute(teamId)}/ids`, userIds);
  }

  async addToTeam(teamId: string, userId: string): Promise<RawTeamMembership> {
    return this.post(this.getTeamMembersRoute(teamId), {user_id: userId, team_id: teamId});
  }

  async joinTeam(inviteId: string): Promise<RawTeamMembership> {
    return this.post(`${this.getTeamsRoute()}/members/invite${buildQueryString({invite_id: inviteId})}`);
  }

  async removeFromTeam(teamId: string, userId: string): Promise<StatusAnswer> {
    return this.delete(this.getTeamMemberRoute(teamId, userId));
  }

  async addUsersToTeamGracefully(teamId: string, userIds: readonly string[]): Promise<TeamMemberOutcome[]> {
    const members = userIds.map((userId) => ({team_id: teamId, user_id: userId}));
    return this.postForList(`${this.getTeamMembersRoute(teamId)}/batch?graceful=true`, members);
  }

  async sendEmailInvitesToTeamGracefully(teamId: string, emails: readonly string[]): Promise<TeamInviteOutcome[]> {
    return this.postForList(`${this.getTeamRoute(teamId)}/invite/email?graceful=true`, emails);
  }

  async sendGuestEmailInvitesToTeamGracefully(
    teamId: string,
    emails: readonly string[],
    channelIds: readonly string[],
    message = '',
    guestMagicLink = false,
  ): Promise<TeamInviteOutcome[]> {
    const query = buildQueryString({graceful: true, guest_magic_link: guestMagicLink || undefined});
    return this.postForList(`${this.getTeamRoute(teamId)}/invite-guests/email${query}`, {
      message,
      emails,
      channels: channelIds,
    });
  }
}
