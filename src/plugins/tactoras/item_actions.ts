// What users do with the tasks of a run. The server addresses a task by its position, which others may just have
// changed. So each action takes ids, and looks up the position right before it makes the change.

import {defineMessage} from 'react-intl';

import {createChangeable} from '@/actions/changeable';
import {type ActionResult, remoteAction} from '@/actions/frame';
import type {Client} from '@/client/rest';
import {ClientError} from '@/client/rest/error';
import {HTTP_GONE} from '@/constants/network';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {Editable} from '@/database/records/model';
import type {ChecklistItemState, RawChecklist, RawChecklistItem} from '@/types/tactora';
import {startDetached} from '@/utils/detached';

import {createOnce} from './create_once';
import {getTactoraChecklistById, getTactoraChecklistItemById} from './queries';
import {fetchTactoraRun} from './run_actions';
import {isTaskShown} from './status';
import {inTurn, storeRuns} from './storing';

export type TaskIds = {runId: string; itemId: string};

const REMOVED = defineMessage({
  id: 'tactoras.removed_meanwhile',
  defaultMessage: 'Somebody else has removed this from the checklist.',
});

type Server = ServerDatabase & {client: Client};
type TaskPosition = [runId: string, checklist: number, item: number];

export function updateChecklistItem(serverUrl: string, task: TaskIds, newState: ChecklistItemState) {
  const send = ({client}: Server, position: TaskPosition) => client.setChecklistItemState(...position, newState);
  // Ticking a task moves no other one, so it may run together with other changes. Taking the tick back can hide the
  // task, and so move those below it.
  const together = newState === 'closed';
  return changeTask('updateChecklistItem', serverUrl, task, {state: newState}, send, {together});
}

export function skipChecklistItem(serverUrl: string, task: TaskIds) {
  return changeTask('skipChecklistItem', serverUrl, task, {state: 'skipped'}, ({client}, position) =>
    client.skipChecklistItem(...position),
  );
}

export function restoreChecklistItem(serverUrl: string, task: TaskIds) {
  return changeTask('restoreChecklistItem', serverUrl, task, {state: ''}, ({client}, position) =>
    client.restoreChecklistItem(...position),
  );
}

export function setChecklistItemCommand(serverUrl: string, task: TaskIds, command: string) {
  return changeTask('setChecklistItemCommand', serverUrl, task, {command}, ({client}, position) =>
    client.setChecklistItemCommand(...position, command),
  );
}

/** The assignees that are being set, by the id of the task. */
export const assigneeIds = createChangeable<string>();
export const dueDates = createChangeable<number>();

/** An empty `assigneeId` removes the assignee. */
export function setAssignee(serverUrl: string, task: TaskIds, assigneeId: string) {
  return assigneeIds.change(serverUrl, task.itemId, assigneeId, () =>
    changeTask('setAssignee', serverUrl, task, {assigneeId}, ({client}, position) =>
      client.setAssignee(...position, assigneeId),
    ),
  );
}

/** Without `dueDate`, the date is removed. */
export function setDueDate(serverUrl: string, task: TaskIds, dueDate = 0) {
  return dueDates.change(serverUrl, task.itemId, dueDate, () =>
    changeTask('setDueDate', serverUrl, task, {dueDate}, ({client}, position) =>
      client.setDueDate(...position, dueDate || undefined),
    ),
  );
}

/**
 * Changes a task's title, its description or both. The server takes them only together, so a text that is not changed
 * is sent as the server has it.
 */
export function updateChecklistItemTitleAndDescription(
  serverUrl: string,
  task: TaskIds,
  changes: {title?: string; description?: string},
) {
  const send = ({client}: Server, position: TaskPosition, {title, description}: RawChecklistItem) =>
    client.updateChecklistItem(...position, {title, description, ...changes});
  return changeTask('updateChecklistItemTitleAndDescription', serverUrl, task, changes, send);
}

export function deleteChecklistItem(serverUrl: string, task: TaskIds) {
  return withTask('deleteChecklistItem', serverUrl, task, async ({client, database}, position) => {
    await client.deleteChecklistItem(...position);
    await (await getTactoraChecklistItemById(database, task.itemId))?.destroyPermanently();
  });
}

/** Runs the task's slash command. If the command opens a dialog, that appears once `setTriggerId` gets the id. */
export async function runChecklistItem(serverUrl: string, task: TaskIds): Promise<ActionResult<{triggerId: string}>> {
  let triggerId = '';
  const result = await withTask('runChecklistItem', serverUrl, task, async ({client}, position) => {
    const answer = await client.runChecklistItemSlashCommand(...position);
    triggerId = answer.trigger_id ?? '';
  });
  return 'error' in result ? result : {triggerId};
}

