import type {ChatServer} from '@chat_server/server';
import {createRun, enableRuns, type Run} from '@chat_server/state/run';
import {DESK, PHONE} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, field, onServer, startServer, visit} from './kit';

const taskBox = (page: Page, title: string) => page.getByRole('checkbox', {name: title, exact: true});

const sheet = (page: Page, title: string) => page.getByRole('dialog', {name: title, exact: true});

const ticked = (page: Page, title: string) =>
  page.getByRole('checkbox', {name: title, exact: true, checked: true}).waitFor();

async function openRun(server: ChatServer, as: string, size = PHONE) {
  const page = await visit(server, {as, size, in: 'channel'});
  // Until the button counts the run, it leads to the list of runs.
  await button(page, 'Tactora checklists').filter({hasText: '1'}).click();
  await taskBox(page, 'Pack').waitFor();
  return page;
}

/** Starts a run in the channel. Alice and bob take part. Further checklists lie below the window's edge. */
function startRun({state}: ChatServer, furtherChecklists: string[] = []): Run {
  enableRuns(state);
  const people = {owner_user_id: 'user', participant_ids: ['user', 'other']};
  return createRun(state, {name: 'Journey', channel_id: 'channel', team_id: 'team', ...people}, [
    {title: 'Before', items: ['Book', 'Pay', 'Pack', 'Lock up'].map((title) => ({title}))},
    ...furtherChecklists.map((title) => ({title, items: Array.from({length: 20}, () => ({title: 'Walk on'}))})),
  ]);
}

test('two people work through one checklist, one of them offline while the other deletes tasks', async () => {
  const server = await startServer();
  const run = startRun(server);
  const tasks = () => run.checklists[0].items.map(({title, state}) => `${title}:${state}`);
  const [alice, bob] = [await openRun(server, 'alice'), await openRun(server, 'bob')];

  await taskBox(alice, 'Pay').click();
  await ticked(bob, 'Pay');

  await bob.context().setOffline(true);
  server.dropSockets();
  for (const title of ['Book', 'Pay']) {
    await button(alice, title).click();
    await button(alice, 'Delete task').click();
    await button(alice, 'Delete').click();
    await taskBox(alice, title).waitFor({state: 'detached'});
  }
  await button(alice, 'New').click();
  await field(alice, 'Task name').fill('Wave');
  await button(alice, 'Add').click();
  await taskBox(alice, 'Wave').waitFor();

  // Bob still sees the deleted tasks above this one. His press fails offline, and must not hit another task later.
  await taskBox(bob, 'Pack').click();
  await bob.getByTestId('toast').waitFor();
  await bob.context().setOffline(false);
  await eventually(async () => {
    await taskBox(bob, 'Pack').click();
    await ticked(bob, 'Pack');
  });
  expect(tasks()).toEqual(['Pack:closed', 'Lock up:', 'Wave:']);
  await ticked(alice, 'Pack');
  await taskBox(bob, 'Wave').waitFor();
  await taskBox(bob, 'Book').waitFor({state: 'detached'});

  // A screen reader names the sheet that Alice has open by the task's new title.
  await button(alice, 'Wave').click();
  await sheet(alice, 'Wave').waitFor();
  await button(bob, 'Wave').click();
  await button(bob, 'Edit Task').click();
  await field(bob, 'Task name').fill('Wave twice');
  await bob.keyboard.press('Enter');
  await Promise.all([alice, bob].map((page) => sheet(page, 'Wave twice').waitFor()));
  await button(bob, 'Command None').click();
  await field(bob, 'Command').pressSequentially('/echo Bye');
  await bob.keyboard.press('Enter');
  await button(bob, 'Command /echo Bye').waitFor();
});

test('at a desk the menu of a task is back in its place after an edit', async () => {
  const server = await startServer();
  startRun(server);
  const page = await openRun(server, 'alice', DESK);
  await button(page, 'Lock up').click();
  await sheet(page, 'Lock up').waitFor();
  // The sheet may still be settling, by less than a pixel.
  const placeOf = async (name: string) =>
    Object.values((await sheet(page, name).boundingBox()) ?? {}).map((points) => Math.round(points));
  // For a few frames, the sheet's content lies below the window.
  await eventually(async () => expect((await placeOf('Lock up'))[1]).toBeLessThan(DESK.height));
  const place = await placeOf('Lock up');
  await button(page, 'Edit Task').click();
  await field(page, 'Task name').fill('Lock the door');
  await page.keyboard.press('Enter');
  await eventually(async () => expect(await placeOf('Lock the door')).toEqual(place));
});

test('tasks can be added to a checklist by keyboard one after the other, and none goes to another or to the conversation', async () => {
  const server = await startServer();
  const run = startRun(server, ['During', 'After']);
  const page = await openRun(server, 'alice', DESK);
  await button(page, 'New').first().click();
  for (const title of ['Sweep', 'Water the plants']) {
    await page.keyboard.type(title, {delay: 30});
    await page.keyboard.press('Enter');
    await taskBox(page, title).waitFor();
    // Until the form has closed, keys reach nothing.
    await page.waitForTimeout(300);
    await button(page, 'New').and(page.locator(':focus')).waitFor();
    await page.keyboard.press('Enter');
  }
  await page.keyboard.type('Leave\nMore', {delay: 30});
  await taskBox(page, 'Leave').waitFor();
  expect(run.checklists.map(({items}) => items.length)).toEqual([7, 20, 20]);
  expect(await composerOf(page).inputValue()).toBe('');
  expect(onServer(server)).toEqual([]);
});

test('Back leads from a checklist to the list from which it was opened', async () => {
  const server = await startServer();
  startRun(server);
  const page = await visit(server, {as: 'alice', size: DESK});
  // The channel's own button is there earlier.
  await page.getByRole('navigation').getByRole('button', {name: 'Tactora checklists'}).click();
  await button(page, 'Journey').click();
  await taskBox(page, 'Pack').click();
  await ticked(page, 'Pack');
  await page.goBack();
  await taskBox(page, 'Pack').waitFor({state: 'detached'});
  await button(page, 'Journey').waitFor();
});
