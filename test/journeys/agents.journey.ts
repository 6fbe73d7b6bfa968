import type {ChatServer} from '@chat_server/server';
import type {Page} from 'playwright-core';

import {button, composerOf, shown, startServer, visit, write} from './kit';

async function startWithAgent(): Promise<ChatServer> {
  const server = await startServer();
  server.addAgent();
  return server;
}

async function openThread(page: Page) {
  await page.getByText('1 reply').filter({visible: true}).click();
  await composerOf(page, 'thread').waitFor();
}

test('an answer outlasts a reload while it is written, and another device shows the same', async () => {
  const server = await startWithAgent();
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Channel').click();
  await write(page, '@ai-bot write a report of 80 weeks');
  await openThread(page);
  await shown(page, 'Week 1').waitFor();
  await page.reload();
  await shown(page, 'Week 2').waitFor();

  const other = await visit(server, {as: 'alice'});
  await button(other, 'Channel').click();
  await openThread(other);
  await button(other, 'Stop Generating').click();
  for (const device of [page, other]) {
    await button(device, 'Stop Generating').waitFor({state: 'detached'});
    await shown(device, 'Week 1').waitFor();
  }
  expect(await shown(page, 'Week 80').count()).toBe(0);
});

test('a tool runs when it is accepted, and its result stays private when the user says so', async () => {
  const server = await startWithAgent();
  const [alice, bob] = [await visit(server, {as: 'alice'}), await visit(server, {as: 'bob'})];
  for (const page of [alice, bob]) {
    await button(page, 'Channel').click();
  }
  await write(alice, '@ai-bot add a task: buy a surprise');
  for (const page of [alice, bob]) {
    await openThread(page);
  }

  await button(alice, 'Accept').first().click();
  await button(alice, 'Reject').click();
  await button(alice, 'Keep private').click();
  for (const page of [alice, bob]) {
    await page.getByText('There is nothing that I could tell you').waitFor();
  }
  expect(await bob.getByText(/"title"|"id"/).count()).toBe(0);
  await alice.getByText('Create Task').click();
  await alice.getByText('"id"').waitFor();
});
