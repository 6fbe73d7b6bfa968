import {combineLatest, map, type Observable} from 'rxjs';

import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import type {TactoraChecklistModel} from '@/database/models/tactora_checklist';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import type {UserModel} from '@/database/models/user';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {sortByOrder} from './order';
import {observeRunProperties, type RunProperty} from './properties/properties';
import {observeTactoraRunById, queryTactoraChecklistByRun} from './queries';
import {type ChecklistProgress, getChecklistProgress, isOverdue, isPending, isTaskShown} from './status';

export type ChecklistContents = {
  checklist: TactoraChecklistModel;
  /** The shown tasks, in their order. */
  tasks: TactoraChecklistItemModel[];
  progress: ChecklistProgress;
};

export type RunContents = {
  run: TactoraRunModel;
  properties: RunProperty[];
  checklists: ChecklistContents[];
  /** This and `countOverdue` also count hidden tasks. */
  pendingCount: number;
  countOverdue: (now: number) => number;
  /** The stored users who have a task, by their ids. */
  assignees: ReadonlyMap<string, UserModel>;
  /** The ids of the users with a task who are not stored. */
  unknownAssigneeIds: string[];
};

/** Reads all that a run's screen shows at once. A subscription for each of a thousand rows would take seconds. */
export function observeRunContents(database: Database, runId: string): Observable<RunContents | undefined> {
  const ofRun = queryTactoraChecklistByRun(database, runId);
  const tasksOfRun = database.table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM).where(has(ofRun));
  return combineLatest([
    observeTactoraRunById(database, runId),
    observeRunProperties(database, runId),
    ofRun.observe(['title', 'itemsOrder']),
    tasksOfRun.observe(['state', 'conditionAction', 'completedAt', 'dueDate', 'assigneeId']),
    database.table(QX_TABLES.SERVER.USER).where(has(tasksOfRun)).observe(),
  ]).pipe(
    map(([run, properties, checklists, tasks, users]) => {
      const assignees = new Map(users.map((user) => [user.id, user]));
      const byChecklist = new Map(checklists.map(({id}) => [id, [] as TactoraChecklistItemModel[]]));
      tasks.forEach((task) => byChecklist.get(task.checklistId)?.push(task));
      return (
        run && {
          run,
          properties,
          checklists: sortByOrder(checklists, run.itemsOrder).map((checklist) => {
            const all = byChecklist.get(checklist.id) ?? [];
            return {
              checklist,
              tasks: sortByOrder(all.filter(isTaskShown), checklist.itemsOrder),
              progress: getChecklistProgress(all),
            };
          }),
          pendingCount: tasks.filter(isPending).length,
          countOverdue: (now) => tasks.filter((task) => isOverdue(task, now)).length,
          assignees,
          unknownAssigneeIds: tasks.flatMap(({assigneeId}) =>
            assigneeId && !assignees.has(assigneeId) ? assigneeId : [],
          ),
        }
      );
    }),
  );
}
