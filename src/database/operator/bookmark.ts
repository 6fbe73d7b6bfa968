/*
 * Stores channel bookmarks together with the files attached to them. The bookmarks are prepared
 * first, and the files of those that changed follow, so both end up in one list of changes that
 * `finish` writes or returns.
 */
import {QX_TABLES} from '@/constants/database';
import type {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawChannelBookmark} from '@/types/bookmark';

import type {HandlerArgs} from './base';
import {FILES} from './file';
import {received} from './input';
import {collectModels} from './models';
import {hasDeleteTime, prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {CHANNEL_BOOKMARK} = QX_TABLES.SERVER;

const BOOKMARKS: RecordRules<typeof CHANNEL_BOOKMARK, RawChannelBookmark> = {
  tableName: CHANNEL_BOOKMARK,
  transformer: transformChannelBookmarkRecord,
  isDeleted: hasDeleteTime,
  // The position is compared on its own: a bookmark that moves from 1 to 2 with the same
  // `update_at` is still written.
  shouldUpdate: (stored, bookmark) =>
    stored.updateAt !== bookmark.update_at || stored.sortOrder !== bookmark.sort_order,
};

export class BookmarkHandler extends ServerDataOperatorBase {
  handleChannelBookmark({bookmarks, prepareRecordsOnly}: HandlerArgs<'bookmarks', RawChannelBookmark>) {
    const raws = received('handleChannelBookmark', {bookmarks});
    return this.finish('handleChannelBookmark', prepareRecordsOnly, prepareBookmarks(this.database, raws));
  }
}

/** The file of a bookmark is stored, changed and deleted with it. */
async function prepareBookmarks(database: Database, bookmarks: readonly RawChannelBookmark[]) {
  // The result is awaited because it decides which files are looked at.
  const changed = await prepareRecords(database, BOOKMARKS, bookmarks);
  const changedIds = new Set(changed.map(({id}) => id));
  // The file of an unchanged bookmark is skipped, even if the file itself differs. A bookmark
  // deleted at 5 passes the 5 on to its file, which is then deleted as well; with 0 the file keeps
  // its own delete time.
  const files = bookmarks.flatMap(({id, file, delete_at}) =>
    file && changedIds.has(id) ? {...file, delete_at: delete_at || file.delete_at} : [],
  );
  return collectModels(database, [changed, prepareRecords(database, FILES, files)]);
}

function transformChannelBookmarkRecord(row: Editable<ChannelBookmarkModel>, bookmark: RawChannelBookmark) {
  row.createAt = bookmark.create_at;
  row.updateAt = bookmark.update_at;
  row.deleteAt = bookmark.delete_at;
  row.channelId = bookmark.channel_id;
  row.ownerId = bookmark.owner_id;
  // Missing optional fields are stored as null, so a bookmark that no longer has a file loses the
  // old reference.
  row.fileId = bookmark.file_id ?? null;
  row.displayName = bookmark.display_name;
  row.sortOrder = bookmark.sort_order;
  row.linkUrl = bookmark.link_url ?? null;
  row.imageUrl = bookmark.image_url ?? null;
  row.emoji = bookmark.emoji ?? null;
  row.type = bookmark.type;
  row.originalId = bookmark.original_id ?? null;
  row.parentId = bookmark.parent_id ?? null;
}
