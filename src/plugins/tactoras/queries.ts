import type {Observable} from 'rxjs';

import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {observeCount} from '@/database/queries/count';
import {findOrNothing} from '@/database/queries/find';
import {getSystemText, observeSystemText} from '@/database/queries/system_value';
import {has, like, not} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';
import {isMinimumServerVersion} from '@/utils/server_version';

import {getChecklistProgress} from './status';

const {CHANNEL} = QX_TABLES.SERVER;
const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN} = TACTORA_TABLES;

const isSupported = (pluginVersion: string) => isMinimumServerVersion(pluginVersion, 2, 3);
const isSummaryEditable = (pluginVersion: string) => isMinimumServerVersion(pluginVersion, 2, 7);

/** Whether the server has the plugin, in a version that the app can work with. */
export function observeIsTactorasEnabled(database: Database): Observable<boolean> {
  return select(observeSystemText(database, 'TACTORAS_VERSION'), isSupported);
}

export async function fetchIsTactorasEnabled(database: Database): Promise<boolean> {
  return isSupported(await getSystemText(database, 'TACTORAS_VERSION'));
}

export function observeIsSummaryEditEnabled(database: Database): Observable<boolean> {
  return select(observeSystemText(database, 'TACTORAS_VERSION'), isSummaryEditable);
}

/** Newest first. Without `finished`, all of them. */
export function queryTactoraRunsPerChannel(
  database: Database,
  channelId: string,
  {finished}: {finished?: boolean} = {},
) {
  const runs = database.table(TACTORA_RUN).where({channelId}).sortBy('createAt', 'desc');
  return finished === undefined ? runs : runs.where({endAt: finished ? not(0) : 0});
}

/** The runs in which the user takes part, in channels of the team, newest first. */
export function queryTactoraRunsByParticipantAndTeam(database: Database, userId: string, teamId: string) {
  return database
    .table(TACTORA_RUN)
    .where({participantIds: like(`%"${userId}"%`)}, has(database.table(CHANNEL).where({teamId})))
    .sortBy('createAt', 'desc');
}

export function observeHasRunningTactoraRunsInTeam(database: Database, teamId: string): Observable<boolean> {
  return select(observeCount(database.table(TACTORA_RUN).where({teamId, endAt: 0})), (count) => count > 0);
}

export function getTactoraRunById(database: Database, runId: string) {
  return findOrNothing(database, TACTORA_RUN, runId);
}

export function observeTactoraRunById(database: Database, runId: string): Observable<TactoraRunModel | undefined> {
  return database.table(TACTORA_RUN).where({id: runId}).observeFirst();
}

/** Not sorted: the order of the checklists is in the run's `itemsOrder`. */
export function queryTactoraChecklistByRun(database: Database, runId: string) {
  return database.table(TACTORA_CHECKLIST).where({runId});
}

export function getTactoraChecklistById(database: Database, checklistId: string) {
  return findOrNothing(database, TACTORA_CHECKLIST, checklistId);
}

export function getTactoraChecklistItemById(database: Database, itemId: string) {
  return findOrNothing(database, TACTORA_CHECKLIST_ITEM, itemId);
}

export function observeTactoraChecklistItemById(database: Database, itemId: string) {
  return database.table(TACTORA_CHECKLIST_ITEM).where({id: itemId}).observeFirst();
}

/** The progress in whole percent. */
export function observeTactoraRunProgress(database: Database, runId: string): Observable<number> {
  const items = database.table(TACTORA_CHECKLIST_ITEM).where(has(queryTactoraChecklistByRun(database, runId)));
  const changes = items.observe(['state', 'conditionAction', 'completedAt']);
  return select(changes, (tasks) => getChecklistProgress(tasks).progress);
}
