import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawChannel, RemoteCluster} from '@/types/channel';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import {pathSegment} from './path_segment';

type RemoteClusterFilter = {excludePlugins?: boolean; notInChannel?: string; onlyConfirmed?: boolean};

export class ClientSharedChannels extends ClientBase {
  async getSharedChannels(teamId: string, page = 0, perPage = PER_PAGE_DEFAULT): Promise<RawChannel[]> {
    const query = buildQueryString({page, per_page: perPage});
    return this.getList(`${this.getSharedChannelsRoute()}/${pathSegment(teamId)}${query}`);
  }

  async getRemoteClusters({excludePlugins, notInChannel, onlyConfirmed}: RemoteClusterFilter = {}): Promise<
    RemoteCluster[]
  > {
    const query = buildQueryString({
      exclude_plugins: excludePlugins,
      not_in_channel: notInChannel,
      only_confirmed: onlyConfirmed,
    });
    return this.getList(this.getRemoteClustersRoute() + (query === '?' ? '' : query));
  }

  async getChannelSharedRemotes(channelId: string): Promise<RemoteCluster[]> {
    return this.getList(this.getChannelRemotesRoute(channelId));
  }

  async shareChannelWithRemote(channelId: string, remoteId: string): Promise<StatusAnswer> {
    return this.post(`${this.getRemoteClusterChannelRoute(remoteId, channelId)}/invite`);
  }

  async unshareChannelFromRemote(channelId: string, remoteId: string): Promise<StatusAnswer> {
    return this.post(`${this.getRemoteClusterChannelRoute(remoteId, channelId)}/uninvite`);
  }
}
