import {QX_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import type {DraftMetadata} from '@/types/draft';
import type {FileInfo} from '@/types/file';

import {listOf, recordOrNull} from './sanitisers';

const {CHANNEL, DRAFT, POST} = QX_TABLES.SERVER;

const DraftSchema = tableSchema(DRAFT, {
  channelId: string.indexed,
  message: string,
  /** Empty for a draft in the channel itself. */
  rootId: string.indexed,
  files: json(listOf<FileInfo>),
  metadata: json(recordOrNull<DraftMetadata>).optional,
  updateAt: number,
  type: string.optional,
});

/** An unsent message; at most one for each channel and each thread. */
export class DraftModel extends model(DraftSchema) {
  static associations = {[CHANNEL]: belongsTo('channelId'), [POST]: belongsTo('rootId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [DRAFT]: DraftModel;
  }
}
