import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawGroup} from '@/types/group';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import type {RequestGroupLabel} from './request_options';

type GroupFilter = {
  query?: string;
  filterAllowReference?: boolean;
  page?: number;
  perPage?: number;
  since?: number;
  includeMemberCount?: boolean;
};

export class ClientGroups extends ClientBase {
  async getGroups(filter: GroupFilter = {}): Promise<RawGroup[]> {
    const query = buildQueryString({
      q: filter.query ?? '',
      filter_allow_reference: filter.filterAllowReference ?? true,
      page: filter.page ?? 0,
      per_page: filter.perPage ?? PER_PAGE_DEFAULT,
      since: filter.since ?? 0,
      include_member_count: filter.includeMemberCount ?? false,
    });
    return this.getList(`${this.urlVersion}/groups${query}`);
  }

  async getAllGroupsAssociatedToChannel(
    channelId: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<{groups: RawGroup[] | null}> {
    const query = buildQueryString({
      paginate: false,
      filter_allow_reference: false,
      include_member_count: true,
    });
    return this.get(`${this.getChannelRoute(channelId)}/groups${query}`, {groupLabel});
  }

  async getAllGroupsAssociatedToTeam(teamId: string): Promise<{groups: RawGroup[] | null}> {
    const query = buildQueryString({paginate: false, filter_allow_reference: false});
    return this.get(`${this.getTeamRoute(teamId)}/groups${query}`);
  }

  async getAllGroupsAssociatedToMembership(userId: string, groupLabel?: RequestGroupLabel): Promise<RawGroup[]> {
    const query = buildQueryString({paginate: false, filter_allow_reference: false});
    return this.getList(`${this.getUserRoute(userId)}/groups${query}`, {groupLabel});
  }
}
