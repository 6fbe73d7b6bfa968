// Somebody follows notices, links, tabs and Back in any order. Each leads where it says, and Back to where they were.

import {signIn, whenPresent} from '@test/browser/app';
import {DESK} from '@test/browser/browser';
import {chooser, seedsOr} from '@test/chance';
import {furnish, type Hands, roam} from '@test/roaming';
import type {Page} from 'playwright-core';

import {composerOf, startServer, visit} from './kit';

const STEPS = 25;
const SIZES = [{width: 390, height: 844}, DESK];
/** The app first looks for half a second whether the tap has started it. */
const TAP_MS = 600;
const STORED_MS = 500;

test.each(seedsOr('1').flatMap((seed) => SIZES.map((size) => ({seed, size, width: size.width}))))(
  'in a window of $width, each step leads where it says, and Back to where one was (seed $seed)',
  async ({seed, size}) => {
    const [north, south] = [await startServer(), await startServer()];
    const rooms = furnish(north, south);
    const page = await visit(south, {as: 'alice', size});
    await signIn(page, north.url, 'alice');
    await roam(chooser(seed), handsOn(page, size === DESK), rooms, STEPS);
  },
);

function handsOn(page: Page, isWide: boolean): Hands {
  const turned = isWide ? [...SIZES] : SIZES.toReversed();
  return {
    isWide,
    async press(name, kind) {
      const within = kind ? page.getByTestId(kind).last() : page.locator('body');
      const named = within.getByText(name, {exact: true}).or(within.getByLabel(name, {exact: true}));
      await named.or(within.getByTestId(name)).filter({visible: true}).last().click();
    },
    goBack: () => page.evaluate('history.back()'),
    async tapNotice({server, teamId, id}, rootId) {
      const payload = {type: 'message', server_url: server.url, team_id: teamId, channel_id: id, root_id: rootId};
      const notice = {identifier: String(Math.random()), payload};
      await page.evaluate(`testDevice.notifications.tap(${JSON.stringify(notice)})`);
      await page.waitForTimeout(TAP_MS);
    },
    followLink: (address) => page.evaluate(`testDevice.links.deliver(${JSON.stringify(address)})`),
    async find(name) {
      await this.press('Find channels...');
      await page.keyboard.type(`${name}\n`);
    },
    answer: (button) => page.getByRole('alertdialog').getByRole('button', {name: button}).click(),
    async restart(isOffline) {
      // The app stores what is open a moment after it shows.
      await page.waitForTimeout(STORED_MS);
      await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');
      await page.context().setOffline(isOffline);
      await page.reload();
      await whenPresent(page, 'Boolean(globalThis.testApp)');
      await page.context().setOffline(false);
    },
    signIn: ({url}) => signIn(page, url, 'alice'),
    async turn() {
      await page.setViewportSize(turned[0]);
      turned.reverse();
    },
    async write(text, kind) {
      await composerOf(page, kind.replace('.screen', '')).last().click();
      await page.keyboard.type(`${text}\n`);
    },
    look: () => page.evaluate(pagesInReach),
  };
}

/** Runs in the page. What comes later lies on what comes before. */
function pagesInReach(): {kind: string; text: string}[] {
  const PAGES = '[data-testid$=".screen"], [data-testid="gallery"]';
  return [...document.querySelectorAll<HTMLElement>(PAGES)]
    .filter((page) => {
      const {x, y, width, height} = page.getBoundingClientRect();
      const pageAt = (share: number) => document.elementFromPoint(x + width / 2, y + height * share)?.closest(PAGES);
      return [0.1, 0.5, 0.9].some((share) => pageAt(share) === page);
    })
    .map((page) => ({kind: page.dataset.testid ?? '', text: page.innerText}));
}
