/*
 * Runs the random database checks once per seed, 500 steps each, on an in-memory driver opened for
 * that run.
 */
import {takeRandomSteps} from '@test/database_checks/random_steps';

import {IN_MEMORY, openDriver} from '@/platform/sqlite';

test.each([1, 2, 3, 4])('observers and records agree with plain SQLite after every step, seed %i', async (seed) => {
  await takeRandomSteps(await openDriver(IN_MEMORY), {seed, steps: 500});
});
