import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {has} from '@/database/records/conditions';
import {belongsTo, hasMany, model, type Model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {CHANNEL, POST, TEAM, USER} = QX_TABLES.SERVER;
const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

const TactoraRunSchema = tableSchema(TACTORA_RUN, {
  /** Empty for a channel checklist. */
  tactoraId: string,
  name: string,
  description: string,
  isActive: boolean.indexed,
  ownerUserId: string,
  teamId: string,
  channelId: string.indexed,
  postId: string.optional,
  createAt: number,
  endAt: number,
  activeStage: number,
  activeStageTitle: string,
  participantIds: json(safeParseJSONStringArray),
  summary: string,
  currentStatus: string.indexed,
  lastStatusUpdateAt: number,
  retrospectiveEnabled: boolean,
  retrospective: string,
  retrospectivePublishedAt: number,
  sync: string.optional.indexed,
  /** When it was last written from a server record, by the clock of this device. */
  lastSyncAt: number.optional,
  /** From the last status update to the next, in nanoseconds. */
  previousReminder: number.optional,
  /** The ids of its checklists. */
  itemsOrder: json(safeParseJSONStringArray),
  updateAt: number,
  type: string,
});

/** A run of a Tactora, or a channel's own checklist. */
export class TactoraRunModel extends model(TactoraRunSchema) {
  static associations = {
    [POST]: belongsTo('postId'),
    [CHANNEL]: belongsTo('channelId'),
    [TEAM]: belongsTo('teamId'),
    [USER]: belongsTo('ownerUserId'),
    [TACTORA_CHECKLIST]: hasMany('runId'),
  };

  get post() {
    return this.related(POST);
  }

  get team() {
    return this.related(TEAM);
  }

  get channel() {
    return this.related(CHANNEL);
  }

  get owner() {
    return this.related(USER);
  }

  get checklists() {
    return this.related(TACTORA_CHECKLIST);
  }

  /** Deletes the run with its checklists and their items. The values of its attributes stay. */
  async prepareDestroyWithRelations(): Promise<Model[]> {
    const [checklists, items] = await Promise.all([
      this.checklists.fetch(),
      this.database.table(TACTORA_CHECKLIST_ITEM).where(has(this.checklists)).fetch(),
    ]);
    return [this, ...checklists, ...items].map((row) => row.prepareDestroyPermanently());
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [TACTORA_RUN]: TactoraRunModel;
  }
}
