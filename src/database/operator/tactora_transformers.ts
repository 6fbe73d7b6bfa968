// An event brings only the fields that have changed, so every column that a record leaves out keeps its stored value.

import {TACTORA_RUN_TYPES} from '@/constants/tactora';
import type {TactoraChecklistModel} from '@/database/models/tactora_checklist';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import type {TactoraRunPropertyFieldModel} from '@/database/models/tactora_run_property_field';
import type {TactoraRunPropertyValueModel} from '@/database/models/tactora_run_property_value';
import type {Editable} from '@/database/records/model';
import type {RawPropertyValue} from '@/types/property';
import type {RawChecklist, RawChecklistItem, RawRunPropertyField, RawTactoraRun} from '@/types/tactora';

import {asText, setGiven} from './input';

/**
 * Only the id is sure to be there. It stays required because a record without it could not be
 * matched to a row.
 */
type Partly<Raw> = Partial<Raw> & {id: string};

export type PartialRun = Partly<RawTactoraRun>;
/**
 * The parent's id is added to the raw type and is optional too, so a change to a checklist may
 * come without its run and leaves the stored `runId` alone.
 */
export type PartialChecklist = Partly<RawChecklist & {run_id: string}>;
export type PartialItem = Partly<RawChecklistItem & {checklist_id: string}>;
export type PartialRunField = Partly<RawRunPropertyField>;
export type PartialRunValue = Partly<RawPropertyValue>;

export function transformTactoraRunRecord(row: Editable<TactoraRunModel>, run: PartialRun) {
  setGiven(row, {
    tactoraId: run.tactora_id,
    type: run.type,
    postId: run.post_id,
    ownerUserId: run.owner_user_id,
    teamId: run.team_id,
    channelId: run.channel_id,
    createAt: run.create_at,
    endAt: run.end_at,
    name: run.name,
    description: run.description,
    isActive: run.is_active,
    activeStage: run.active_stage,
    activeStageTitle: run.active_stage_title,
    participantIds: run.participant_ids,
    summary: run.summary,
    currentStatus: run.current_status,
    lastStatusUpdateAt: run.last_status_update_at,
    previousReminder: run.previous_reminder,
    retrospectiveEnabled: run.retrospective_enabled,
    retrospective: run.retrospective,
    retrospectivePublishedAt: run.retrospective_published_at,
    updateAt: run.update_at,
    itemsOrder: run.items_order,
  });
  // Runs after `setGiven`, so a `tactora_id` from this same record counts. With no type given or
  // stored, a row with a `tactoraId` becomes a TactoraType and one without it a
  // ChannelChecklistType. A type that is already set is not worked out again.
  row.type ||= row.tactoraId ? TACTORA_RUN_TYPES.TactoraType : TACTORA_RUN_TYPES.ChannelChecklistType;
  row.currentStatus ||= 'InProgress';
  row.previousReminder ??= 0;
  // A run without an update time takes its creation time: `create_at` 1000 and no `update_at`
  // gives 1000. A later partial record finds 1000 there and keeps it.
  row.updateAt ||= row.createAt;
  // This is the clock of the device, while `updateAt` comes from the record, so the two should not
  // be compared with each other.
  row.lastSyncAt = Date.now();
}

export function transformTactoraChecklistRecord(row: Editable<TactoraChecklistModel>, checklist: PartialChecklist) {
  setGiven(row, {
    runId: checklist.run_id,
    title: checklist.title,
    updateAt: checklist.update_at,
    itemsOrder: checklist.items_order,
  });
  row.lastSyncAt = Date.now();
}

export function transformTactoraChecklistItemRecord(row: Editable<TactoraChecklistItemModel>, item: PartialItem) {
  setGiven(row, {
    checklistId: item.checklist_id,
    title: item.title,
    state: item.state,
    stateModified: item.state_modified,
    assigneeId: item.assignee_id,
    assigneeModified: item.assignee_modified,
    command: item.command,
    commandLastRun: item.command_last_run,
    description: item.description,
    dueDate: item.due_date,
    completedAt: item.completed_at,
    taskActions: item.task_actions,
    conditionAction: item.condition_action,
    conditionReason: item.condition_reason,
    updateAt: item.update_at,
  });
  // A list that was given or stored stays, even an empty one. Only a row that has none yet gets
  // the default.
  row.taskActions ??= [];
  row.lastSyncAt = Date.now();
}

export function transformTactoraRunPropertyFieldRecord(
  row: Editable<TactoraRunPropertyFieldModel>,
  field: PartialRunField,
) {
  // An empty text for `attrs` is turned into null, which `setGiven` passes over, so it cannot wipe
  // the stored attributes.
  setGiven(row, {
    groupId: field.group_id,
    name: field.name,
    type: field.type,
    targetId: field.target_id,
    targetType: field.target_type,
    createAt: field.create_at,
    updateAt: field.update_at,
    deleteAt: field.delete_at,
    attrs: asText(field.attrs) || null,
  });
  // Must follow `setGiven`: it fills in a row that still has no attributes after the record was
  // applied.
  row.attrs ??= '';
}

export function transformTactoraRunPropertyValueRecord(
  row: Editable<TactoraRunPropertyValueModel>,
  value: PartialRunValue,
) {
  setGiven(row, {attributeId: value.field_id, runId: value.target_id, updateAt: value.update_at});
  // Unlike in the other fields, null means something here: the value was cleared.
  if ('value' in value) {
    // The test is for the key, not for its content: `{id, value: null}` gets here and clears the
    // value, while `{id}` alone leaves the stored one.
    row.value = asText(value.value);
  }
}
