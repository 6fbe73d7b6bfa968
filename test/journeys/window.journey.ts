import {PHONE, TABLET} from '@test/browser/browser';
import type {Page} from 'playwright-core';

import {startServer, visit} from './kit';

const button = (page: Page, name: string) => page.getByRole('button', {name, exact: true});

test("after a reload the browser's Back leaves the app, and opens no screen of before", async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  await button(page, 'Find channels...').click();
  await button(page, 'Open a DM').click();
  await page.getByRole('checkbox', {name: 'bob'}).waitFor();

  await page.reload();
  await button(page, 'Find channels...').waitFor();
  await page.evaluate('history.back()');

  await page.waitForURL('about:blank');
});

test("the browser's Back closes a screen, and its Forward does not open it again", async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  await button(page, 'Find channels...').click();
  await page.getByRole('searchbox').waitFor();
  await page.evaluate('history.back()');
  await page.waitForURL(/channel_list/);

  const returned = page.waitForEvent('framenavigated', (frame) => frame.url().includes('channel_list'));
  await page.evaluate('history.forward()');
  await returned;

  await button(page, 'Channel').click();
  await page.getByPlaceholder('Write to Channel').waitFor();
});

test('a window that grows shows the open channel beside the list, and Ctrl+K takes the typing from it', async () => {
  const server = await startServer();
  server.addChannel({name: 'garden', display_name: 'Garden'});
  const page = await visit(server, {as: 'alice', size: PHONE});
  await button(page, 'Garden').click();
  await page.getByPlaceholder('Write to Garden').waitFor();

  await page.setViewportSize(TABLET);
  await page.getByTestId('tablet_pane').getByPlaceholder('Write to Garden').click();
  await page.keyboard.press('Control+k');
  await page.getByRole('heading', {name: 'Recent'}).waitFor();
  await page.keyboard.type('gar');

  expect(await page.getByRole('searchbox').inputValue()).toBe('gar');
});
