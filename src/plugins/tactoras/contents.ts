import {combineLatest, map, type Observable} from 'rxjs';

import {TACTORA_TABLES} from '@/constants/database';
import type {TactoraChecklistModel} from '@/database/models/tactora_checklist';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {sortByOrder} from './order';
import {observeTactoraRunById, queryTactoraChecklistByRun} from './queries';
import {type ChecklistProgress, getChecklistProgress, isOverdue, isPending, isTaskShown} from './status';

export type ChecklistContents = {
  checklist: TactoraChecklistModel;
  /** Those that show, in their order. */
  tasks: TactoraChecklistItemModel[];
  progress: ChecklistProgress;
};

export type RunContents = {
  run: TactoraRunModel;
  checklists: ChecklistContents[];
  /** These count hidden tasks too. */
  pendingCount: number;
  overdueCount: number;
};

/** All that a run's screen shows, read at once: a subscription for each of a thousand rows would take seconds. */
export function observeRunContents(database: Database, runId: string): Observable<RunContents | undefined> {
  const ofRun = queryTactoraChecklistByRun(database, runId);
  return combineLatest([
    observeTactoraRunById(database, runId),
    ofRun.observe(['title', 'itemsOrder']),
    database
      .table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM)
      .where(has(ofRun))
      .observe(['state', 'conditionAction', 'completedAt', 'dueDate']),
  ]).pipe(
    map(([run, checklists, tasks]) => {
      const byChecklist = new Map(checklists.map(({id}) => [id, [] as TactoraChecklistItemModel[]]));
      tasks.forEach((task) => byChecklist.get(task.checklistId)?.push(task));
      return (
        run && {
          run,
          checklists: sortByOrder(checklists, run.itemsOrder).map((checklist) => {
            const all = byChecklist.get(checklist.id) ?? [];
            return {
              checklist,
              tasks: sortByOrder(all.filter(isTaskShown), checklist.itemsOrder),
              progress: getChecklistProgress(all),
            };
          }),
          pendingCount: tasks.filter(isPending).length,
          overdueCount: tasks.filter(isOverdue).length,
        }
      );
    }),
  );
}
