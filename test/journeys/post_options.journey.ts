import {eventually} from '@test/eventually';

import {composerOf, startServer, visit} from './kit';

test('an author edits a post and its files while another device adds one, then empties and deletes it', async () => {
  const server = await startServer();
  const [old, late] = ['old.txt', 'late.txt'].map((name) => server.addFile(name, 'text').id);
  const {id} = server.as('alice').post('channel', 'Helo', {file_ids: [old]});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const post = page.getByTestId(`channel.post_list.post.${id}`);
  const button = (name: string | RegExp) => page.getByRole('button', {name, exact: true});
  const field = page.getByPlaceholder('Edit the post...');
  const confirm = () => page.getByRole('alertdialog').getByRole('button', {name: 'Delete'}).click();

  async function edit(text: string) {
    await post.hover();
    await post.getByRole('button', {name: 'Message options'}).click();
    await button('Edit').click();
    await field.fill(text);
    await button(/^Remove/).click();
    await confirm();
  }

  await edit('Hello');
  server.as('alice').request('PUT', `/api/v4/posts/${id}/patch`, {file_ids: [old, late]});
  await post.getByText('late.txt').waitFor({state: 'attached'});
  server.answerWith(403, `PUT /api/v4/posts/${id}/patch`, {times: 1, message: 'Too late.'});
  await button('Save').click();
  await page.getByText('Too late.').waitFor();
  await field.press('Control+Enter');
  await post.getByText('Hello').waitFor();
  expect(server.state.posts.get(id)).toMatchObject({message: 'Hello', file_ids: [late]});

  await edit('');
  await button('Save').click();
  await confirm();
  await composerOf(page).waitFor();
  expect(server.requests).toContain(`DELETE /api/v4/posts/${id}`);
});

test('a text that is being edited follows another device until it is touched, and its deletion is told', async () => {
  const server = await startServer();
  const {id} = server.as('alice').post('channel', 'Helo');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText('Helo').click({button: 'right', position: {x: 5, y: 5}});
  await page.getByRole('button', {name: 'Edit', exact: true}).click();

  server.as('alice').edit(id, 'Hello');
  await eventually(async () => expect(await page.getByPlaceholder('Edit the post...').inputValue()).toBe('Hello'));
  server.as('alice').delete(id);
  await page.getByRole('alertdialog', {name: 'The message that you were editing was deleted.'}).waitFor();
  await page.keyboard.press('Escape');
  await composerOf(page).click();
});

test('the options button leaves with the mouse, also after a press that has removed what it pressed', async () => {
  const server = await startServer();
  server.as('alice').react(server.as('bob').post('channel', 'Lunch?').id, 'pizza');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const reaction = page.getByRole('button', {name: 'pizza, 1 reaction'});
  await reaction.click();
  await reaction.waitFor({state: 'detached'});

  await composerOf(page).hover();
  const options = page.getByTestId('post.options.button');
  await eventually(async () => expect(await options.innerHTML()).toBe(''));

  await page.getByText('Lunch?').hover();
  await options.click();
  await page.getByRole('button', {name: 'Save', exact: true}).click();
  await composerOf(page).hover();
  await eventually(async () => expect(await options.innerHTML()).toBe(''));
});

test('an edit with an open end and an @ before a name mentions the same people, and leaves other words alone', async () => {
  const server = await startServer();
  ['anna.le', 'twin'].forEach((username) => server.addUser({username, first_name: 'Anna', last_name: 'Le'}));
  const {id} = server.as('alice').post('channel', '@anna.le, @tất cả @bob님: nine? @twin');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText('nine?').click({button: 'right', position: {x: 5, y: 5}});
  await page.getByRole('button', {name: 'Edit', exact: true}).click();
  const field = page.getByPlaceholder('Edit the post...');
  await field.press('Control+End');
  // Long enough for a list of people to open.
  await page.waitForTimeout(500);
  await field.press('Enter');
  await field.press('Control+Home');
  await field.pressSequentially('@');
  await field.press('Control+Enter');
  await eventually(() =>
    expect(server.state.posts.get(id)?.message.trimEnd()).toBe('@@anna.le, @tất cả @bob님: nine? @twin'),
  );
});
