import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {Model} from '@/database/records/model';
import type {RawChecklistItem, RawTactoraRun} from '@/types/tactora';

// A run is a stored row or a record from the server, and the two have different field names. These functions give both
// the same names. The result is a copy that does not follow the row, so read it where it is used.

export type AnyRun = TactoraRunModel | RawTactoraRun;
export type AnyTask = TactoraChecklistItemModel | RawChecklistItem;

export function runFields(run: AnyRun) {
  const isStored = run instanceof Model;
  return {
    id: run.id,
    name: run.name,
    summary: run.summary,
    tactoraId: isStored ? run.tactoraId : run.tactora_id,
    teamId: isStored ? run.teamId : run.team_id,
    channelId: isStored ? run.channelId : run.channel_id,
    ownerUserId: isStored ? run.ownerUserId : run.owner_user_id,
    participantIds: (isStored ? run.participantIds : run.participant_ids) ?? [],
    currentStatus: isStored ? run.currentStatus : run.current_status,
    createAt: isStored ? run.createAt : run.create_at,
    updateAt: isStored ? run.updateAt : run.update_at,
    endAt: isStored ? run.endAt : run.end_at,
    lastStatusUpdateAt: isStored ? run.lastStatusUpdateAt : run.last_status_update_at,
    /** In nanoseconds. */
    previousReminder: (isStored ? run.previousReminder : run.previous_reminder) ?? 0,
    /** By this device's clock. It is 0 for a record that comes straight from the server. */
    lastSyncAt: (isStored && run.lastSyncAt) || 0,
  };
}

export function taskFields(task: AnyTask) {
  const isStored = task instanceof Model;
  return {
    id: task.id,
    title: task.title,
    description: task.description,
    state: task.state,
    command: task.command ?? '',
    assigneeId: (isStored ? task.assigneeId : task.assignee_id) ?? '',
    commandLastRun: isStored ? task.commandLastRun : task.command_last_run,
    /** 0 or less when there is none. */
    dueDate: isStored ? task.dueDate : task.due_date,
    completedAt: isStored ? task.completedAt : task.completed_at,
    conditionAction: (isStored ? task.conditionAction : task.condition_action) ?? '',
    conditionReason: (isStored ? task.conditionReason : task.condition_reason) ?? '',
  };
}
