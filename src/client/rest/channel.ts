import {General} from '@/constants/general';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {ChannelStats, RawChannel} from '@/types/channel';
import type {RawTeam} from '@/types/team';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';
import {isList} from './shapes';

type MyChannelsFilter = {includeDeleted?: boolean; lastDeleteAt?: number; groupLabel?: RequestGroupLabel};

export class ClientChannels extends ClientBase {
  async getAllChannels(
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    notAssociatedToGroup = '',
    excludeDefaultChannels = false,
    includeTotalCount = false,
  ): Promise<RawChannel[] | {channels: RawChannel[]; total_count: number}> {
    const query = buildQueryString({
      page,
      per_page: perPage,
      not_associated_to_group: notAssociatedToGroup,
      exclude_default_channels: excludeDefaultChannels,
      include_total_count: includeTotalCount,
    });
    return this.get(`${this.getChannelsRoute()}${query}`);
  }

  async getAllChannelsFromAllTeams(
    lastDeleteAt: number,
    includeDeleted: boolean,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawChannel[]> {
    const query = buildQueryString({last_delete_at: lastDeleteAt, include_deleted: includeDeleted});
    return this.getList(`${this.getUserRoute('me')}/channels${query}`, {groupLabel});
  }

  async getMyChannels(
    teamId: string,
    {includeDeleted = false, lastDeleteAt = 0, groupLabel}: MyChannelsFilter = {},
  ): Promise<RawChannel[]> {
    const query = buildQueryString({include_deleted: includeDeleted, last_delete_at: lastDeleteAt});
    return this.getList(`${this.getUserRoute('me')}/teams/${pathSegment(teamId)}/channels${query}`, {
      groupLabel,
      shape: isList,
    });
  }

  async getChannel(channelId: string, groupLabel?: RequestGroupLabel): Promise<RawChannel> {
    return this.get(this.getChannelRoute(channelId), {groupLabel});
  }

  async getChannelByName(teamId: string, channelName: string, {includeDeleted = false} = {}): Promise<RawChannel> {
    const query = buildQueryString({include_deleted: includeDeleted});
    return this.get(`${this.getTeamRoute(teamId)}/channels/name/${pathSegment(channelName)}${query}`);
  }

  async getChannelByNameAndTeamName(
    teamName: string,
    channelName: string,
    includeDeleted = false,
  ): Promise<RawChannel> {
    const query = buildQueryString({include_deleted: includeDeleted});
    return this.get(`${this.getTeamNameRoute(teamName)}/channels/name/${pathSegment(channelName)}${query}`);
  }

  async getChannels(teamId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<RawChannel[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getTeamRoute(teamId)}/channels${query}`);
  }

  async getArchivedChannels(teamId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<RawChannel[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getTeamRoute(teamId)}/channels/deleted${query}`);
  }

  async getChannelStats(channelId: string, groupLabel?: RequestGroupLabel): Promise<ChannelStats> {
    return this.get(`${this.getChannelRoute(channelId)}/stats`, {groupLabel});
  }

  async getChannelTimezones(channelId: string): Promise<string[]> {
    return this.getList(`${this.getChannelRoute(channelId)}/timezones`);
  }

  /** The values that a member must have, by attribute. */
  async getChannelAccessControlAttributes(channelId: string): Promise<Record<string, string[]> | null> {
    return this.get(`${this.getChannelRoute(channelId)}/access_control/attributes`);
  }

  async getGroupMessageMembersCommonTeams(channelId: string): Promise<RawTeam[]> {
    return this.getList(`${this.getChannelRoute(channelId)}/common_teams`);
  }

  async createChannel(channel: Partial<RawChannel>): Promise<RawChannel> {
    return this.post(this.getChannelsRoute(), channel);
  }

  async createDirectChannel(userIds: readonly string[]): Promise<RawChannel> {
    return this.post(`${this.getChannelsRoute()}/direct`, userIds);
  }

  /** `userIds` includes the current user. */
  async createGroupChannel(userIds: readonly string[]): Promise<RawChannel> {
    return this.post(`${this.getChannelsRoute()}/group`, userIds);
  }

  /** Archives the channel. */
  async deleteChannel(channelId: string): Promise<StatusAnswer> {
    return this.delete(this.getChannelRoute(channelId));
  }

  async unarchiveChannel(channelId: string): Promise<RawChannel> {
    return this.post(`${this.getChannelRoute(channelId)}/restore`);
  }

  async updateChannel(channel: RawChannel): Promise<RawChannel> {
    return this.put(this.getChannelRoute(channel.id), channel);
  }

  async updateChannelPrivacy(channelId: string, privacy: 'O' | 'P'): Promise<RawChannel> {
    return this.put(`${this.getChannelRoute(channelId)}/privacy`, {privacy});
  }

  async convertChannelToPrivate(channelId: string): Promise<RawChannel> {
    return this.updateChannelPrivacy(channelId, General.PRIVATE_CHANNEL);
  }

  async patchChannel(channelId: string, patch: Partial<RawChannel>): Promise<RawChannel> {
    return this.put(`${this.getChannelRoute(channelId)}/patch`, patch);
  }

  async setChannelAutotranslation(channelId: string, autotranslation: boolean): Promise<RawChannel> {
    return this.patchChannel(channelId, {autotranslation});
  }

  async convertGroupMessageToPrivateChannel(
    channelId: string,
    teamId: string,
    displayName: string,
    name: string,
  ): Promise<RawChannel> {
    const query = buildQueryString({'team-id': teamId});
    const body = {channel_id: channelId, team_id: teamId, display_name: displayName, name};
    return this.post(`${this.getChannelRoute(channelId)}/convert_to_channel${query}`, body);
  }

  async autocompleteChannels(teamId: string, name: string): Promise<RawChannel[]> {
    return this.getList(`${this.getTeamRoute(teamId)}/channels/autocomplete${buildQueryString({name})}`);
  }

  async autocompleteChannelsForSearch(teamId: string, name: string): Promise<RawChannel[]> {
    return this.getList(`${this.getTeamRoute(teamId)}/channels/search_autocomplete${buildQueryString({name})}`);
  }

  async searchChannels(teamId: string, term: string): Promise<RawChannel[]> {
    return this.lookUp(`${this.getTeamRoute(teamId)}/channels/search`, {term});
  }

  async searchArchivedChannels(teamId: string, term: string): Promise<RawChannel[]> {
    return this.lookUp(`${this.getTeamRoute(teamId)}/channels/search_archived`, {term});
  }

  async searchAllChannels(term: string, teamIds: readonly string[], deleted = false): Promise<RawChannel[]> {
    const query = buildQueryString({include_deleted: false, system_console: false, exclude_default_channels: false});
    return this.lookUp(`${this.getChannelsRoute()}/search${query}`, {
      term,
      team_ids: teamIds,
      deleted,
      exclude_default_channels: true,
      exclude_group_constrained: true,
      public: true,
      private: false,
    });
  }
}
