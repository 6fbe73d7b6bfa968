/*
 * Plays through conversations with AI agents in a real browser, against a simulated server on
 * which a scripted agent answers. Tests with two pages check what another device or another user
 * sees of the same conversation. The agent has to be added before anybody signs in, and absence is
 * checked only after something else has shown that the answer is complete.
 */
import type {ChatServer} from '@chat_server/server';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, shown, startServer, visit, write} from './kit';

async function startWithAgent(): Promise<ChatServer> {
  const server = await startServer();
  server.addAgent();
  return server;
}

async function openThread(page: Page) {
  // Text that is in the page but not visible is left out, so that the click finds the link on the
  // open screen.
  await page.getByText('1 reply').filter({visible: true}).click();
  await composerOf(page, 'thread').waitFor();
}

test('an answer outlasts a reload while it is written, and another device shows the same', async () => {
  const server = await startWithAgent();
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Channel').click();
  // Eighty weeks make the answer long enough to be still in progress after the reload, and when
  // the second device stops it.
  await write(page, '@ai-bot write a report of 80 weeks');
  await openThread(page);
  await shown(page, 'Week 1').waitFor();
  await page.reload();
  await shown(page, 'Week 2').waitFor();

  const other = await visit(server, {as: 'alice'});
  await button(other, 'Channel').click();
  await openThread(other);
  // Pressed on one device only. The button has to vanish on both, which shows that the first one
  // hears of the end too.
  await button(other, 'Stop Generating').click();
  for (const device of [page, other]) {
    await button(device, 'Stop Generating').waitFor({state: 'detached'});
    await shown(device, 'Week 1').first().waitFor();
  }
  // Counting does not wait, so this comes after the button has gone. The last week is missing
  // because the answer was cut off.
  expect(await shown(page, 'Week 80').count()).toBe(0);

  await write(other, 'Thank you', 'thread');
  await other.getByText(/click here to loop in/).click();
  for (const device of [page, other]) {
    await device.getByText(/^Looped in @/).waitFor();
  }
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

  // The agent asks for more than one tool call: the first is accepted and another is rejected. The
  // result is then kept from the others in the channel.
  await button(alice, 'Accept').first().click();
  await button(alice, 'Reject').click();
  await button(alice, 'Keep private').click();
  for (const page of [alice, bob]) {
    await shown(page, 'As you like. There is nothing that I could tell you about it.').waitFor();
  }
  // Bob has the agent's closing answer by now, so a result that leaked would already be on his
  // page. Alice can still open hers below.
  expect(await bob.getByText(/"title"|"id"/).count()).toBe(0);
  await alice.getByText('Create Task').click();
  await alice.getByText('"id"').waitFor();
});

test('a chat with an agent goes on after its first message, and is found again beside a new one', async () => {
  const server = await startWithAgent();
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Agents').click();
  // Holds back the requests that create posts. The second message and the start of a third are
  // thus written before the server has answered the first.
  const release = server.stall(/POST .*\/posts$/);
  await write(page, 'hello', 'agent_chat');
  await shown(page, 'hello').waitFor();
  await write(page, 'Fail, please', 'agent_chat');
  await composerOf(page, 'agent_chat').pressSequentially(' And then');
  release();
  await page.getByText('I find things in your messages').waitFor();
  await page.getByText('Please try again later').filter({visible: true}).first().waitFor();
  // The unsent text has to follow from the composer of the new chat into that of the thread, and
  // survive the reload below.
  expect(await composerOf(page, 'agent_chat').inputValue()).toBe(' And then');

  await page.reload();
  await composerOf(page, 'thread').waitFor();
  expect(await composerOf(page, 'thread').inputValue()).toBe(' And then');
  await button(page, 'Back').click();
  await button(page, 'Agents').click();
  await composerOf(page, 'agent_chat').waitFor();
  // The draft belongs to the thread now, so a new chat starts empty.
  expect(await composerOf(page, 'agent_chat').inputValue()).toBe('');

  await button(page, 'Agent chat history').click();
  await button(page, 'New chat').click();
  await page.getByText('Ask Agents anything').waitFor();
  await button(page, 'Agent chat history').click();
  // "hello" is the root and does not count. The replies are the agent's answer, "Fail, please" and
  // the notice of its failure.
  await page.getByText('3 replies').waitFor();
  await shown(page, 'hello').click();
  await composerOf(page, 'thread').waitFor();
  await page.getByText('Please try again later').filter({visible: true}).first().waitFor();
});

test('the chosen agent rewrites a draft, and tells what a channel is about', async () => {
  const server = await startWithAgent();
  // A second agent, so that the choice made below can be told from the default.
  server.addAgent({username: 'scribe', first_name: 'Scribe'});
  server.as('bob').post('channel', 'The lift is out of order');
  const page = await visit(server, {as: 'alice'});
  await shown(page, 'Channel').click();
  await composerOf(page).pressSequentially('One thing. And another.');
  await button(page, 'Rewrite with AI').click();
  await page.getByText('Selected Agent').click();
  await page.getByText('@scribe').click();
  await page.getByText('Scribe', {exact: true}).waitFor();
  await button(page, 'Shorten').click();
  // Tries 300 times with pauses of 100 ms, so for about thirty seconds instead of the usual
  // twenty.
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('One thing.'), {
    pauseMs: 100,
    times: 300,
  });

  await page.getByTestId('channel_header.channel_quick_actions.button').click();
  await button(page, 'Ask Agents').click();
  await button(page, 'Summarize unreads').click();
  // The agent chosen for the rewriting is also the one that is asked here, without being selected
  // again.
  await page.getByPlaceholder('Write to Scribe').waitFor();
  // Bob wrote this before alice signed in, so it is among her unread messages and has to appear in
  // the summary.
  await page
    .getByText(/wrote: The lift is out of order/)
    .first()
    .waitFor();
});
