/*
 * Keeps runs with their checklists, tasks, status updates and property values, and tells the run's
 * channel about each change. Functions change the stored run in place, stamp it with the current
 * time and then publish. Small changes go out as increments that hold only the changed fields,
 * while creating, finishing or setting a value sends the whole run. All these events pass through
 * announce, which builds the plugin's event names and packs the payload as JSON.
 */
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import {TACTORA_RUN_FINISHED, TACTORA_RUN_TYPES, TACTORAS_UPDATE_STATUS_POST_TYPE} from '@/constants/tactora';
import type {RawPropertyValue} from '@/types/property';
import type {RawChecklist, RawChecklistItem, RawRunPropertyField, RawTactora, RawTactoraRun} from '@/types/tactora';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {publish} from './events';
import {newId} from './ids';
import {createPost} from './post';
import type {ChatState} from './state';

export type Task = RawChecklistItem;
/**
 * The order of the items array is the only record of their order; describeRun derives items_order
 * from it, so the two cannot disagree.
 */
type Checklist = Omit<RawChecklist, 'items_order' | 'items'> & {items: Task[]};
type RunLists = {
  participant_ids: string[];
  checklists: Checklist[];
  property_fields: RawRunPropertyField[];
  property_values: RawPropertyValue[];
  status_posts: Array<{id: string; delete_at: number}>;
  followers: string[];
};
/**
 * The raw versions of the lists are taken out first, so that those of RunLists replace them
 * instead of being intersected with them.
 */
export type Run = Omit<RawTactoraRun, 'items_order' | keyof RunLists> & RunLists;

type ChecklistPlan = {title: string; items: Array<Partial<Task> & {title: string}>};
export type Tactora = Omit<RawTactora, 'active_runs'> & {checklists: ChecklistPlan[]};
type NewRun = Partial<Run> & Pick<Run, 'name' | 'channel_id' | 'team_id' | 'owner_user_id'>;

const NANOSECONDS_PER_SECOND = 1e9;
const PLUGIN = {id: TACTORAS_PLUGIN_ID, version: '2.8.1'};

export function enableRuns(state: ChatState): void {
  state.pluginManifests.save(PLUGIN);
  publish(state, 'plugin_enabled', {manifest: PLUGIN});
}

/** The runs stay, and are there again when the plugin is enabled. */
export function disableRuns(state: ChatState): void {
  // Only the manifest goes; state.runs is not touched.
  state.pluginManifests.delete(PLUGIN.id);
  publish(state, 'plugin_disabled', {manifest: PLUGIN});
}

export function createRun(state: ChatState, fields: NewRun, checklists: ChecklistPlan[]): Run {
  const now = state.clock.now();
  // The given fields come last and replace any default, so a participant_ids among them has to
  // name the owner itself if the owner is to take part.
  const run = state.runs.save({
    id: newId(),
    tactora_id: '',
    type: fields.tactora_id ? TACTORA_RUN_TYPES.TactoraType : TACTORA_RUN_TYPES.ChannelChecklistType,
    description: '',
    is_active: true,
    create_at: now,
    update_at: now,
    end_at: 0,
    active_stage: 0,
    active_stage_title: '',
    participant_ids: [fields.owner_user_id],
    followers: [fields.owner_user_id],
    summary: '',
    current_status: 'InProgress',
    last_status_update_at: now,
    previous_reminder: 0,
    retrospective_enabled: false,
    retrospective: '',
    retrospective_published_at: 0,
    checklists: checklists.map(({title, items}) => ({
      id: newId(),
      title,
      update_at: now,
      items: items.map((item) => newTask(now, item)),
    })),
    property_fields: [],
    property_values: [],
    status_posts: [],
    ...fields,
  });
  // Here the run sits under tactora_run, whereas 'updated' events carry it directly as the
  // payload.
  announce(state, run, 'created', {tactora_run: describeRun(run)});
  return run;
}

/** The run as clients get it. */
export function describeRun({followers: _followers, ...run}: Run): RawTactoraRun {
  // The followers are taken out in the parameter list and do not reach clients this way.
  // Checklists with the ids a and b give an items_order of a, b.
  return {
    ...run,
    items_order: idsOf(run.checklists),
    checklists: run.checklists.map((checklist) => ({...checklist, items_order: idsOf(checklist.items)})),
  };
}

export function updateRun(state: ChatState, run: Run, changes: Partial<Run>): void {
  // The time has to be set before announcing, because announceChange reads it from the run.
  Object.assign(run, changes, {update_at: state.clock.now()});
  announceChange(state, run, changes);
}

export function finishRun(state: ChatState, run: Run): void {
  const now = state.clock.now();
  Object.assign(run, {current_status: TACTORA_RUN_FINISHED, is_active: false, end_at: now, update_at: now});
  // Sends the whole run, so clients need not piece the end together from increments.
  announce(state, run, 'updated', describeRun(run));
}

export function renameChecklist(state: ChatState, run: Run, checklist: Checklist, title: string): void {
  checklist.title = title;
  announceChecklist(state, run, checklist, {fields: {title}});
}

export function addTask(state: ChatState, run: Run, checklist: Checklist, fields: Partial<Task>): void {
  const task = newTask(state.clock.now(), fields);
  checklist.items.push(task);
  // The order is read after the push, so it already includes the new task.
  announceChecklist(state, run, checklist, {items_order: idsOf(checklist.items), item_inserts: [task]});
}

