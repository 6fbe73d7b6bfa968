import {General} from '@/constants/general';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawUser, UserAutocomplete} from '@/types/user';
import {safeArrayCast} from '@/utils/json';
import {buildQueryString, type QueryParameters} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';
import {hasId} from './shapes';

export class ClientUsers extends ClientBase {
  async getMe(groupLabel?: RequestGroupLabel): Promise<RawUser> {
    return this.get(this.getUserRoute('me'), {groupLabel, shape: hasId});
  }

  async getUser(userId: string): Promise<RawUser> {
    return this.get(this.getUserRoute(userId));
  }

  async getUserByUsername(username: string): Promise<RawUser> {
    return this.get(`${this.getUsersRoute()}/username/${pathSegment(username)}`);
  }

  async getUserByEmail(email: string): Promise<RawUser> {
    return this.get(`${this.getUsersRoute()}/email/${pathSegment(email)}`);
  }

  /** The ids of those who share a channel with the current user. */
  async getKnownUsers(): Promise<string[]> {
    return this.getList(`${this.getUsersRoute()}/known`);
  }

  async createUser(user: Partial<RawUser> & {password?: string}, token?: string, inviteId?: string): Promise<RawUser> {
    const query = buildQueryString({...(token && {t: token}), ...(inviteId && {iid: inviteId})});
    return this.post(`${this.getUsersRoute()}${query}`, user);
  }

  async patchMe(patch: Partial<RawUser>, groupLabel?: RequestGroupLabel): Promise<RawUser> {
    return this.put(`${this.getUserRoute('me')}/patch`, patch, {groupLabel});
  }

  async patchUser(patch: Partial<RawUser> & {id: string}): Promise<RawUser> {
    return this.put(`${this.getUserRoute(patch.id)}/patch`, patch);
  }

  async updateUser(user: RawUser): Promise<RawUser> {
    return this.put(this.getUserRoute(user.id), user);
  }

  async demoteUserToGuest(userId: string): Promise<StatusAnswer> {
    return this.post(`${this.getUserRoute(userId)}/demote`);
  }

  async setDefaultProfileImage(userId: string): Promise<StatusAnswer> {
    return this.delete(`${this.getUserRoute(userId)}/image`);
  }

  getProfilePictureUrl(userId: string, lastPictureUpdate?: number): string {
    return `${this.getUserRoute(userId)}/image${lastPictureUpdate ? `?_=${lastPictureUpdate}` : ''}`;
  }

  getDefaultProfilePictureUrl(userId: string): string {
    return `${this.getUserRoute(userId)}/image/default`;
  }

  async getProfiles(page = 0, perPage = PER_PAGE_DEFAULT, options: QueryParameters = {}): Promise<RawUser[]> {
    return this.listUsers({page, per_page: perPage, ...options});
  }

  async getProfilesInTeam(
    teamId: string,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    sort = '',
    options: QueryParameters = {},
  ): Promise<RawUser[]> {
    return this.listUsers({...options, in_team: teamId, page, per_page: perPage, sort});
  }

  async getProfilesNotInTeam(
    teamId: string,
    groupConstrained: boolean,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
  ): Promise<RawUser[]> {
    return this.listUsers({
      not_in_team: teamId,
      page,
      per_page: perPage,
      group_constrained: groupConstrained || undefined,
    });
  }

  async getProfilesWithoutTeam(
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    options: QueryParameters = {},
  ): Promise<RawUser[]> {
    return this.listUsers({...options, without_team: 1, page, per_page: perPage});
  }

  async getProfilesInChannel(
    channelId: string,
    options?: QueryParameters,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawUser[]> {
    return this.listUsers({in_channel: channelId, ...options}, groupLabel);
  }

  async getProfilesNotInChannel(
    teamId: string,
    channelId: string,
    groupConstrained: boolean,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
  ): Promise<RawUser[]> {
    return this.listUsers({
      in_team: teamId,
      not_in_channel: channelId,
      page,
      per_page: perPage,
      group_constrained: groupConstrained || undefined,
    });
  }

  async getProfilesByIds(
    userIds: readonly string[],
    options: {since?: number} = {},
    groupLabel?: RequestGroupLabel,
  ): Promise<RawUser[]> {
    return this.lookUp(`${this.getUsersRoute()}/ids${buildQueryString(options)}`, userIds, {groupLabel});
  }

  async getProfilesByUsernames(usernames: readonly string[], groupLabel?: RequestGroupLabel): Promise<RawUser[]> {
    return this.lookUp(`${this.getUsersRoute()}/usernames`, usernames, {groupLabel});
  }

  /** By channel id. */
  async getProfilesInGroupChannels(
    channelIds: readonly string[],
    groupLabel?: RequestGroupLabel,
  ): Promise<Record<string, RawUser[] | null>> {
    return this.post(`${this.getUsersRoute()}/group_channels`, channelIds, {onlyReads: true, groupLabel});
  }

  async autocompleteUsers(
    name: string,
    teamId?: string,
    channelId?: string,
    options: {limit?: number} = {limit: General.AUTOCOMPLETE_LIMIT_DEFAULT},
  ): Promise<UserAutocomplete> {
    const query = buildQueryString({
      in_team: teamId,
      name,
      in_channel: channelId || undefined,
      limit: options.limit || undefined,
    });
    const found = await this.get<UserAutocomplete>(`${this.getUsersRoute()}/autocomplete${query}`);
    return {...found, users: safeArrayCast(found.users)};
  }

  async searchUsers(term: string, options?: QueryParameters): Promise<RawUser[]> {
    return this.lookUp(`${this.getUsersRoute()}/search`, {term, ...options});
  }

  private async listUsers(parameters: QueryParameters, groupLabel?: RequestGroupLabel): Promise<RawUser[]> {
    return this.getList(`${this.getUsersRoute()}${buildQueryString(parameters)}`, {groupLabel});
  }
}
