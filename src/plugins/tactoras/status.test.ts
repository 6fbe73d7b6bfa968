import {HOUR} from '@/constants/durations';
import type {RawChecklistItem, RawTactoraRun} from '@/types/tactora';

import {getChecklistProgress, getRunScheduledTimestamp, isDueSoon, isOverdue} from './status';

const tasks = (...fields: Array<Partial<RawChecklistItem>>) => fields as RawChecklistItem[];
const DONE = {state: 'closed'} as const;
const OPEN = {state: ''} as const;
const HIDDEN = {condition_action: 'hidden', completed_at: 0};

test.each([
  ['nothing', [], {progress: 0, completed: 0, totalNumber: 0, skipped: false}],
  ['one of eight', tasks(DONE, ...Array<object>(7).fill(OPEN)), {progress: 13, completed: 1, totalNumber: 8}],
  ['skipped ones alone', tasks({state: 'skipped'}), {progress: 0, totalNumber: 0, skipped: true}],
  ['a hidden one', tasks(DONE, {...OPEN, ...HIDDEN}), {progress: 100, totalNumber: 1}],
  ['a hidden one that is done', tasks(OPEN, {...DONE, ...HIDDEN, completed_at: 5}), {progress: 50, totalNumber: 2}],
])('the progress of %s', (_name, items, progress) => {
  expect(getChecklistProgress(items)).toMatchObject(progress);
});

test.each([
  {hours: 11, state: '', expected: [false, true]},
  {hours: 13, state: '', expected: [false, false]},
  {hours: -1, state: 'in_progress', expected: [true, true]},
  {hours: -1, state: 'closed', expected: [false, false]},
  {hours: 0, state: '', expected: [false, false]},
] as const)('a task in state "$state" that is due in $hours hours, 0 being never', ({hours, state, expected}) => {
  const now = 100 * HOUR;
  const [task] = tasks({state, due_date: hours && now + hours * HOUR});
  expect([isOverdue(task, now), isDueSoon(task, now)]).toEqual(expected);
});

test.each([
  [{current_status: 'InProgress', previous_reminder: 900e9}, 1000 + 900_000],
  [{current_status: 'InProgress', previous_reminder: 0}, 1000],
  [{current_status: 'Finished', previous_reminder: 900e9}, 7],
])('the time beside the status of %j', (fields, time) => {
  const run = {last_status_update_at: 1000, end_at: 7, ...fields} as RawTactoraRun;
  expect(getRunScheduledTimestamp(run)).toBe(time);
});
