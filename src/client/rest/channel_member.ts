import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {ChannelMemberCountByGroup, ChannelNotifyProps, RawChannelMembership} from '@/types/channel';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';
import {isList} from './shapes';

export class ClientChannelMembers extends ClientBase {
  async getAllMyChannelMembersFromAllTeams(
    page: number,
    perPage: number,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawChannelMembership[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getUserRoute('me')}/channel_members${query}`, {groupLabel});
  }

  async getMyChannelMembers(teamId: string, groupLabel?: RequestGroupLabel): Promise<RawChannelMembership[]> {
    return this.getList(`${this.getUserRoute('me')}/teams/${pathSegment(teamId)}/channels/members`, {
      groupLabel,
      shape: isList,
    });
  }

  async getMyChannelMember(channelId: string): Promise<RawChannelMembership> {
    return this.getChannelMember(channelId, 'me');
  }

  async getChannelMembers(channelId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<RawChannelMembership[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getChannelMembersRoute(channelId)}${query}`);
  }

  async getChannelMember(
    channelId: string,
    userId: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawChannelMembership> {
    return this.get(this.getChannelMemberRoute(channelId, userId), {groupLabel});
  }

  async getMemberInChannel(channelId: string, userId: string): Promise<RawChannelMembership> {
    return this.getChannelMember(channelId, userId);
  }

  async getChannelMembersByIds(channelId: string, userIds: readonly string[]): Promise<RawChannelMembership[]> {
    return this.lookUp(`${this.getChannelMembersRoute(channelId)}/ids`, userIds);
  }

  async getChannelMemberCountsByGroup(
    channelId: string,
    includeTimezones: boolean,
  ): Promise<ChannelMemberCountByGroup[]> {
    const query = buildQueryString({include_timezones: includeTimezones});
    return this.getList(`${this.getChannelRoute(channelId)}/member_counts_by_group${query}`);
  }

  async addToChannel(userId: string, channelId: string, postRootId = ''): Promise<RawChannelMembership> {
    const body = {user_id: userId, channel_id: channelId, post_root_id: postRootId};
    return this.post(this.getChannelMembersRoute(channelId), body);
  }

  async removeFromChannel(userId: string, channelId: string): Promise<StatusAnswer> {
    return this.delete(this.getChannelMemberRoute(channelId, userId));
  }

  async updateChannelNotifyProps(
    props: ChannelNotifyProps & {channel_id: string; user_id: string},
  ): Promise<StatusAnswer> {
    return this.put(`${this.getChannelMemberRoute(props.channel_id, props.user_id)}/notify_props`, props);
  }

  async updateChannelMemberSchemeRoles(
    channelId: string,
    userId: string,
    isSchemeUser: boolean,
    isSchemeAdmin: boolean,
  ): Promise<StatusAnswer> {
    const body = {scheme_user: isSchemeUser, scheme_admin: isSchemeAdmin};
    return this.put(`${this.getChannelMemberRoute(channelId, userId)}/schemeRoles`, body);
  }

  async setMyChannelAutotranslation(channelId: string, enabled: boolean): Promise<StatusAnswer> {
    return this.put(`${this.getChannelMemberRoute(channelId, 'me')}/autotranslation`, {
      autotranslation_disabled: !enabled,
    });
  }

  async viewMyChannel(
    channelId: string,
    previousChannelId?: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<StatusAnswer> {
    const body = {channel_id: channelId, prev_channel_id: previousChannelId, collapsed_threads_supported: true};
    return this.post(`${this.getChannelsRoute()}/members/me/view`, body, {groupLabel});
  }
}
