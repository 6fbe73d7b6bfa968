import type {TactoraRunModel} from '@/database/models/tactora_run';
import type {RawTactoraRun} from '@/types/tactora';

import {joinRuns} from './join_runs';

const fetched = (id: string, create_at: number, update_at: number) => ({id, create_at, update_at}) as RawTactoraRun;
const stored = (id: string, create_at: number, updateAt: number) =>
  ({...fetched(id, create_at, 0), updateAt, isStored: true}) as unknown as TactoraRunModel;

test('each run stands once, in its newer state, newest first', () => {
  const runs = joinRuns(
    [fetched('old', 1, 5), fetched('followed', 3, 5), fetched('changed elsewhere', 2, 9)],
    [stored('followed', 3, 7), stored('changed elsewhere', 2, 8), stored('just started', 4, 4)],
  );
  expect(runs.map((run) => [run.id, 'isStored' in run])).toEqual([
    ['just started', true],
    ['followed', true],
    ['changed elsewhere', false],
    ['old', false],
  ]);
});
