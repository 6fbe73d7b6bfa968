import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {USER} = QX_TABLES.SERVER;
const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM} = TACTORA_TABLES;

const TactoraChecklistItemSchema = tableSchema(TACTORA_CHECKLIST_ITEM, {
  checklistId: string.indexed,
  title: string,
  /** Empty while open, else "in_progress", "closed" or "skipped". */
  state: string.indexed,
  stateModified: number,
  assigneeId: string.optional,
  assigneeModified: number,
  command: string.optional,
  commandLastRun: number,
  description: string,
  /** 0 or less when there is none. */
  dueDate: number,
  completedAt: number,
  taskActions: json(safeParseJSONStringArray).optional,
  /** Empty without a condition, else "hidden" or "shown_because_modified". */
  conditionAction: string,
  conditionReason: string,
  sync: string.optional.indexed,
  lastSyncAt: number.optional,
  updateAt: number,
});

/** One task of a checklist. */
export class TactoraChecklistItemModel extends model(TactoraChecklistItemSchema) {
  static associations = {[TACTORA_CHECKLIST]: belongsTo('checklistId'), [USER]: belongsTo('assigneeId')};

  get checklist() {
    return this.related(TACTORA_CHECKLIST);
  }

  get assignee() {
    return this.related(USER);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [TACTORA_CHECKLIST_ITEM]: TactoraChecklistItemModel;
  }
}