export function updateTask(
  state: ChatState,
  run: Run,
  {checklist, task}: {checklist: Checklist; task: Task},
  fields: Partial<Task>,
): void {
  const now = state.clock.now();
  Object.assign(task, fields, {update_at: now});
  // The new update_at travels as checklist_item_updated_at, so fields holds just what the caller
  // changed.
  const change = {id: task.id, checklist_item_updated_at: now, fields};
  announceChecklist(state, run, checklist, {item_updates: [change]});
}

export function setTaskState(
  state: ChatState,
  run: Run,
  place: {checklist: Checklist; task: Task},
  taskState: Task['state'],
): void {
  const now = state.clock.now();
  // Reopening a task clears the time: closed at 5000 it has 5000, and any other state sets it back
  // to 0.
  const completed_at = taskState === 'closed' ? now : 0;
  updateTask(state, run, place, {state: taskState, state_modified: now, completed_at});
}

export function deleteTask(state: ChatState, run: Run, checklist: Checklist, task: Task): void {
  // Compares objects, not ids, so the task has to be the one from this checklist. The event shows
  // the deletion only by the id that is missing from items_order.
  checklist.items = checklist.items.filter((other) => other !== task);
  announceChecklist(state, run, checklist, {items_order: idsOf(checklist.items)});
}

export function postStatus(state: ChatState, run: Run, author: RawUser, message: string, reminderSeconds = 0): void {
  // Counted across all checklists: with three tasks in one, two in another and one of them closed,
  // the post says 5 and 1.
  const tasks = run.checklists.flatMap(({items}) => items);
  // Created first, because the run records the post's id and takes its create_at as the time of
  // the last update.
  const post = createPost(state, {
    channel_id: run.channel_id,
    user_id: author.id,
    type: TACTORAS_UPDATE_STATUS_POST_TYPE,
    message,
    props: {
      authorUsername: author.username,
      numTasks: tasks.length,
      numTasksChecked: tasks.filter((task) => task.state === 'closed').length,
      participantIds: run.participant_ids,
      tactoraRunId: run.id,
      runName: run.name,
    },
  });
  run.status_posts.push({id: post.id, delete_at: 0});
  // The reminder comes in seconds and is kept in nanoseconds: 60 becomes 60000000000.
  updateRun(state, run, {
    last_status_update_at: post.create_at,
    previous_reminder: reminderSeconds * NANOSECONDS_PER_SECOND,
  });
}

export function setRunValue(state: ChatState, run: Run, fieldId: string, value: unknown): RawPropertyValue {
  const now = state.clock.now();
  const before = run.property_values.find(({field_id}) => field_id === fieldId);
  // An earlier value is spread over the defaults, so its id and create_at survive, while value and
  // update_at are always new. On the first call there is nothing to spread, and the defaults stay.
  const changed: RawPropertyValue = {
    id: newId(),
    group_id: '',
    field_id: fieldId,
    target_id: run.id,
    target_type: 'run',
    create_at: now,
    delete_at: 0,
    ...before,
    value,
    update_at: now,
  };
  // Takes the old entry out before adding the new one, so each field has one value at most; the
  // changed one moves to the end.
  run.property_values = [...run.property_values.filter((other) => other !== before), changed];
  run.update_at = now;
  announce(state, run, 'updated', describeRun(run));
  return changed;
}

/**
 * Takes the time as an argument, so that all tasks of a new run share the run's own.
 */
function newTask(now: number, fields: Partial<Task>): Task {
  return {
    id: newId(),
    title: '',
    description: '',
    state: '',
    state_modified: 0,
    assignee_id: '',
    assignee_modified: 0,
    command: '',
    command_last_run: 0,
    due_date: 0,
    completed_at: 0,
    task_actions: null,
    condition_action: '',
    condition_reason: '',
    update_at: now,
    ...fields,
  };
}

function announceChecklist(state: ChatState, run: Run, checklist: Checklist, change: object) {
  const now = state.clock.now();
  // Checklist and run get the same time as the event, and get it before announceChange reads the
  // run's.
  Object.assign(checklist, {update_at: now});
  run.update_at = now;
  announceChange(state, run, {checklists: [{id: checklist.id, checklist_updated_at: now, ...change}]});
}

function announceChange(state: ChatState, {id, channel_id, update_at}: Run, changedFields: object) {
  // Callers must have updated the run's time already, or clients would be told the old one.
  const change = {id, tactora_run_updated_at: update_at, changed_fields: changedFields};
  announce(state, {channel_id}, 'updated_incremental', change);
}

function announce(state: ChatState, {channel_id}: Pick<Run, 'channel_id'>, what: string, payload: object) {
  // Without 'as const' the name would be a plain string, which publish does not accept; its
  // custom_ prefix is what makes it an EventName.
  const name = `custom_${TACTORAS_PLUGIN_ID}_tactora_run_${what}` as const;
  // The audience is the channel's members, whether or not they take part in the run.
  publish(state, name, {payload: toJson(payload)}, {channel_id});
}

function idsOf(entries: ReadonlyArray<{id: string}>): string[] {
  return entries.map(({id}) => id);
}
