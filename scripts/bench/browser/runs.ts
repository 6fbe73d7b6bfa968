/*
 * Measures how smoothly a large run of checklists opens and scrolls in the browser, with a
 * scrolled page of plain text as the reference. One small workplace and one run serve all rounds.
 * The rounds depend on their order: one opens the run and leaves it open, and the next scrolls
 * through it and closes it again. The timings then become figures with the common frame limit.
 */
import {createRun, enableRuns, type Run} from '@chat_server/state/run';
import {callApp} from '@test/browser/app';

import {Screens} from '@/constants/screens';

import type {Figure} from '../measure';
import {END_MARK as mark, longestFrameOfScroll} from './in_page';
import {longestFrame, POINTS_A_FRAME, scrollPlainText, SETTLE_MS, showChannel} from './rounds';
import {figure, FRAME_LIMIT, inTurns} from './suite';
import {timeLongest, type Timing} from './trace';
import {openWorkplace, type Workplace} from './workplace';

const ROUNDS = 3;
const CHECKLISTS = 20;
const TASKS = 50;

const selectorOf = ({id}: {id: string}) => `[data-testid="tactora_run.checklist.${id}"]`;

/** The reference is a page of plain text. */
export async function* runsSuite(): AsyncIterable<Figure | string> {
  // Runs are enabled before the server gets its channels and posts and before the page is opened.
  const place = await openWorkplace({channels: 5, posts: 60, prepare: ({state}) => enableRuns(state)});
  try {
    yield `Longest frame of a run with ${CHECKLISTS} checklists of ${TASKS} tasks, against a page of plain text`;
    const run = addRun(place);
    await showChannel(place);
    // inTurns keeps this order in every turn, so scrollRun finds the run that openRun left open.
    const [plain, opening, scrolling] = await inTurns(ROUNDS, [
      () => scrollPlainText(place),
      () => openRun(place, run),
      () => scrollRun(place, run),
    ]);
    yield figure('opening it', FRAME_LIMIT, opening, plain);
    yield figure('scrolling through it', FRAME_LIMIT, scrolling, plain);
  } finally {
    await place.close();
  }
}

function addRun({server: {state}, channel}: Workplace): Run {
  const {id: channel_id, team_id} = channel;
  // All checklists get this same array, which makes 20 times 50, or 1,000 tasks. Of each 50, the
  // 17 whose index divides by 3 have an assignee and the 13 whose index divides by 4 have a due
  // date.
  const items = Array.from({length: TASKS}, (_, index) => ({
    title: `Task ${index} that somebody has to look at`,
    assignee_id: index % 3 ? '' : 'user',
    due_date: index % 4 ? 0 : Date.now() + index * 1000,
  }));
  return createRun(
    state,
    {name: 'Large', channel_id, team_id, owner_user_id: 'user', tactora_id: 'tactora'},
    Array.from({length: CHECKLISTS}, (_, index) => ({title: `Checklist ${index}`, items})),
  );
}

/** Opens the run and leaves it open. */
async function openRun(place: Workplace, run: Run): Promise<Timing> {
  const {page} = place;
  const open = () => callApp(page, 'open', Screens.TACTORA_RUN, {tactoraRunId: run.id});
  const timing = await longestFrame(page, selectorOf(run.checklists[0]), open);
  await page.waitForTimeout(SETTLE_MS);
  return timing;
}

async function scrollRun({page}: Workplace, run: Run): Promise<Timing> {
  // The last checklist must not be drawn when the run opens, or the scroll would end before its
  // first frame.
  const until = selectorOf(run.checklists[CHECKLISTS - 1]);
  const list = '[data-testid="tactora_run.checklists"]';
  const timing = await timeLongest(page, () =>
    page.evaluate(longestFrameOfScroll, {list, step: POINTS_A_FRAME, until, mark}),
  );
  await page.keyboard.press('Escape');
  // Waits until the list has left the document, so that the next opening does not find the old
  // checklist and take it for the new one.
  await page.locator(list).waitFor({state: 'detached'});
  return timing;
}
