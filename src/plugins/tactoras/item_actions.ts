// What users do with the tasks of a run. The server knows tasks by their place in the run, people by what they press:
// each action therefore takes ids, and looks the place up itself.

import type {ActionResult} from '@/actions/frame';

/** A task, stored or as the server sent it. */
export type TaskPlace = {runId: string; itemId: string};

// Not built yet.
export async function updateChecklistItem(
  _serverUrl: string,
  _task: TaskPlace,
  _newState: '' | 'closed',
): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function skipChecklistItem(_serverUrl: string, _task: TaskPlace): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function restoreChecklistItem(_serverUrl: string, _task: TaskPlace): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function setChecklistItemCommand(
  _serverUrl: string,
  _task: TaskPlace,
  _command: string,
): Promise<ActionResult> {
  return notBuilt;
}

/** An empty id removes the assignee. */
// Not built yet.
export async function setAssignee(_serverUrl: string, _task: TaskPlace, _assigneeId: string): Promise<ActionResult> {
  return notBuilt;
}

/** No date clears it. */
// Not built yet.
export async function setDueDate(_serverUrl: string, _task: TaskPlace, _dueDate?: number): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function updateChecklistItemTitleAndDescription(
  _serverUrl: string,
  _task: TaskPlace,
  _fields: {title: string; description: string},
): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function deleteChecklistItem(_serverUrl: string, _task: TaskPlace): Promise<ActionResult> {
  return notBuilt;
}

/** Runs the task's slash command. A dialog that it asks for opens on this device. */
// Not built yet.
export async function runChecklistItem(_serverUrl: string, _task: TaskPlace): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function renameChecklist(
  _serverUrl: string,
  _runId: string,
  _checklistId: string,
  _title: string,
): Promise<ActionResult> {
  return notBuilt;
}

// Not built yet.
export async function addChecklistItem(
  _serverUrl: string,
  _runId: string,
  _checklistId: string,
  _item: {title: string; description?: string},
): Promise<ActionResult> {
  return notBuilt;
}

const notBuilt = {error: new Error('not built yet')};
