import type {Page} from 'playwright-core';

import {END_MARK} from './in_page';

export type Timing = {ms: number; processorMs: number};

type TraceEvent = {name: string; pid: number; tid: number; ts: number; tdur?: number};

/** `work` measures a time by the clock and sets the end mark. The processor time of all tasks until then is added. */
export async function timeInAll(page: Page, work: () => Promise<number>): Promise<Timing> {
  const {ms, tasks} = await trace(page, work);
  return {ms, processorMs: tasks.reduce((sum, task) => sum + task, 0)};
}

/** Like `timeInAll`, but with the processor time of the longest task. */
export async function timeLongest(page: Page, work: () => Promise<number>): Promise<Timing> {
  const {ms, tasks} = await trace(page, work);
  return {ms, processorMs: tasks.reduce((longest, task) => Math.max(longest, task), 0)};
}

/** `tasks` are the processor times of the pieces of work that the page's own thread did. */
async function trace(page: Page, work: () => Promise<number>): Promise<{ms: number; tasks: number[]}> {
  const session = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  session.on('Tracing.dataCollected', ({value}) => value.forEach((event) => events.push(Object(event))));
  await session.send('Tracing.start', {
    traceConfig: {includedCategories: ['blink.user_timing', 'disabled-by-default-devtools.timeline']},
  });
  const ms = await work();
  await Promise.all([
    new Promise((resolve) => session.once('Tracing.tracingComplete', resolve)),
    session.send('Tracing.end'),
  ]);
  await session.detach();

  const end = events.findLast(({name}) => name === END_MARK);
  if (!end) {
    throw new Error('The page has set no end mark');
  }
  const tasks = events
    .filter(({name, pid, tid, ts}) => name === 'RunTask' && pid === end.pid && tid === end.tid && ts <= end.ts)
    .map(({tdur = 0}) => tdur / 1000);
  return {ms, tasks};
}
