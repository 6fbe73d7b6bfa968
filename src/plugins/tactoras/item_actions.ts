// What users do with the tasks of a run. The server addresses a task by its position, which others may just have
// changed. So each action takes ids, and looks up the position right before it makes the change.

import {type ActionResult, remoteAction} from '@/actions/frame';
import type {Client} from '@/client/rest';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import type {Editable} from '@/database/records/model';
import type {ChecklistItemState, RawChecklist} from '@/types/tactora';
import {startDetached} from '@/utils/detached';

import {createOnce} from './create_once';
import {getTactoraChecklistById, getTactoraChecklistItemById} from './queries';
import {fetchTactoraRun} from './run_actions';
import {isTaskShown} from './status';
import {inTurn, storeRuns} from './storing';

export type TaskIds = {runId: string; itemId: string};

type Server = ServerDatabase & {client: Client};
type TaskPlace = [runId: string, checklist: number, item: number];

export function updateChecklistItem(serverUrl: string, task: TaskIds, newState: ChecklistItemState) {
  return changeTask('updateChecklistItem', serverUrl, task, {state: newState}, ({client}, place) =>
    client.setChecklistItemState(...place, newState),
  );
}

export function skipChecklistItem(serverUrl: string, task: TaskIds) {
  return changeTask('skipChecklistItem', serverUrl, task, {state: 'skipped'}, ({client}, place) =>
    client.skipChecklistItem(...place),
  );
}

export function restoreChecklistItem(serverUrl: string, task: TaskIds) {
  return changeTask('restoreChecklistItem', serverUrl, task, {state: ''}, ({client}, place) =>
    client.restoreChecklistItem(...place),
  );
}

export function setChecklistItemCommand(serverUrl: string, task: TaskIds, command: string) {
  return changeTask('setChecklistItemCommand', serverUrl, task, {command}, ({client}, place) =>
    client.setChecklistItemCommand(...place, command),
  );
}

/** An empty `assigneeId` removes the assignee. */
export function setAssignee(serverUrl: string, task: TaskIds, assigneeId: string) {
  return changeTask('setAssignee', serverUrl, task, {assigneeId}, ({client}, place) =>
    client.setAssignee(...place, assigneeId),
  );
}

/** Without `dueDate`, the date is removed. */
export function setDueDate(serverUrl: string, task: TaskIds, dueDate?: number) {
  return changeTask('setDueDate', serverUrl, task, {dueDate: dueDate ?? 0}, ({client}, place) =>
    client.setDueDate(...place, dueDate),
  );
}

export function updateChecklistItemTitleAndDescription(
  serverUrl: string,
  task: TaskIds,
  fields: {title: string; description: string},
) {
  return changeTask('updateChecklistItemTitleAndDescription', serverUrl, task, fields, ({client}, place) =>
    client.updateChecklistItem(...place, fields),
  );
}

export function deleteChecklistItem(serverUrl: string, task: TaskIds) {
  return withTask('deleteChecklistItem', serverUrl, task, async ({client, database}, place) => {
    await client.deleteChecklistItem(...place);
    await (await getTactoraChecklistItemById(database, task.itemId))?.destroyPermanently();
  });
}

/** Runs the task's slash command. If the command opens a dialog, that appears once `takeTriggerId` gets the id. */
export async function runChecklistItem(serverUrl: string, task: TaskIds): Promise<ActionResult<{triggerId: string}>> {
  let triggerId = '';
  const result = await withTask('runChecklistItem', serverUrl, task, async ({client}, place) => {
    const answer = await client.runChecklistItemSlashCommand(...place);
    triggerId = answer.trigger_id ?? '';
  });
  return 'error' in result ? result : {triggerId};
}

export function renameChecklist(serverUrl: string, runId: string, checklistId: string, title: string) {
  return withChecklist('renameChecklist', serverUrl, runId, checklistId, async ({client, database}, place) => {
    await client.renameChecklist(runId, place, title);
    const checklist = await getTactoraChecklistById(database, checklistId);
    await checklist?.update((row) => {
      row.title = title;
    });
  });
}

export function addChecklistItem(
  serverUrl: string,
  runId: string,
  checklistId: string,
  item: {title: string; description?: string},
) {
  return withChecklist('addChecklistItem', serverUrl, runId, checklistId, async (server, place) => {
    await createOnce(serverUrl, [runId, checklistId, item], {
      async list() {
        const {checklists} = await server.client.fetchTactoraRun(runId);
        return checklists?.find(({id}) => id === checklistId)?.items ?? [];
      },
      isIt: ({title, description}) => title === item.title && description === (item.description ?? ''),
      create: () => server.client.addChecklistItem(runId, place, item),
    });
    // The task has been created even if this fetch fails.
    startDetached(fetchTactoraRun(serverUrl, runId), 'Fetching a run with its new task');
  });
}

/** Stores the change as soon as the server has accepted it, without waiting for its event. */
function changeTask(
  name: string,
  serverUrl: string,
  task: TaskIds,
  columns: Partial<Editable<TactoraChecklistItemModel>>,
  change: (server: Server, place: TaskPlace) => Promise<void>,
) {
  return withTask(name, serverUrl, task, async (server, place) => {
    await change(server, place);
    const stored = await getTactoraChecklistItemById(server.database, task.itemId);
    await stored?.update((row) => Object.assign(row, columns));
  });
}

/** The position counts only shown tasks. One that a condition hides has none, and cannot be changed. */
function withTask(
  name: string,
  serverUrl: string,
  {runId, itemId}: TaskIds,
  work: (server: Server, place: TaskPlace) => Promise<void>,
) {
  function find(checklists: readonly RawChecklist[]): TaskPlace | undefined {
    const places = checklists.map(({items}) => placeOf(itemId, (items ?? []).filter(isTaskShown)));
    const checklist = places.findLastIndex((place) => place !== undefined);
    const item = places[checklist];
    return item === undefined ? undefined : [runId, checklist, item];
  }
  return withPlace(name, serverUrl, runId, find, work);
}

function withChecklist(
  name: string,
  serverUrl: string,
  runId: string,
  checklistId: string,
  work: (server: Server, place: number) => Promise<void>,
) {
  return withPlace(name, serverUrl, runId, (checklists) => placeOf(checklistId, checklists), work);
}

function withPlace<Place>(
  name: string,
  serverUrl: string,
  runId: string,
  find: (checklists: readonly RawChecklist[]) => Place | undefined,
  work: (server: Server, place: Place) => Promise<void>,
): Promise<ActionResult> {
  return inTurn(serverUrl, () =>
    remoteAction(name, serverUrl, async (server) => {
      const run = await server.client.fetchTactoraRun(runId);
      const place = find(run.checklists ?? []);
      if (place === undefined) {
        await storeRuns(serverUrl, [run]);
        throw new Error('Somebody else has removed it from the run.');
      }
      await work(server, place);
      return {};
    }),
  );
}

/** Of several entries with the same id the last one is stored, so that is the one that the user sees. */
function placeOf(id: string, entries: ReadonlyArray<{id: string}>): number | undefined {
  const place = entries.findLastIndex((entry) => entry.id === id);
  return place < 0 ? undefined : place;
}
