import {createRun, disableRuns, enableRuns, type Run} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {hearEvents} from '@test/events';
import {signedInServer} from '@test/signed_in_server';
import {createIntl} from 'react-intl';

import {orThrow} from '@/actions/frame';
import {TACTORA_TABLES} from '@/constants/database';
import {offeringRetry, UNSAVED} from '@/managers/alerts';

import {
  deleteChecklistItem,
  restoreChecklistItem,
  setAssignee,
  setChecklistItemCommand,
  setDueDate,
  skipChecklistItem,
  type TaskIds,
  updateChecklistItem,
  updateChecklistItemTitleAndDescription,
} from './item_actions';
import {getTactoraChecklistItemById} from './queries';
import {fetchTactoraRun, updateTactoraRun} from './run_actions';

const ITEMS = '/checklists/0/item';

/** The app gets no events here: it knows the tasks A, B and C in this order. */
async function storedRun() {
  let run!: Run;
  const situation = await signedInServer({
    prepare: ({state}) => {
      enableRuns(state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user', participant_ids: ['user', 'other']};
      const items = [{title: 'A'}, {title: 'hidden', condition_action: 'hidden'}, {title: 'B'}, {title: 'C'}];
      run = createRun(state, {name: 'Release', ...place}, [{title: 'Before', items}]);
    },
  });
  orThrow(await fetchTactoraRun(situation.serverUrl, run.id));
  const [, , b] = run.checklists[0].items;
  const path = `/plugins/tactoras/api/v0/runs/${run.id}`;
  return {...situation, run, b, path, ids: {runId: run.id, itemId: b.id}};
}

type Change = (serverUrl: string, task: TaskIds) => Promise<object>;
const CHANGES: Array<[name: string, change: Change, sent: object, stored: object]> = [
  ['ticked', (url, task) => updateChecklistItem(url, task, 'closed'), {state: 'closed'}, {state: 'closed'}],
  ['skipped', skipChecklistItem, {state: 'skipped'}, {state: 'skipped'}],
  ['restored', restoreChecklistItem, {state: ''}, {state: ''}],
  ['assigned', (url, task) => setAssignee(url, task, 'other'), {assignee_id: 'other'}, {assigneeId: 'other'}],
  ['dated', (url, task) => setDueDate(url, task, 7), {due_date: 7}, {dueDate: 7}],
  ['undated', (url, task) => setDueDate(url, task), {due_date: 0}, {dueDate: 0}],
  ['given a command', (url, task) => setChecklistItemCommand(url, task, '/me'), {command: '/me'}, {command: '/me'}],
  [
    'edited',
    (url, task) => updateChecklistItemTitleAndDescription(url, task, {title: 'B2', description: 'more'}),
    {title: 'B2', description: 'more'},
    {title: 'B2', description: 'more'},
  ],
];

test.each(CHANGES)(
  'the task that was pressed is %s, though others have moved it',
  async (_name, change, sent, stored) => {
    const {serverUrl, server, database, run, b, path, ids} = await storedRun();
    server.as('bob').request('DELETE', `${path}${ITEMS}/0`);
    const others = structuredClone(run.checklists[0].items.filter((item) => item !== b));

    expect(await change(serverUrl, ids)).toEqual({});

    expect(b).toMatchObject(sent);
    expect(run.checklists[0].items.filter((item) => item !== b)).toEqual(others);
    expect(await getTactoraChecklistItemById(database, b.id)).toMatchObject(stored);
  },
);

// The app has heard of neither change.
test('whoever edits one text of a task, or of a run, leaves what others have made of the other one', async () => {
  const {serverUrl, server, run, b, path, ids} = await storedRun();
  const bob = server.as('bob');
  bob.request('PUT', `${path}${ITEMS}/1`, {title: 'B', description: 'By Friday'});
  orThrow(await updateChecklistItemTitleAndDescription(serverUrl, ids, {title: 'B2'}));
  expect(b).toMatchObject({title: 'B2', description: 'By Friday'});

  bob.request('PATCH', path, {name: 'Release 2'});
  orThrow(await updateTactoraRun(serverUrl, run.id, {summary: 'Soon'}));
  expect(run).toMatchObject({name: 'Release 2', summary: 'Soon'});
});

test('of two tasks with one id, the one that shows is ticked', async () => {
  const {serverUrl, run, b, ids} = await storedRun();
  run.checklists[0].items.push({...b, title: 'B again'});
  run.update_at++;
  const {run: stored} = orThrow(await fetchTactoraRun(serverUrl, run.id));
  expect(stored.checklists?.[0].items).toHaveLength(5);
  expect(await updateChecklistItem(serverUrl, ids, 'closed')).toEqual({});
  expect(run.checklists[0].items.map(({title, state}) => title + state)).toEqual([
    'A',
    'hidden',
    'B',
    'C',
    'B againclosed',
  ]);
});

test('a task that others have deleted cannot be changed, and goes here too', async () => {
  const {serverUrl, server, database, run, path, ids} = await storedRun();
  server.as('bob').request('DELETE', `${path}${ITEMS}/1`);
  expect(await deleteChecklistItem(serverUrl, ids)).toHaveProperty('error');
  expect(run.checklists[0].items.map(({title}) => title)).toEqual(['A', 'hidden', 'C']);
  expect(await database.table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM).fetchCount()).toBe(3);
});

// If the change were sent a second time, it might reach another task that has moved to the same place.
test.each([403, 502])('a change that meets the answer %s changes nothing', async (status) => {
  const {serverUrl, server, database, b, ids} = await storedRun();
  server.answerWith(status, 'PUT', {times: 1});
  expect(await updateChecklistItem(serverUrl, ids, 'closed')).toHaveProperty('error');
  expect([b.state, (await getTactoraChecklistItemById(database, b.id))?.state]).toEqual(['', '']);
});

test('ticks of several tasks do not wait for each other', async () => {
  const {serverUrl, server, run} = await storedRun();
  const [a, , b] = run.checklists[0].items;
  const release = server.stall('/state', {times: 1});
  const ticks = [a, b].map(({id}) => updateChecklistItem(serverUrl, {runId: run.id, itemId: id}, 'closed'));
  await Promise.race(ticks);
  release();
  expect(await Promise.all(ticks)).toEqual([{}, {}]);
  expect([a.state, b.state]).toEqual(['closed', 'closed']);
});

test('an edit of a task that somebody has deleted is refused once, without another try', async () => {
  const {serverUrl, run, ids} = await storedRun();
  run.checklists[0].items = [];
  const edit = () => updateChecklistItemTitleAndDescription(serverUrl, ids, {title: 'B2'});
  const saving = offeringRetry(createIntl({locale: 'en'}), UNSAVED, edit);
  expect(await answerAlert('OK')).toMatchObject({
    title: "Your changes weren't saved",
    message: 'Somebody else has removed this from the checklist.',
    buttons: ['OK'],
  });
  expect(await saving).toHaveProperty('error');
});

test('the runs come back after an upgrade of their plugin', async () => {
  const {server, database} = await storedRun();
  await hearEvents(server, () => [disableRuns(server.state), enableRuns(server.state)]);
  expect(await database.table(TACTORA_TABLES.TACTORA_RUN).fetchCount()).toBe(1);
});
