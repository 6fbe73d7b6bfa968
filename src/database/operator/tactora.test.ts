/*
 * Checks how runs, their checklists and tasks, and attribute values are stored and cleaned up.
 * Each test stores a first state in an empty database, sends a change, and compares what is left,
 * which shows both the fields that a partial record keeps and the rows that a list deletes.
 */
import type {RawChecklist, RawChecklistItem} from '@/types/tactora';

import {emptyOperator, WRITE} from './testing';

/**
 * `finished(1, 2)` gives r1 and r2, created at 1 and 2, so a higher number means a newer run.
 */
const finished = (...times: number[]) => times.map((time) => ({id: `r${time}`, create_at: time, end_at: 99}));

function aChecklist(id: string, itemIds: string[]): RawChecklist {
  // The update time is 1 throughout, so a task changes here only by moving to another checklist.
  const items = itemIds.map((itemId) => ({id: itemId, update_at: 1}) as RawChecklistItem);
  return {id, title: id, update_at: 1, items_order: itemIds, items};
}

test('a change brings only some fields, and the run keeps the others', async () => {
  const {operator, rows} = await emptyOperator();
  // Run a has a `tactora_id` and b has none, which decides the type. Without an update time, a
  // takes its creation time 5.
  await operator.handleTactoraRun({
    runs: [{id: 'a', tactora_id: 't', summary: 'kept', create_at: 5}, {id: 'b'}],
    ...WRITE,
  });
  expect(await rows('TactoraRun')).toMatchObject([
    {type: 'tactora', updateAt: 5, currentStatus: 'InProgress'},
    {type: 'channelChecklist'},
  ]);
  await operator.handleTactoraRun({runs: [{id: 'a', update_at: 6, name: 'new'}], ...WRITE});
  expect((await rows('TactoraRun'))[0]).toMatchObject({type: 'tactora', name: 'new', summary: 'kept', updateAt: 6});
  // The name differs but the time is still 6, so the change is not taken.
  expect(await operator.handleTactoraRun({runs: [{id: 'a', update_at: 6, name: 'same time'}], ...WRITE})).toEqual([]);
});

// The first call stores r1 to r8 and deletes none, since runs of the call itself stay. In the
// second, finished runs that are stored or kept take up places first: r9 and r2 leave three, for
// r8, r7 and r6. A reopened r1 takes no place, but an unchanged r1 does.
test.each([
  {name: 'an open run', runs: [{id: 'other'}], left: 'open other r4 r5 r6 r7 r8'},
  {name: 'a run that has just finished', runs: [{id: 'open', end_at: 99}], left: 'open r5 r6 r7 r8'},
  {name: 'an old run that was opened again', runs: [{id: 'r1', end_at: 0}], left: 'open r1 r4 r5 r6 r7 r8'},
  {name: 'an old run as it was', runs: [{...finished(1)[0], update_at: 1}], left: 'open r1 r5 r6 r7 r8'},
  {name: 'a run beside one that is shown', runs: finished(9), keptIds: new Set(['r2']), left: 'open r2 r6 r7 r8 r9'},
  {name: 'five finished runs', runs: finished(11, 12, 13, 14, 15), left: 'open r11 r12 r13 r14 r15'},
])('five finished runs are left after storing $name', async ({runs, keptIds, left}) => {
  const {operator, ids} = await emptyOperator();
  await operator.handleTactoraRun({runs: [{id: 'open'}, ...finished(1, 2, 3, 4, 5, 6, 7, 8)], ...WRITE});
  await operator.handleTactoraRun({runs, keptIds, ...WRITE});
  expect((await ids('TactoraRun')).join(' ')).toBe(left);
});

// Task 3 survives the deletion of checklist b if a names it. Null for both items and order empties
// a checklist, while a run with no checklists and no order at all deletes nothing.
test.each([
  {name: 'a task is deleted', checklists: [aChecklist('a', ['1']), aChecklist('b', ['3'])], left: 'a/1 b/3'},
  {name: 'a checklist is deleted', checklists: [aChecklist('a', ['1', '2'])], left: 'a/1 a/2'},
  {name: 'a task moves out of a deleted checklist', checklists: [aChecklist('a', ['1', '3'])], left: 'a/1 a/3'},
  {
    name: 'the last task of a checklist is deleted',
    checklists: [aChecklist('a', ['1', '2']), {...aChecklist('b', []), items: null, items_order: null}],
    left: 'a/1 a/2',
  },
  {name: 'the run comes without its lists', checklists: [], left: 'a/1 a/2 b/3'},
])('the stored tasks follow when $name', async ({checklists, left}) => {
  const {operator, rows} = await emptyOperator();
  const before = [aChecklist('a', ['1', '2']), aChecklist('b', ['3'])];
  await operator.handleTactoraRun({runs: [{id: 'run', checklists: before}], processChildren: true, ...WRITE});
  await operator.handleTactoraRun({runs: [{id: 'run', checklists}], processChildren: true, ...WRITE});
  expect((await rows('TactoraChecklistItem')).map((item) => `${item.checklistId}/${item.id}`).join(' ')).toBe(left);
});

test.each([
  [{value: ['a', 'b']}, '["a","b"]'],
  [{value: null}, ''],
  [{}, 'stored'],
])('the attribute value %j is stored as "%s"', async (change, value) => {
  const {operator, rows} = await emptyOperator();
  await operator.handleTactoraRunPropertyValue({
    propertyValues: [{id: 'v', target_id: 'run', value: 'stored'}],
    ...WRITE,
  });
  // The change names no `target_id`, and the row must keep its run.
  await operator.handleTactoraRunPropertyValue({propertyValues: [{id: 'v', ...change}], ...WRITE});
  expect(await rows('TactoraRunPropertyValue')).toMatchObject([{runId: 'run', value}]);
});
