/*
 * Stores the bookmarks of channels and turns a stored row back into the server's form. The row
 * holds every value that this form needs, so the conversion is synchronous and fetches nothing,
 * not even the file.
 */
import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import type {RawChannelBookmark} from '@/types/bookmark';

const {CHANNEL, CHANNEL_BOOKMARK, FILE} = QX_TABLES.SERVER;

const ChannelBookmarkSchema = tableSchema(CHANNEL_BOOKMARK, {
  createAt: number,
  updateAt: number,
  deleteAt: number,
  channelId: string.indexed,
  ownerId: string,
  fileId: string.optional,
  displayName: string,
  sortOrder: number,
  linkUrl: string.optional,
  imageUrl: string.optional,
  emoji: string.optional,
  type: string.of<RawChannelBookmark['type']>(),
  /** The bookmark that this one was copied from. */
  originalId: string.optional,
  parentId: string.optional,
});

/** A link or file in the bar under a channel's header. */
export class ChannelBookmarkModel extends model(ChannelBookmarkSchema) {
  /**
   * The bookmark holds the file's id here, the reverse of a post, whose files hold the post's id
   * in `postId`.
   */
  static associations = {[CHANNEL]: belongsTo('channelId'), [FILE]: belongsTo('fileId')};

  get file() {
    return this.related(FILE);
  }

  /**
   * Optional columns that are null become undefined, which `JSON.stringify` leaves out of the
   * text. An empty string stays as it is, since `??` replaces only null and undefined: a null
   * `emoji` goes, an empty one is sent.
   */
  toApi(): RawChannelBookmark {
    return {
      id: this.id,
      create_at: this.createAt,
      update_at: this.updateAt,
      delete_at: this.deleteAt,
      channel_id: this.channelId,
      owner_id: this.ownerId,
      file_id: this.fileId ?? undefined,
      display_name: this.displayName,
      sort_order: this.sortOrder,
      link_url: this.linkUrl ?? undefined,
      image_url: this.imageUrl ?? undefined,
      emoji: this.emoji ?? undefined,
      type: this.type,
      original_id: this.originalId ?? undefined,
      parent_id: this.parentId ?? undefined,
    };
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [CHANNEL_BOOKMARK]: ChannelBookmarkModel;
  }
}
