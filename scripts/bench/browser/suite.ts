import {callApp} from '@test/browser/app';
import type {Page} from 'playwright-core';

import {type Figure, median} from '../measure';
import {HOSTILE_MESSAGES, LONG_MESSAGE} from './hostile_messages';
import {END_MARK as mark, longestFrameAround, longestFrameOfScroll, timeUntilShown} from './in_page';
import {timeInAll, timeLongest, type Timing} from './trace';
import {openWorkplace, selectorOfPost, type Workplace} from './workplace';

const ROUNDS = 3;
const FRAME_LIMIT = {ms: 100};
const SCROLLED_POSTS = 2000;

/** A quick fling: 12,000 points a second. */
const POINTS_A_FRAME = 200;

/** For what a start or a press sets going behind the screen, which must not count for the next figure. */
const SETTLE_MS = 1500;

const POST_LIST = '[data-testid="channel.post_list.flat_list"]';
const CHANNEL_LIST = '[data-testid="channel_list.categories"]';

/** The reference is the same app with next to nothing stored, or the same page with plain text. */
export async function* browserSuite(): AsyncIterable<Figure> {
  const large = await openWorkplace({channels: 2000, posts: 100_000});
  const small = await openWorkplace({channels: 5, posts: 60});
  try {
    yield* figures(large, small);
  } finally {
    await Promise.all([large.close(), small.close()]);
  }
}

async function* figures(large: Workplace, small: Workplace): AsyncIterable<Figure> {
  const [start, smallStart, stalledStart] = await inTurns([
    () => startAgain(large),
    () => startAgain(small),
    () => startAgain(large, {isStalled: true}),
  ]);
  yield figure('second start to the messages: 2,000 channels and 100,000 posts, to 5 and 60', 1.5, start, smallStart);
  yield figure('the same while the server answers nothing, to while it does', 1.2, stalledStart, start);

  const [press, smallPress] = await inTurns([() => pressChannel(large), () => pressChannel(small)]);
  yield figure('press on a channel to its messages: 100,000 posts, to 60', 2, press, smallPress);

  const plainScroll = await scrollPlainText(small);
  yield figure('longest frame, scrolling 2,000 posts; plain text', FRAME_LIMIT, await scrollPosts(large), plainScroll);
  yield figure('the same, scrolling 2,000 channels', FRAME_LIMIT, await scrollChannels(large), plainScroll);

  const plainMessage = await receive(small, LONG_MESSAGE);
  for (const [kind, message] of Object.entries(HOSTILE_MESSAGES)) {
    yield figure(`the same, 16,000 characters of ${kind}`, FRAME_LIMIT, await receive(small, message), plainMessage);
  }
}

async function startAgain(place: Workplace, {isStalled = false} = {}): Promise<Timing> {
  const {server, page, newestPost} = place;
  await showChannel(place);
  await page.goto('about:blank');
  const release = isStalled ? server.stall() : undefined;
  const timing = await timeInAll(page, async () => {
    await page.goto(server.url, {waitUntil: 'commit'});
    return page.evaluate(timeUntilShown, {selector: newestPost, mark});
  });
  release?.();
  return timing;
}

async function pressChannel(place: Workplace): Promise<Timing> {
  const {page, row, newestPost} = place;
  await showHome(place);
  const box = await page.locator(row).boundingBox();
  return timeInAll(page, async () => {
    const shown = page.evaluate(timeUntilShown, {selector: newestPost, mark});
    await whenWatching(page);
    await page.mouse.click((box?.x ?? 0) + 100, (box?.y ?? 0) + 10);
    return shown;
  });
}

async function scrollPosts(place: Workplace): Promise<Timing> {
  const {server, page, channel} = place;
  const roots = server.state.postsInChannel.of(channel.id).filter((post) => !post.root_id);
  const until = selectorOfPost(roots[roots.length - SCROLLED_POSTS].id);
  await showChannel(place);
  return timeLongest(page, () =>
    page.evaluate(longestFrameOfScroll, {list: POST_LIST, step: -POINTS_A_FRAME, until, mark}),
  );
}

async function scrollChannels(place: Workplace): Promise<Timing> {
  const {page} = place;
  await showHome(place);
  const until = '[data-testid="channel_list.channel_item.town-square"]';
  return timeLongest(page, () =>
    page.evaluate(longestFrameOfScroll, {list: CHANNEL_LIST, step: POINTS_A_FRAME, until, mark}),
  );
}

async function scrollPlainText({page}: Workplace): Promise<Timing> {
  const plain = await page.context().newPage();
  const lines = '<p>Sounds good to me.</p>'.repeat(SCROLLED_POSTS);
  await plain.setContent(
    `<main style="height: 100vh; overflow: auto" onscroll="this.id = this.scrollTop > 60000 ? 'far' : ''">${lines}</main>`,
  );
  const timing = await timeLongest(plain, () =>
    plain.evaluate(longestFrameOfScroll, {list: 'main', step: POINTS_A_FRAME, until: '#far', mark}),
  );
  await plain.close();
  return timing;
}

/** The message arrives in the open channel, and is deleted afterwards. */
async function receive(place: Workplace, message: string): Promise<Timing> {
  const {server, page, channel} = place;
  const bob = server.as('bob');
  const id = `message${server.state.posts.all().length}`.padEnd(26, 'x');
  await showChannel(place);
  const timing = await timeLongest(page, async () => {
    const longest = page.evaluate(longestFrameAround, {selector: selectorOfPost(id), lingerMs: 1000, mark});
    await whenWatching(page);
    bob.post(channel.id, message, {id});
    return longest;
  });
  bob.delete(id);
  return timing;
}

/** The page runs what it is sent in order, so by this answer the function sent before has begun. */
function whenWatching(page: Page) {
  return page.evaluate(() => undefined);
}

async function showChannel({page, channel}: Workplace) {
  await page.waitForFunction('globalThis.testApp');
  if (!(await page.locator(POST_LIST).isVisible())) {
    await callApp(page, 'openChannel', channel.id);
    await page.locator(POST_LIST).waitFor();
  }
  await page.waitForTimeout(SETTLE_MS);
}

async function showHome({page}: Workplace) {
  if (await page.locator(POST_LIST).isVisible()) {
    await page.getByTestId('navigation.header.back').click();
  }
  await page.waitForTimeout(SETTLE_MS);
}

/** The medians of rounds that take turns, so that a busy moment of the machine slows all alike. */
async function inTurns(rounds: Array<() => Promise<Timing>>): Promise<Timing[]> {
  const all = rounds.map((): Timing[] => []);
  for (let count = 0; count < ROUNDS; count++) {
    for (const [place, round] of rounds.entries()) {
      all[place].push(await round());
    }
  }
  return all.map((timings) => ({
    ms: median(timings.map(({ms}) => ms)),
    processorMs: median(timings.map(({processorMs}) => processorMs)),
  }));
}

function figure(name: string, target: Figure['target'], ours: Timing, reference: Timing): Figure {
  return {name, target, ...ours, referenceMs: reference.ms};
}
