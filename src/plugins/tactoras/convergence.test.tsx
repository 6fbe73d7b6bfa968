import type {ChatServer} from '@chat_server/server';
import {createRun, disableRuns, enableRuns, type Run} from '@chat_server/state/run';
import {chooser, seedsOr} from '@test/chance';
import {stopClock} from '@test/clock';
import {connectedServer, reconnect} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import type {SignedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {TACTORA_TABLES} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import * as slots from '@/managers/websocket/slots';
import type {RawTactoraRun} from '@/types/tactora';
import {delay} from '@/utils/promises';

import {runFields, taskFields} from './fields';
import {
  addChecklistItem,
  deleteChecklistItem,
  renameChecklist,
  setAssignee,
  setDueDate,
  type TaskIds,
  updateChecklistItem,
} from './item_actions';
import {sortByOrder} from './order';
import {handleTactoraReconnect} from './reconnect';
import {inTurn} from './storing';
import {useFollowedRuns} from './sync';

const RUNS = '/plugins/tactoras/api/v0/runs';

/** Alice's app shows the runs of "channel", in which Bob works on another device. */
async function twoDevices() {
  let run!: Run;
  const situation = await connectedServer({
    prepare: (server) => {
      enableRuns(server.state);
      run = aReleaseRun(server);
    },
  });
  await handleTactoraReconnect(situation.serverUrl);
  renderInApp(<RunsOfChannel />, situation);
  const {server} = situation;
  const bob = server.as('bob');
  const path = `${RUNS}/${run.id}`;
  const agree = () =>
    waitFor(async () => expect(await storedRuns(situation)).toEqual(runsOnServer(server)), {timeout: 5000});
  await agree();
  const idOf = (title: string) =>
    run.checklists.flatMap(({items}) => items).find((item) => item.title === title)?.id ?? '';
  return {...situation, run, path, bob, agree, idOf};
}

function RunsOfChannel() {
  useFollowedRuns('channel');
  return null;
}

function aReleaseRun({state}: ChatServer): Run {
  const items = (...titles: string[]) => titles.map((title) => ({title}));
  const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'other', participant_ids: ['user', 'other']};
  return createRun(state, {name: 'Release', ...place}, [
    {title: 'Before', items: items('A', 'B', 'C')},
    {title: 'After', items: items('D')},
  ]);
}

function runsOnServer(server: ChatServer) {
  const {items} = server.as('bob').request('GET', `${RUNS}?channel_id=channel`) as {items: RawTactoraRun[] | null};
  return (items ?? []).map((run) => ({
    ...summaryOf(run),
    checklists: (run.checklists ?? []).map((list) => [list.title, (list.items ?? []).map(lineOf)]),
  }));
}

async function storedRuns({database}: SignedInServer) {
  const [runs, checklists, items] = await Promise.all([
    database.table(TACTORA_TABLES.TACTORA_RUN).sortBy('createAt').fetch(),
    database.table(TACTORA_TABLES.TACTORA_CHECKLIST).fetch(),
    database.table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM).fetch(),
  ]);
  return runs.map((run) => ({
    ...summaryOf(run),
    checklists: sortByOrder(
      checklists.filter(({runId}) => runId === run.id),
      run.itemsOrder,
    ).map((list) => [
      list.title,
      sortByOrder(
        items.filter(({checklistId}) => checklistId === list.id),
        list.itemsOrder,
      ).map(lineOf),
    ]),
  }));
}

function summaryOf(run: Parameters<typeof runFields>[0]) {
  const {name, ownerUserId, currentStatus, updateAt} = runFields(run);
  return {name, ownerUserId, currentStatus, updateAt};
}

function lineOf(task: Parameters<typeof taskFields>[0]) {
  const {title, state, assigneeId, dueDate} = taskFields(task);
  return [title, state, assigneeId, dueDate].join('|');
}

test('both devices agree after edits and deletions on each, and after a gap in the connection', async () => {
  const {serverUrl, server, run, path, bob, agree, idOf} = await twoDevices();
  const task = (title: string) => ({runId: run.id, itemId: idOf(title)});

  bob.request('DELETE', `${path}/checklists/0/item/0`);
  bob.request('PUT', `${path}/checklists/0/item/0/duedate`, {due_date: 5});
  await updateChecklistItem(serverUrl, task('C'), 'closed');
  await setAssignee(serverUrl, task('B'), 'user');
  await addChecklistItem(serverUrl, run.id, run.checklists[1].id, {title: 'E'});
  await renameChecklist(serverUrl, run.id, run.checklists[1].id, 'Later');
  await deleteChecklistItem(serverUrl, task('D'));
  bob.request('DELETE', `${path}/checklists/1/item/0`);
  await agree();
  expect(run.checklists.map(({title, items}) => [title, items.map(lineOf)])).toEqual([
    ['Before', ['B||user|5', 'C|closed||0']],
    ['Later', []],
  ]);

  slots.handleReconnect.fill(handleReconnect);
  server.dropSockets({forget: true});
  bob.request('DELETE', `${path}/checklists/0/item/0`);
  bob.request('POST', `${path}/checklists/1/add`, {title: 'F'});
  bob.request('PATCH', path, {name: 'Release 2'});
  aReleaseRun(server);
  await agree();
  bob.request('PUT', `${path}/finish`);
  await agree();
});

