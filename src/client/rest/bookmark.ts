import {HEADER_CONNECTION_ID} from '@/constants/headers';
import type {RawChannelBookmark} from '@/types/bookmark';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import type {RequestGroupLabel} from './request_options';

/** The server may replace a bookmark instead of changing it; the old one is then `deleted`. */
export type UpdatedBookmark = {updated: RawChannelBookmark; deleted?: RawChannelBookmark};

export class ClientChannelBookmarks extends ClientBase {
  async getChannelBookmarksForChannel(
    channelId: string,
    since: number,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawChannelBookmark[]> {
    const query = buildQueryString({bookmarks_since: since});
    return this.getList(`${this.getChannelBookmarksRoute(channelId)}${query}`, {groupLabel});
  }

  async createChannelBookmark(
    channelId: string,
    bookmark: Partial<RawChannelBookmark>,
    connectionId?: string,
  ): Promise<RawChannelBookmark> {
    return this.post(this.getChannelBookmarksRoute(channelId), bookmark, fromConnection(connectionId));
  }

  async updateChannelBookmark(
    channelId: string,
    bookmark: Partial<RawChannelBookmark> & {id: string},
    connectionId?: string,
  ): Promise<UpdatedBookmark> {
    return this.patch(this.getChannelBookmarkRoute(channelId, bookmark.id), bookmark, fromConnection(connectionId));
  }

  async updateChannelBookmarkSortOrder(
    channelId: string,
    bookmarkId: string,
    sortOrder: number,
    connectionId?: string,
  ): Promise<RawChannelBookmark[]> {
    const path = `${this.getChannelBookmarkRoute(channelId, bookmarkId)}/sort_order`;
    return this.postForList(path, sortOrder, fromConnection(connectionId));
  }

  async deleteChannelBookmark(
    channelId: string,
    bookmarkId: string,
    connectionId?: string,
  ): Promise<RawChannelBookmark> {
    return this.delete(this.getChannelBookmarkRoute(channelId, bookmarkId), fromConnection(connectionId));
  }
}

function fromConnection(connectionId = '') {
  return {headers: {[HEADER_CONNECTION_ID]: connectionId}};
}
