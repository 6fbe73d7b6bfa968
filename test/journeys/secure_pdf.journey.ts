import {writePdfPages} from '@chat_server/pictures/pdf';
import {TABLET} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, closeAndSearch, shown, startServer, visit} from './kit';

const SECRET = 'The vault opens at noon';
const pages = Array.from({length: 2000}, (_, index) => ({
  title: `${SECRET} ${index + 1}`,
  lines: ['https://example.com/vault'],
}));

async function enterPassword(page: Page, password: string) {
  await page.getByLabel('Password', {exact: true}).fill(password);
  await page.keyboard.press('Enter');
}

test('a locked PDF opens with its password alone, draws what is near, follows the rule for links and leaves nothing', async () => {
  const server = await startServer();
  server.state.config.MobileEnableSecureFilePreview = 'true';
  const files = {
    'locked.pdf': writePdfPages(pages, 'tea'),
    'guessed.pdf': writePdfPages(pages.slice(0, 1), 'milk'),
    'open.pdf': writePdfPages(pages.slice(0, 1)),
    'damaged.pdf': Buffer.from('%PDF-1.4 and then nothing of use'),
  };
  for (const [name, content] of Object.entries(files)) {
    server.addPost({channel_id: 'channel', file_ids: [server.addFile(name, content).id]});
  }
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const open = (name: string) => page.getByRole('button', {name: new RegExp(`^${name}`)}).click();

  await open('locked.pdf');
  await enterPassword(page, 'coffee');
  await page.getByText('You have 4 attempts remaining').waitFor();
  await enterPassword(page, 'tea');
  await page.getByRole('img', {name: '1 / 2000'}).locator('canvas').waitFor();
  await page.getByRole('link').first().click();
  await shown(page, 'Link Disabled').waitFor();
  await button(page, 'OK').click();

  await page.getByTestId('pdf.pages').press('End');
  await page.getByRole('img', {name: '2000 / 2000'}).locator('canvas').waitFor();
  await eventually(async () => expect(await page.locator('canvas').count()).toBeLessThan(5));
  await button(page, 'Close').click();

  await open('damaged.pdf');
  await shown(page, 'It is damaged, or not a PDF.').waitFor();
  await button(page, 'Close').click();

  await open('guessed.pdf');
  for (const remaining of [4, 3, 2, 1]) {
    await enterPassword(page, 'tea');
    await page.getByText(`You have ${remaining} attempt`).waitFor();
  }
  await enterPassword(page, 'tea');
  await shown(page, 'You’ve entered the wrong password too many times.').waitFor();
  await button(page, 'Close').click();
  await open('guessed.pdf');
  await enterPassword(page, 'milk');
  await page.getByRole('img', {name: '1 / 1'}).locator('canvas').waitFor();
  await button(page, 'Close').click();

  // In a large window it opens in a dialog, which is as high as what it holds.
  await page.setViewportSize(TABLET);
  await open('open.pdf');
  await page.getByRole('img', {name: '1 / 1'}).locator('canvas').waitFor();
  expect((await page.getByTestId('pdf.pages').boundingBox())?.height).toBeGreaterThan(600);
  await button(page, 'Close').click();
  await page.getByTestId('pdf.pages').waitFor({state: 'detached'});
  expect(await closeAndSearch(page, SECRET)).toEqual([]);
});
