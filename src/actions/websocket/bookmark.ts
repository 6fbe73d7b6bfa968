import type {UpdatedBookmark} from '@/client/rest/bookmark';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import type {RawChannelBookmark} from '@/types/bookmark';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

/** Both events carry the bookmark. If it was deleted, its time of deletion is set. */
export function handleBookmarkAddedOrDeleted(serverUrl: string, event: WebSocketMessage) {
  return handleBookmarks(serverUrl, [parseField<RawChannelBookmark>(event, 'bookmark')]);
}

export function handleBookmarkEdited(serverUrl: string, event: WebSocketMessage) {
  const edit = parseField<UpdatedBookmark>(event, 'bookmarks');
  return handleBookmarks(serverUrl, [edit?.updated, edit?.deleted]);
}

export function handleBookmarkSorted(serverUrl: string, event: WebSocketMessage) {
  return handleBookmarks(serverUrl, parseField<RawChannelBookmark[]>(event, 'bookmarks') ?? []);
}

async function handleBookmarks(serverUrl: string, received: Array<RawChannelBookmark | undefined>) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const bookmarks = received.flatMap((bookmark) => bookmark ?? []);
  if (bookmarks.length > 0 && (await getMyChannel(database, bookmarks[0].channel_id))) {
    await operator.handleChannelBookmark({bookmarks, prepareRecordsOnly: false});
  }
}
