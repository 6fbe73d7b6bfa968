import {QX_TABLES} from '@/constants/database';
import {boolean, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import type {FileInfo} from '@/types/file';

const {FILE, POST} = QX_TABLES.SERVER;

const FileSchema = tableSchema(FILE, {
  postId: string.indexed,
  name: string,
  extension: string,
  size: number,
  mimeType: string,
  width: number,
  height: number,
  /** The server's `mini_preview`. */
  imageThumbnail: string,
  /** Where the copy on this device lies. */
  localPath: string.optional,
  /** Locked on this device after the last wrong password. */
  isBlocked: boolean,
});

/** A file of a post or a bookmark. */
export class FileModel extends model(FileSchema) {
  static associations = {[POST]: belongsTo('postId')};

  toFileInfo(authorId: string): FileInfo {
    return {
      id: this.id,
      post_id: this.postId,
      user_id: authorId,
      name: this.name,
      extension: this.extension,
      size: this.size,
      mime_type: this.mimeType,
      width: this.width,
      height: this.height,
      has_preview_image: this.width > 0,
      mini_preview: this.imageThumbnail,
      localPath: this.localPath ?? undefined,
    };
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [FILE]: FileModel;
  }
}
