import {HOUR} from '@/constants/durations';
import {TACTORA_RUN_FINISHED} from '@/constants/tactora';
import type {RawTactoraRun} from '@/types/tactora';

import {type AnyRun, type AnyTask, runFields, taskFields} from './fields';

const NANOSECONDS_PER_MILLISECOND = 1_000_000;
const SOON = 12 * HOUR;

/** All numbers are about shown tasks only. Skipped ones count neither as done nor as left. */
export type ChecklistProgress = {progress: number; skipped: boolean; completed: number; totalNumber: number};

/** A missing run counts as finished, so that nobody can change it. */
export function isRunFinished(run?: AnyRun): boolean {
  return !run || runFields(run).currentStatus === TACTORA_RUN_FINISHED;
}

/** When the next status update is due, or when the run was finished. */
export function getRunScheduledTimestamp(run: AnyRun): number {
  const {endAt, lastStatusUpdateAt, previousReminder} = runFields(run);
  return isRunFinished(run) ? endAt : lastStatusUpdateAt + Math.floor(previousReminder / NANOSECONDS_PER_MILLISECOND);
}

export function isStatusUpdateOverdue(run: AnyRun, now: number): boolean {
  return !isRunFinished(run) && getRunScheduledTimestamp(run) < now;
}

/** A condition may hide a task, but not after the task is done. */
export function isTaskShown(task: AnyTask): boolean {
  const {conditionAction, completedAt} = taskFields(task);
  return conditionAction !== 'hidden' || completedAt > 0;
}

export function isPending({state}: AnyTask): boolean {
  return !state || state === 'in_progress';
}

export function isOverdue(task: AnyTask, now: number): boolean {
  const {dueDate} = taskFields(task);
  return dueDate > 0 && dueDate < now && isPending(task);
}

/** Whether the task is due within a short time, or overdue. */
export function isDueSoon(task: AnyTask, now: number): boolean {
  return isOverdue(task, now + SOON);
}

export function getChecklistProgress(tasks: readonly AnyTask[]): ChecklistProgress {
  const shown = tasks.filter(isTaskShown);
  const completed = shown.filter(({state}) => state === 'closed').length;
  const skipped = shown.filter(({state}) => state === 'skipped').length;
  const totalNumber = shown.length - skipped;
  return {
    progress: totalNumber ? Math.round((completed / totalNumber) * 100) : 0,
    skipped: skipped > 0,
    completed,
    totalNumber,
  };
}

export function getProgressFromRun(run: RawTactoraRun): number {
  return getChecklistProgress((run.checklists ?? []).flatMap(({items}) => items ?? [])).progress;
}
