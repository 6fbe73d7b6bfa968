import {callApp} from '@test/browser/app';
import {DESK, TABLET} from '@test/browser/browser';
import type {Locator, Page} from 'playwright-core';

import {button, composerOf, field, shown, startServer, visit} from './kit';

/** Presses the keys, and waits until the focus is on the control. */
async function go(page: Page, keys: string[], control: Locator) {
  for (const key of keys) {
    await page.keyboard.press(key, {delay: 30});
  }
  await control.and(page.locator(':focus')).waitFor();
}

const message = (page: Page, text: string) => page.getByRole('article').filter({has: shown(page, text)});

async function tabTo(page: Page, control: Locator) {
  await control.waitFor();
  while ((await control.and(page.locator(':focus')).count()) === 0) {
    await page.keyboard.press('Tab');
  }
}

test('by keys alone a user reads back, opens a thread and deletes a message, and the focus is never lost', async () => {
  const server = await startServer();
  const [room] = server.addMany({postsPerChannel: 100});
  const page = await visit(server, {as: 'alice'});
  const row = page.getByRole('button', {name: room.display_name});
  await tabTo(page, row);
  await go(page, ['Enter'], composerOf(page));
  await message(page, 'Number 100').waitFor();

  await go(page, ['ArrowUp', 'ArrowUp'], message(page, 'Number 99'));
  await go(page, ['Enter'], composerOf(page, 'thread'));
  await go(page, ['Escape'], message(page, 'Number 99'));
  while (!(await message(page, 'Number 1').isVisible())) {
    await page.keyboard.press('PageUp', {delay: 200});
  }
  await go(page, ['End'], message(page, 'Number 100'));
  await go(page, ['ArrowDown', 'ArrowDown'], composerOf(page));

  server.as('alice').post(room.id, 'A slip');
  await message(page, 'A slip').waitFor();
  await go(page, ['ArrowUp'], message(page, 'A slip'));
  await tabTo(page, message(page, 'A slip').getByRole('button', {name: 'Message options'}));
  const sheet = page.getByRole('dialog', {name: 'Options'});
  await go(page, ['Enter'], sheet.getByRole('button'));
  await tabTo(page, button(page, 'Delete'));
  await go(page, ['Tab'], sheet.getByRole('button').first());
  await go(page, ['End', 'Enter'], page.getByRole('alertdialog'));
  await go(page, ['ArrowDown', 'ArrowRight', 'Tab', 'Shift+Tab', 'Enter'], composerOf(page));
  await message(page, 'A slip').waitFor({state: 'detached'});

  await go(page, ['Escape'], row);
});

test('beside the list, the keys go on from a channel that nobody may write in', async () => {
  const server = await startServer();
  const {id: channel_id} = server.addChannel({name: 'news', display_name: 'News'});
  server.state.newsChannels.add('news');
  const page = await visit(server, {as: 'alice', size: TABLET});
  await tabTo(page, button(page, 'News').first());
  await page.keyboard.press('Enter');
  await page.keyboard.press('x');
  await page.getByTestId('tablet_pane').getByText('This channel is read-only.').waitFor();

  await go(page, [], button(page, 'News').first());
  await go(page, ['ArrowDown'], button(page, 'Town Square').first());

  await go(page, ['Enter'], composerOf(page));
  server.addPost({channel_id, user_id: server.user('bob').id, message: 'We have moved'});
  await go(page, ['Control+k'], page.getByRole('searchbox'));
  await page.keyboard.type('News');
  await page.getByRole('option', {name: 'News', selected: true}).waitFor();
  await go(page, ['Enter'], message(page, 'We have moved'));
});

test('on a page beside the home, the keys go on in the next page, and come back to its row', async () => {
  const page = await visit(await startServer(), {as: 'alice', in: 'channel', size: DESK});
  await tabTo(page, button(page, 'Channel actions'));
  await page.keyboard.press('Enter');
  await tabTo(page, button(page, 'View info'));
  await page.keyboard.press('Enter');
  const row = page.getByRole('button', {name: 'Pinned Messages'});
  await tabTo(page, row);
  await go(page, ['Enter'], button(page, 'Back'));
  await go(page, ['Escape'], row);
});

test('whoever sends goes on writing, a refusal leaves the focus where it was, and a message that was found has it', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch at noon');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await go(page, [], composerOf(page));
  await page.keyboard.type('Gladly');
  await tabTo(page, button(page, 'Send'));
  await go(page, ['Space'], composerOf(page));
  await message(page, 'Gladly').waitFor();

  await page.keyboard.type('On my way');
  await button(page, 'Send').click({button: 'right'});
  await page.getByRole('radio', {name: 'Custom Time'}).click();
  await page.getByLabel('Select Date').and(page.locator('input')).fill('2099-01-15');
  await button(page, 'Select Time').click();
  await page.getByLabel('Select Time').and(page.locator('input')).fill('23:55');
  await go(page, ['Enter'], button(page, 'Select Date'));
  await button(page, 'Schedule Draft').click();
  await page.getByTestId('scheduled_post_options.screen').waitFor({state: 'detached'});

  await callApp(page, 'open', 'create_or_edit_channel');
  await go(page, [], field(page, 'Name'));
  await page.keyboard.type('Town Square');
  await tabTo(page, button(page, 'Create'));
  await page.keyboard.press('Enter');
  await page.getByTestId('edit_channel_info.error.text').waitFor();
  await go(page, [], button(page, 'Create'));
  await go(page, ['Escape'], composerOf(page));

  await page.keyboard.press('Escape');
  await tabTo(page, page.getByRole('tab', {name: 'Search'}));
  await go(page, ['Enter'], page.getByRole('searchbox'));
  await page.keyboard.type('Lunch');
  await page.keyboard.press('Enter');
  await tabTo(page, message(page, 'Lunch at noon'));
  await go(page, ['Enter'], page.getByRole('dialog').locator('[aria-current="true"]'));
});
