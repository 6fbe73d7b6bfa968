import {TACTORA_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, hasMany, model, type Model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

const TactoraChecklistSchema = tableSchema(TACTORA_CHECKLIST, {
  runId: string.indexed,
  title: string,
  sync: string.optional.indexed,
  lastSyncAt: number.optional,
  /** The ids of its items. */
  itemsOrder: json(safeParseJSONStringArray),
  updateAt: number,
});

export class TactoraChecklistModel extends model(TactoraChecklistSchema) {
  static associations = {[TACTORA_RUN]: belongsTo('runId'), [TACTORA_CHECKLIST_ITEM]: hasMany('checklistId')};

  get items() {
    return this.related(TACTORA_CHECKLIST_ITEM);
  }

  get run() {
    return this.related(TACTORA_RUN);
  }

  async prepareDestroyWithRelations(): Promise<Model[]> {
    const items = await this.items.fetch();
    return [this, ...items].map((row) => row.prepareDestroyPermanently());
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [TACTORA_CHECKLIST]: TactoraChecklistModel;
  }
}
