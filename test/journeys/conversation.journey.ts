import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';

import {composerOf, shown, startServer, stored, visit, write} from './kit';

test('two people talk in a channel and in a thread, one of them offline for a while', async () => {
  const server = await startServer();
  const alice = await visit(server, {as: 'alice', in: 'channel'});
  const bob = await visit(server, {as: 'bob', in: 'channel'});
  await composerOf(bob).waitFor();

  await composerOf(alice).pressSequentially('Lunch?');
  await bob.getByText(/is typing/).waitFor();
  await alice.getByRole('button', {name: 'Send', exact: true}).click();
  await shown(bob, 'Lunch?').last().waitFor();

  await bob.context().setOffline(true);
  server.dropSockets();
  await write(alice, 'At noon');
  await write(bob, 'Gladly');
  await bob.getByTestId('post.failed.button').waitFor();
  await bob.context().setOffline(false);
  await shown(bob, 'At noon').last().waitFor();
  await bob.getByTestId('post.failed.button').click();
  await bob.getByText('Copy Text').click();
  await eventually(async () => expect(await bob.evaluate('navigator.clipboard.readText()')).toBe('Gladly'));
  await bob.getByTestId('post.failed.button').click();
  await bob.getByText('Try Again').click();
  await shown(alice, 'Gladly').last().waitFor();

  await shown(bob, 'Lunch?').last().click();
  await write(bob, 'Noodles', 'thread');
  await shown(alice, 'Lunch?').last().click();
  await composerOf(alice, 'thread').waitFor();
  await shown(alice, 'Noodles').last().waitFor();

  const written = server.state.posts.all().filter(({type}) => !type);
  expect(written.map(({message, root_id}) => [message, Boolean(root_id)])).toEqual([
    ['Lunch?', false],
    ['At noon', false],
    ['Gladly', false],
    ['Noodles', true],
  ]);
});

test('an unsent text outlasts a switch of channel and a reload', async () => {
  const page = await visit(await startServer(), {as: 'alice', in: 'channel'});
  await composerOf(page).pressSequentially('Half a');
  await callApp(page, 'openChannel', 'town-square');
  await page.getByPlaceholder('Write to Town Square').pressSequentially('Elsewhere');
  await callApp(page, 'openChannel', 'channel');
  await page.getByPlaceholder('Write to Town Square').waitFor({state: 'detached'});

  await composerOf(page).focus();
  await page.keyboard.type(' thought');
  await stored(page, 'Half a thought');
  await page.reload();

  expect(await composerOf(page).inputValue()).toBe('Half a thought');
  await callApp(page, 'openChannel', 'town-square');
  expect(await page.getByPlaceholder('Write to Town Square').inputValue()).toBe('Elsewhere');
});
