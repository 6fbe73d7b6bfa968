import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawThread, ThreadList} from '@/types/thread';
import {buildQueryString} from '@/utils/query_string';
import {isMinimumServerVersion} from '@/utils/server_version';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';

export type ThreadsPageOptions = {
  before?: string;
  after?: string;
  perPage?: number;
  deleted?: boolean;
  unread?: boolean;
  since?: number;
  excludeDirect?: boolean;
};

type ThreadsFilter = ThreadsPageOptions & {totalsOnly?: boolean; serverVersion?: string};

export class ClientThreads extends ClientBase {
  async getThreads(
    userId: string,
    teamId: string,
    {
      before = '',
      after = '',
      perPage = PER_PAGE_DEFAULT,
      deleted = false,
      unread = false,
      since = 0,
      totalsOnly = false,
      serverVersion = '',
      excludeDirect = false,
    }: ThreadsFilter = {},
    groupLabel?: RequestGroupLabel,
  ): Promise<ThreadList> {
    const pageSize = isMinimumServerVersion(serverVersion, 6, 0) ? {per_page: perPage} : {pageSize: perPage};
    const query = buildQueryString({
      extended: true,
      before,
      after,
      deleted,
      unread,
      since,
      totalsOnly,
      excludeDirect,
      ...pageSize,
    });
    return this.get(`${this.getThreadsRoute(userId, teamId)}${query}`, {groupLabel});
  }

  async getThread(userId: string, teamId: string, threadId: string, extended = true): Promise<RawThread> {
    return this.get(`${this.getThreadRoute(userId, teamId, threadId)}${buildQueryString({extended})}`);
  }

  async markThreadAsRead(userId: string, teamId: string, threadId: string, timestamp: number): Promise<RawThread> {
    return this.put(`${this.getThreadRoute(userId, teamId, threadId)}/read/${pathSegment(timestamp)}`, {});
  }

  async markThreadAsUnread(userId: string, teamId: string, threadId: string, postId: string): Promise<RawThread> {
    return this.post(`${this.getThreadRoute(userId, teamId, threadId)}/set_unread/${pathSegment(postId)}`);
  }

  async updateTeamThreadsAsRead(userId: string, teamId: string): Promise<StatusAnswer> {
    return this.put(`${this.getThreadsRoute(userId, teamId)}/read`, {});
  }

  async updateThreadFollow(
    userId: string,
    teamId: string,
    threadId: string,
    following: boolean,
  ): Promise<StatusAnswer> {
    const path = `${this.getThreadRoute(userId, teamId, threadId)}/following`;
    return this.doFetch(path, {method: following ? 'put' : 'delete', body: {}});
  }
}