test('a run that begins during a gap shows, though an answer from before the gap is still to come', async () => {
  const devices = await twoDevices();
  const {server, agree} = devices;
  slots.handleReconnect.fill(handleReconnect);
  const release = server.delayAnswer(/GET .*runs\?/, {times: 1});
  server.dropSockets({forget: true});
  await reconnect(devices);
  await server.waitForRequest(/GET .*runs\?/);
  server.dropSockets({forget: true});
  aReleaseRun(server);
  await reconnect(devices);
  release();
  await agree();
});

test('a task does not look ticked if somebody moved another one to its place just before the tick', async () => {
  const {serverUrl, server, run, path, bob, agree, idOf, handled} = await twoDevices();
  const release = server.stall(/PUT .*state/, {times: 1});
  const ticked = updateChecklistItem(serverUrl, {runId: run.id, itemId: idOf('B')}, 'closed');
  await server.waitForRequest(/PUT .*state/);
  bob.request('DELETE', `${path}/checklists/0/item/0`);
  release();
  await ticked;
  await handled();
  expect(run.checklists[0].items.map(lineOf)).toEqual(['B|||0', 'C|closed||0']);
  await agree();
});

test('a task that moves to another checklist stays', async () => {
  const {serverUrl, server, run, agree, handled} = await twoDevices();
  // Waits for the fetch that still runs. It would otherwise move the task, without the event.
  await inTurn(serverUrl, async () => {});
  const [before, after] = run.checklists;
  const [task] = before.items.splice(0, 1);
  after.items.push(task);
  const checklists = run.checklists.map(({id, items}) => ({
    id,
    checklist_updated_at: run.update_at,
    items_order: items.map((item) => item.id),
    item_inserts: items.filter((item) => item === task),
  }));
  const payload = {id: run.id, tactora_run_updated_at: run.update_at, changed_fields: {checklists}};
  const data = {payload: JSON.stringify(payload)};
  server.emit('custom_tactoras_tactora_run_updated_incremental', data, {channel_id: 'channel'});
  await handled();
  await agree();
});

test('a participant who is not in the channel, and so gets no events, sees all the same what others do', async () => {
  let run!: Run;
  const situation = await connectedServer({
    prepare: (server) => {
      enableRuns(server.state);
      run = aReleaseRun(server);
      server.state.channelMembers.delete('channel', 'user');
    },
  });
  const {server, serverUrl} = situation;
  await handleTactoraReconnect(serverUrl);
  stopClock();
  renderInApp(<RunsOfChannel />, situation);
  for (const item of [0, 1]) {
    server.as('bob').request('PUT', `${RUNS}/${run.id}/checklists/0/item/${item}/skip`);
    await eventually(async () => {
      jest.advanceTimersByTime(SECOND);
      expect(await storedRuns(situation)).toEqual(runsOnServer(server));
    });
  }
});

test('the runs go with the plugin, and come back with it', async () => {
  const {server, database, path, bob, agree} = await twoDevices();
  disableRuns(server.state);
  await waitFor(async () => expect(await database.table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM).fetchIds()).toEqual([]));
  server.answerWith(400, /GET .*runs\?/, {times: 1});
  enableRuns(server.state);
  await agree();
  bob.request('PUT', `${path}/checklists/0/item/1/skip`);
  await agree();
});

test('an older answer about the plugins does not turn off one that has just been turned on', async () => {
  const {server, serverUrl, handled, agree} = await twoDevices();
  disableRuns(server.state);
  const release = server.delayAnswer('/plugins/webapp', {times: 1});
  const asked = handleTactoraReconnect(serverUrl);
  await server.waitForRequest('/plugins/webapp');
  await delay(50);
  enableRuns(server.state);
  await handled();
  release();
  await asked;
  await agree();
});

const update = (run: Run, checklist: object, fields: object = {}) => ({
  id: run.id,
  tactora_run_updated_at: run.update_at,
  changed_fields: {...fields, checklists: [{id: run.checklists[0].id, checklist_updated_at: 1, ...checklist}, null]},
});

