import {HEADER_CONNECTION_ID} from '@/constants/headers';
import type {RawScheduledPost, ScheduledPostsOfTeam} from '@/types/scheduled_post';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';
import {hasId} from './shapes';

export class ClientScheduledPost extends ClientBase {
  async getScheduledPostsForTeam(
    teamId: string,
    includeDirectChannels = false,
    groupLabel?: RequestGroupLabel,
  ): Promise<ScheduledPostsOfTeam> {
    const query = buildQueryString({includeDirectChannels});
    const path = `${this.getTeamAndDirectChannelScheduledPostsRoute()}/team/${pathSegment(teamId)}${query}`;
    return this.get(path, {groupLabel});
  }

  async createScheduledPost(post: Partial<RawScheduledPost>, connectionId?: string): Promise<RawScheduledPost> {
    return this.post(this.getScheduledPostRoute(), post, {
      ...fromConnection(connectionId),
      mayWait: true,
      shape: hasId,
    });
  }

  async updateScheduledPost(
    post: Partial<RawScheduledPost> & {id: string},
    connectionId?: string,
  ): Promise<RawScheduledPost> {
    const path = `${this.getScheduledPostRoute()}/${pathSegment(post.id)}`;
    return this.put(path, post, {...fromConnection(connectionId), shape: hasId});
  }

  async deleteScheduledPost(scheduledPostId: string, connectionId?: string): Promise<RawScheduledPost> {
    return this.delete(`${this.getScheduledPostRoute()}/${pathSegment(scheduledPostId)}`, fromConnection(connectionId));
  }
}

function fromConnection(connectionId?: string) {
  return connectionId ? {headers: {[HEADER_CONNECTION_ID]: connectionId}} : {};
}
