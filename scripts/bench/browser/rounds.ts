// One round of each thing that is timed in the browser.

import {callApp, whenPresent} from '@test/browser/app';
import type {Locator, Page} from 'playwright-core';

import {END_MARK as mark, longestFrameAround, longestFrameOfScroll, timeUntilShown} from './in_page';
import {timeInAll, timeLongest, type Timing} from './trace';
import {selectorOfPost, type Workplace} from './workplace';

/**
 * Sets both how far back scrollPosts goes and how many lines the plain page gets. The channel
 * needs at least this many posts outside threads, or the lookup in scrollPosts finds none.
 */
const SCROLLED_POSTS = 2000;

/** A quick fling: 12,000 points a second. */
export const POINTS_A_FRAME = 200;

/** A quick typist. */
const KEY_MS = 60;

/** Waiting this long lets the app finish what it does in the background, which must not count for the next figure. */
export const SETTLE_MS = 1500;

const POST_LIST = '[data-testid="channel.post_list.flat_list"]';
const CHANNEL_LIST = '[data-testid="channel_list.categories"]';

/**
 * Leaves the app with the channel open, then loads it anew from a blank page. No click follows the
 * load, so timeUntilShown counts from the page's opening.
 */
export async function startAgain(place: Workplace, {isStalled = false} = {}): Promise<Timing> {
  const {server, page, newestPost} = place;
  await showChannel(place);
  await page.goto('about:blank');
  const release = isStalled ? server.stall() : undefined;
  const timing = await timeInAll(page, async () => {
    // Returning at the commit lets the watching begin while the page still loads. Waiting for the
    // load event could miss the moment when the post appears and give too long a time.
    await page.goto(server.url, {waitUntil: 'commit'});
    return page.evaluate(timeUntilShown, {selector: newestPost, mark});
  });
  // Released only after the timing, but before the wait, so that held answers do not count.
  release?.();
  await page.waitForTimeout(SETTLE_MS);
  return timing;
}

/**
 * The aiming is done before the trace starts. The clock starts at the click's own time stamp, so
 * the way from here to the browser is not counted.
 */
export async function pressChannel(place: Workplace): Promise<Timing> {
  const {page, newestPost: selector} = place;
  const press = await aimAtChannel(place);
  return timeInAll(page, () => during(page, page.evaluate(timeUntilShown, {selector, mark}), press));
}

export async function longestFrameOfPress(place: Workplace): Promise<Timing> {
  const {page, newestPost: selector} = place;
  return longestFrame(page, selector, await aimAtChannel(place));
}

export async function scrollPosts(place: Workplace): Promise<Timing> {
  const {server, page, channel} = place;
  const roots = server.state.postsInChannel.of(channel.id).filter((post) => !post.root_id);
  // With 100,000 such posts this is the one at index 98,000.
  const until = selectorOfPost(roots[roots.length - SCROLLED_POSTS].id);
  // Going home first makes showChannel open the list again. It leaves an open list as it is, and
  // one that already shows the target would end the scroll without a frame.
  await showHome(place);
  await showChannel(place);
  return timeLongest(page, () =>
    page.evaluate(longestFrameOfScroll, {list: POST_LIST, step: -POINTS_A_FRAME, until, mark}),
  );
}

export async function scrollChannels(place: Workplace): Promise<Timing> {
  const {page} = place;
  await showHome(place);
  const until = '[data-testid="channel_list.channel_item.town-square"]';
  const timing = await timeLongest(page, () =>
    page.evaluate(longestFrameOfScroll, {list: CHANNEL_LIST, step: POINTS_A_FRAME, until, mark}),
  );
  // Neither showHome nor the scroll itself resets the position. The next round must start from the
  // top, where the first channel's row is also found.
  await page.locator(CHANNEL_LIST).evaluate((list) => list.scrollTo({top: 0}));
  return timing;
}

