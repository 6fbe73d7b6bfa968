import {callApp} from '@test/browser/app';
import type {Page} from 'playwright-core';

import {startServer, visit} from './kit';

const fieldOf = (page: Page, screen = 'channel') => page.getByTestId(`${screen}.post_draft.post.input`);
const shown = (page: Page, text: string) => page.getByText(text, {exact: true}).filter({visible: true}).last();

async function write(page: Page, text: string, screen?: string) {
  await fieldOf(page, screen).pressSequentially(text);
  await page.keyboard.press('Enter');
}

test('two people talk in a channel and in a thread, one of them offline for a while', async () => {
  const server = await startServer();
  const alice = await visit(server, {as: 'alice'});
  const bob = await visit(server, {as: 'bob'});
  await Promise.all([alice, bob].map((page) => callApp(page, 'openChannel', 'channel')));
  await fieldOf(bob).waitFor();

  await fieldOf(alice).pressSequentially('Lunch?');
  await bob.getByText(/is typing/).waitFor();
  await alice.getByRole('button', {name: 'Send', exact: true}).click();
  await shown(bob, 'Lunch?').waitFor();

  await bob.context().setOffline(true);
  server.dropSockets();
  await write(alice, 'At noon');
  await write(bob, 'Gladly');
  await bob.getByTestId('post.failed.button').waitFor();
  await bob.context().setOffline(false);
  await shown(bob, 'At noon').waitFor();
  await bob.getByTestId('post.failed.button').click();
  await bob.getByText('Try Again').click();
  await shown(alice, 'Gladly').waitFor();

  await shown(bob, 'Lunch?').click();
  await write(bob, 'Noodles', 'thread');
  await shown(alice, 'Lunch?').click();
  await fieldOf(alice, 'thread').waitFor();
  await shown(alice, 'Noodles').waitFor();

  const written = server.state.posts.all().filter(({type}) => !type);
  expect(written.map(({message, root_id}) => [message, Boolean(root_id)])).toEqual([
    ['Lunch?', false],
    ['At noon', false],
    ['Gladly', false],
    ['Noodles', true],
  ]);
});

test('an unsent text outlasts a switch of channel and a reload', async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  await callApp(page, 'openChannel', 'channel');
  await fieldOf(page).pressSequentially('Half a');
  await callApp(page, 'openChannel', 'town-square');
  await page.getByPlaceholder('Write to Town Square').pressSequentially('Elsewhere');
  await callApp(page, 'openChannel', 'channel');
  await page.getByPlaceholder('Write to Town Square').waitFor({state: 'detached'});

  await fieldOf(page).focus();
  await page.keyboard.type(' thought');
  await page.waitForTimeout(1000);
  await page.reload();

  expect(await fieldOf(page).inputValue()).toBe('Half a thought');
  await callApp(page, 'openChannel', 'town-square');
  expect(await page.getByPlaceholder('Write to Town Square').inputValue()).toBe('Elsewhere');
});
