import {composerOf, startServer, visit} from './kit';

test('suggestions are worked by keys and by the mouse, and taking one sends nothing, but a complete command is sent', async () => {
  const server = await startServer();
  server.addUser({username: 'anna.le', first_name: 'Anna', last_name: 'Le'});
  server.addUser({username: 'anna.vu', first_name: 'Anna', last_name: 'Vu'});
  const root = server.addPost({channel_id: 'channel', message: 'Who comes?'});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText('Who comes?').click();
  const field = composerOf(page, 'thread');
  const option = (name: RegExp, selected?: boolean) => page.getByRole('option', {name, selected});

  await field.pressSequentially('@anna');
  await option(/anna\.le/, true).waitFor();
  await page.keyboard.press('ArrowDown');
  await option(/anna\.vu/, true).waitFor();
  await page.keyboard.press('Enter');

  await page.keyboard.type(':tada');
  await option(/:tada:/, true).waitFor();
  await page.keyboard.press('Tab');

  await page.keyboard.type('~town');
  await option(/Town\sSquare/).click();

  // Escape must close the list and not the thread.
  await page.keyboard.type('@bo');
  await option(/bob/).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('listbox').waitFor({state: 'detached'});
  await page.keyboard.type('b');
  expect(await field.inputValue()).toBe('@Anna Vu 🎉 ~town-square @bob');

  const sent = page.waitForResponse(/\/api\/v4\/posts$/);
  await page.keyboard.press('Enter');
  await sent;
  const replies = server.state.posts.all().filter(({root_id, type}) => root_id === root.id && !type);
  expect(replies.map(({message}) => message)).toEqual(['@anna.vu 🎉 ~town-square @bob']);

  await page.keyboard.type('/mute');
  await option(/mute/).waitFor();
  await page.keyboard.press('Enter');
  await server.waitForRequest('/commands/execute');
});
