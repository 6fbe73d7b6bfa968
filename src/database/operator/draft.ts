import {QX_TABLES} from '@/constants/database';
import type {DraftModel} from '@/database/models/draft';
import {oneOf} from '@/database/records/conditions';
import type {Editable} from '@/database/records/model';
import type {RawDraft} from '@/types/draft';

import type {HandlerArgs} from './base';
import {received} from './input';
import {buildDraftKey} from './keys';
import {type KeyedRecordRules, prepareKeyedRecords} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {DRAFT} = QX_TABLES.SERVER;

const DRAFTS: KeyedRecordRules<typeof DRAFT, RawDraft> = {
  tableName: DRAFT,
  buildKey: buildDraftKey,
  transformer: transformDraftRecord,
};

export class DraftHandler extends ServerDataOperatorBase {
  /** A draft replaces the stored one of its channel and root as a whole. */
  async handleDraft({drafts, prepareRecordsOnly}: HandlerArgs<'drafts', RawDraft>) {
    const raws = received('handleDraft', {drafts});
    const stored = await this.database
      .table(DRAFT)
      .where({channelId: oneOf(raws.map((draft) => draft.channel_id))})
      .fetch();
    return this.finish('handleDraft', prepareRecordsOnly, prepareKeyedRecords(this.database, DRAFTS, raws, stored));
  }
}

function transformDraftRecord(row: Editable<DraftModel>, draft: RawDraft) {
  row.channelId = draft.channel_id;
  row.rootId = draft.root_id;
  row.message = draft.message ?? '';
  row.files = draft.files ?? [];
  row.metadata = draft.metadata ?? {};
  row.updateAt = draft.update_at ?? Date.now();
  row.type = draft.type ?? '';
}