test.each<[string, (run: Run) => unknown]>([
  ['no JSON', () => '{'],
  ['a list', () => []],
  ['no id', () => ({changed_fields: {name: 'X'}})],
  ['a run that is not stored', (run) => ({...update(run, {}), id: 'unknown'})],
  ['a checklist that is not stored', (run) => update(run, {id: 'unknown', fields: {title: 'X'}})],
  ['a task that is not stored', (run) => update(run, {item_updates: [{id: 'unknown', fields: {state: 'closed'}}]})],
  ['new tasks without an id', (run) => update(run, {item_inserts: [{title: 'X'}, null]})],
  ['a task twice', (run) => update(run, {item_inserts: [run.checklists[0].items[0], run.checklists[0].items[0]]})],
  ['an order that is none', (run) => update(run, {items_order: 'A'})],
  ['an order of tasks that are not stored', (run) => update(run, {items_order: ['unknown']})],
])('an event with %s does no harm', async (_name, payload) => {
  const {server, run, path, bob, agree, handled} = await twoDevices();
  const data = {payload: JSON.stringify(payload(run))};
  server.emit('custom_tactoras_tactora_run_updated_incremental', data, {channel_id: 'channel'});
  await handled();
  await agree();
  bob.request('PUT', `${path}/checklists/0/item/1/skip`);
  await agree();
});

type Devices = Awaited<ReturnType<typeof twoDevices>>;
type Deed = (devices: Devices, checklist: number, item: number, text: string) => unknown;

/** What others do, and what the user does on this device. Both name a task by its place. */
const DEEDS: Deed[] = [
  ({bob, path}, checklist, item) => bob.request('DELETE', `${path}/checklists/${checklist}/item/${item}`),
  ({bob, path}, checklist, item) => bob.request('PUT', `${path}/checklists/${checklist}/item/${item}/skip`),
  ({bob, path}, checklist, item) =>
    bob.request('PUT', `${path}/checklists/${checklist}/item/${item}/state`, {new_state: 'closed'}),
  ({bob, path}, checklist, item, title) => bob.request('PUT', `${path}/checklists/${checklist}/item/${item}`, {title}),
  ({bob, path}, checklist, _item, title) => bob.request('POST', `${path}/checklists/${checklist}/add`, {title}),
  ({bob, path}, _checklist, _item, name) => bob.request('PATCH', path, {name}),
  ({server}) => aReleaseRun(server),
  ({serverUrl, run}, checklist, _item, title) =>
    addChecklistItem(serverUrl, run.id, run.checklists[checklist].id, {title}),
  ({serverUrl, run}, checklist, _item, title) =>
    renameChecklist(serverUrl, run.id, run.checklists[checklist].id, title),
  onTask((serverUrl, task) => updateChecklistItem(serverUrl, task, 'closed')),
  onTask((serverUrl, task) => updateChecklistItem(serverUrl, task, '')),
  onTask((serverUrl, task) => setAssignee(serverUrl, task, 'user')),
  onTask((serverUrl, task) => setDueDate(serverUrl, task, 7)),
  onTask((serverUrl, task) => deleteChecklistItem(serverUrl, task)),
];

function onTask(change: (serverUrl: string, task: TaskIds) => unknown): Deed {
  return ({serverUrl, run}, checklist, item) => {
    const itemId = run.checklists[checklist].items[item]?.id;
    return itemId && change(serverUrl, {runId: run.id, itemId});
  };
}

test.each(seedsOr('1-4'))('both devices agree, whatever each does while the line is bad (seed %i)', async (seed) => {
  const choose = chooser(seed);
  const devices = await twoDevices();
  const {server} = devices;
  slots.handleReconnect.fill(handleReconnect);
  const begun: unknown[] = [];
  function somebodyActs(text: string) {
    try {
      begun.push(choose(DEEDS)(devices, choose([0, 1]), choose([0, 1, 2]), text));
    } catch {
      // There is no such task any more.
    }
  }

  for (let step = 0; step < 30; step++) {
    somebodyActs(`step ${step}`);
    const disturbance = choose(['delayAnswer', 'drop', 'loseAnswer', 'stall', ...Array<undefined>(8)] as const);
    if (disturbance) {
      setTimeout(server[disturbance](/runs/, {times: 1}), 200);
    }
    if (choose([true, ...Array<boolean>(9).fill(false)])) {
      server.dropSockets({forget: choose([true, false])});
      somebodyActs(`gap ${step}`);
      await reconnect(devices);
    }
    await delay(choose([0, 0, 20]));
  }
  server.reset();
  await Promise.all(begun);
  await devices.agree();
});