export async function scrollPlainText({page}: Workplace): Promise<Timing> {
  const plain = await page.context().newPage();
  const lines = '<p>Sounds good to me.</p>'.repeat(SCROLLED_POSTS);
  // The id changes once the position is past 60,000, which is what the selector `#far` waits for.
  // At 200 points a frame, 300 steps reach exactly 60,000 and the 301st goes past it.
  await plain.setContent(
    `<main style="height: 100vh; overflow: auto" onscroll="this.id = this.scrollTop > 60000 ? 'far' : ''">${lines}</main>`,
  );
  const timing = await timeLongest(plain, () =>
    plain.evaluate(longestFrameOfScroll, {list: 'main', step: POINTS_A_FRAME, until: '#far', mark}),
  );
  await plain.close();
  return timing;
}

export async function typeMessage(place: Workplace): Promise<Timing> {
  await showChannel(place);
  return typeInto(place.page.getByTestId('channel.post_draft.post.input'));
}

export async function typePlainText({page}: Workplace): Promise<Timing> {
  const plain = await page.context().newPage();
  await plain.setContent('<textarea></textarea>');
  const timing = await typeInto(plain.locator('textarea'));
  await plain.close();
  return timing;
}

/** Times the arrival of a message in the open channel, and deletes it afterwards. */
export async function receive(place: Workplace, message: string): Promise<Timing> {
  const {server, page, channel} = place;
  const bob = server.as('bob');
  // The id is chosen here because the watching needs its selector before the message exists. With
  // 100 posts stored it is `message100` followed by 16 times `x`.
  const id = `message${server.state.posts.all().length}`.padEnd(26, 'x');
  await showChannel(place);
  const timing = await longestFrame(page, selectorOfPost(id), () => bob.post(channel.id, message, {id}));
  bob.delete(id);
  // The round ends only when the deletion is drawn, so that this work does not fall into the next
  // round.
  await page.locator(selectorOfPost(id)).getByText('(message deleted)').waitFor();
  return timing;
}

/**
 * The attribute is set after the last key, so the watching spans all 34 keys, about two seconds at
 * 60 ms each, and one second more. The field must be a textarea to match the selector.
 */
async function typeInto(field: Locator): Promise<Timing> {
  const timing = await longestFrame(field.page(), 'textarea[data-is-typed]', async () => {
    await field.pressSequentially('Sounds good to me, see you at ten.', {delay: KEY_MS});
    await field.evaluate((element) => element.toggleAttribute('data-is-typed', true));
  });
  // An attribute left behind would match at once in the next round and end its watching after a
  // second, in the middle of the typing.
  await field.evaluate((element) => element.toggleAttribute('data-is-typed', false));
  await field.clear();
  return timing;
}

/** The longest frame from the action until the element has been shown for a second. */
export function longestFrame(page: Page, selector: string, act: () => unknown): Promise<Timing> {
  return timeLongest(page, () =>
    during(page, page.evaluate(longestFrameAround, {selector, lingerMs: 1000, mark}), act),
  );
}

/**
 * `watching` must already have been started by the caller. Its result is returned, and that of
 * `act` is dropped.
 */
export async function during(page: Page, watching: Promise<number>, act: () => unknown): Promise<number> {
  // The page runs these calls in order, so once this one is answered the watching has begun.
  await page.evaluate(() => undefined);
  await act();
  return watching;
}

/** Returns the function that presses the channel's row. Finding the row is work for the page and must not be timed. */
async function aimAtChannel(place: Workplace) {
  const {page, row} = place;
  await showHome(place);
  const box = await page.locator(row).boundingBox();
  return () => page.mouse.click((box?.x ?? 0) + 100, (box?.y ?? 0) + 10);
}

/**
 * Does nothing more if a post list is visible already, so repeated calls cost no settling time. It
 * does not check which channel that list belongs to.
 */
export async function showChannel({page, channel}: Workplace) {
  await whenPresent(page, 'Boolean(globalThis.testApp)');
  if (!(await page.locator(POST_LIST).isVisible())) {
    await callApp(page, 'openChannel', channel.id);
    await page.locator(POST_LIST).waitFor();
    await page.waitForTimeout(SETTLE_MS);
  }
}

/**
 * Waits even when no channel was open, so whatever ran before has settled too.
 */
async function showHome({page}: Workplace) {
  if (await page.locator(POST_LIST).isVisible()) {
    await page.getByTestId('navigation.header.back').click();
  }
  await page.waitForTimeout(SETTLE_MS);
}
