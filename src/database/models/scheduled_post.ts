import {QX_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import type {DraftMetadata} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import type {RawScheduledPost} from '@/types/scheduled_post';

import {listOf, recordOrNull} from './sanitisers';

const {CHANNEL, POST, SCHEDULED_POST} = QX_TABLES.SERVER;

const ScheduledPostSchema = tableSchema(SCHEDULED_POST, {
  channelId: string.indexed,
  message: string,
  files: json(listOf<FileInfo>),
  rootId: string.indexed,
  metadata: json(recordOrNull<DraftMetadata>).optional,
  createAt: number,
  updateAt: number,
  scheduledAt: number,
  processedAt: number,
  /** Why it could not be sent; empty while nothing has gone wrong. */
  errorCode: string,
  type: string.optional,
});

/** A message that the server will send later. */
export class ScheduledPostModel extends model(ScheduledPostSchema) {
  static associations = {[CHANNEL]: belongsTo('channelId'), [POST]: belongsTo('rootId')};

  toApi(userId: string): RawScheduledPost {
    const priority = this.metadata?.priority;
    return {
      id: this.id,
      channel_id: this.channelId,
      root_id: this.rootId,
      user_id: userId,
      message: this.message,
      files: this.files,
      metadata: this.metadata ?? {},
      create_at: this.createAt,
      update_at: this.updateAt,
      scheduled_at: this.scheduledAt,
      processed_at: this.processedAt,
      error_code: this.errorCode,
      ...(priority && {priority}),
      ...(this.type && {type: this.type}),
    };
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [SCHEDULED_POST]: ScheduledPostModel;
  }
}
