import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';

import {findOrNothing} from './find';

const {CHANNEL_BOOKMARK} = QX_TABLES.SERVER;

export function queryBookmarks(database: Database, channelId: string) {
  return database.table(CHANNEL_BOOKMARK).where({channelId, deleteAt: 0}).sortBy('sortOrder');
}

export function observeBookmarks(database: Database, channelId: string) {
  return queryBookmarks(database, channelId).observe(['updateAt', 'sortOrder']);
}

export function getChannelBookmarkById(database: Database, bookmarkId: string) {
  return findOrNothing(database, CHANNEL_BOOKMARK, bookmarkId);
}

/** The first moment of which nothing is stored about the channel's bookmarks; 0 when it has none. */
export async function getBookmarksSince(database: Database, channelId: string): Promise<number> {
  const bookmarks = await database.table(CHANNEL_BOOKMARK).where({channelId}).fetch();
  return Math.max(0, ...bookmarks.map(({createAt, updateAt, deleteAt}) => Math.max(createAt, updateAt, deleteAt) + 1));
}