export function renameChecklist(serverUrl: string, runId: string, checklistId: string, title: string) {
  return withChecklist('renameChecklist', serverUrl, runId, checklistId, async ({client, database}, position) => {
    await client.renameChecklist(runId, position, title);
    const checklist = await getTactoraChecklistById(database, checklistId);
    await checklist?.update((row) => {
      row.title = title;
      // As in `changeTask`: somebody may have moved another checklist to its place.
      row.updateAt = 0;
    });
  });
}

export function addChecklistItem(
  serverUrl: string,
  runId: string,
  checklistId: string,
  item: {title: string; description?: string},
) {
  return withChecklist('addChecklistItem', serverUrl, runId, checklistId, async (server, position) => {
    await createOnce(serverUrl, [runId, checklistId, item], {
      async list() {
        const {checklists} = await server.client.fetchTactoraRun(runId);
        return checklists?.find(({id}) => id === checklistId)?.items ?? [];
      },
      isIt: ({title, description}) => title === item.title && description === (item.description ?? ''),
      create: () => server.client.addChecklistItem(runId, position, item),
    });
    // The task has been created even if this fetch fails.
    startDetached(fetchTactoraRun(serverUrl, runId), 'Fetching a run with its new task');
  });
}

/** Gets the task as the server has it. */
type TaskWork = (server: Server, position: TaskPosition, task: RawChecklistItem) => Promise<void>;

/**
 * Stores the change as soon as the server has accepted it, without waiting for its event. Until that comes, the task
 * has no time of update: if others moved another task to its place meanwhile, that one was changed. Whatever the server
 * tells next then replaces what was stored here.
 */
function changeTask(
  name: string,
  serverUrl: string,
  task: TaskIds,
  columns: Partial<Editable<TactoraChecklistItemModel>>,
  change: TaskWork,
  options?: {together: boolean},
) {
  const work: TaskWork = async (server, ...found) => {
    await change(server, ...found);
    const stored = await getTactoraChecklistItemById(server.database, task.itemId);
    await stored?.update((row) => Object.assign(row, columns, {updateAt: 0}));
  };
  return withTask(name, serverUrl, task, work, options);
}

/**
 * Does work on a task, which the server knows by its position. That counts only shown tasks: a task that a condition
 * hides has none, and cannot be changed.
 */
function withTask(
  name: string,
  serverUrl: string,
  {runId, itemId}: TaskIds,
  work: TaskWork,
  options?: {together: boolean},
) {
  function find(checklists: readonly RawChecklist[]): [TaskPosition, RawChecklistItem] | undefined {
    const shown = checklists.map(({items}) => (items ?? []).filter(isTaskShown));
    const positions = shown.map((items) => positionOf(itemId, items));
    const checklist = positions.findLastIndex((position) => position !== undefined);
    const item = positions[checklist];
    return item === undefined ? undefined : [[runId, checklist, item], shown[checklist][item]];
  }
  return withPosition(name, serverUrl, runId, find, (server, found) => work(server, ...found), options);
}

function withChecklist(
  name: string,
  serverUrl: string,
  runId: string,
  checklistId: string,
  work: (server: Server, position: number) => Promise<void>,
) {
  return withPosition(name, serverUrl, runId, (checklists) => positionOf(checklistId, checklists), work);
}

function withPosition<Position>(
  name: string,
  serverUrl: string,
  runId: string,
  find: (checklists: readonly RawChecklist[]) => Position | undefined,
  work: (server: Server, position: Position) => Promise<void>,
  options?: {together: boolean},
): Promise<ActionResult> {
  const change = () =>
    remoteAction(name, serverUrl, async (server) => {
      const run = await server.client.fetchTactoraRun(runId);
      const position = find(run.checklists ?? []);
      if (position === undefined) {
        await storeRuns(serverUrl, [run]);
        const url = server.client.getTactoraRunRoute(runId);
        const status_code = HTTP_GONE;
        throw new ClientError(serverUrl, {message: REMOVED.defaultMessage, intl: REMOVED, status_code, url});
      }
      await work(server, position);
      return {};
    });
  return inTurn(serverUrl, change, options);
}

/** Of several entries with the same id the last one is stored, so that is the one that the user sees. */
function positionOf(id: string, entries: ReadonlyArray<{id: string}>): number | undefined {
  const position = entries.findLastIndex((entry) => entry.id === id);
  return position < 0 ? undefined : position;
}
