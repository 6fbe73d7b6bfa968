import {QX_TABLES} from '@/constants/database';
import type {FileModel} from '@/database/models/file';
import type {Editable} from '@/database/records/model';
import type {FileInfo} from '@/types/file';

import type {HandlerArgs} from './base';
import {setGiven} from './input';
import {hasDeleteTime, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {FILE} = QX_TABLES.SERVER;

export const FILES: RecordRules<typeof FILE, FileInfo> = {
  tableName: FILE,
  transformer: transformFileRecord,
  isDeleted: hasDeleteTime,
  skipUnchanged: true,
};

export class FileHandler extends ServerDataOperatorBase {
  handleFiles({files, prepareRecordsOnly}: HandlerArgs<'files', FileInfo>) {
    return this.handleRecords('handleFiles', {files}, prepareRecordsOnly, FILES);
  }
}

function transformFileRecord(row: Editable<FileModel>, file: FileInfo) {
  row.postId = file.post_id ?? '';
  row.name = file.name;
  row.extension = file.extension;
  row.size = file.size;
  row.mimeType = file.mime_type;
  // Where these are missing, the stored values stay: not every answer has them, and only this device knows `localPath`.
  setGiven(row, {
    width: file.width || null,
    height: file.height || null,
    imageThumbnail: file.mini_preview || null,
    localPath: file.localPath || null,
  });
}
