import {eventually} from '@test/eventually';

import {startServer, topButton, visit} from './kit';

test('a thread is answered with emoji, reacted to, read to its start, and reopened after a reload', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  const root = bob.post('channel', 'Shall we ship?');
  server.configure({CollapsedThreads: 'always_on'});
  for (let number = 1; number <= 70; number++) {
    bob.reply(root.id, `Reason ${number}.`);
  }
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText('Shall we ship?').click();
  const thread = page.getByTestId('thread.screen');
  await thread.getByText('Reason 70.').waitFor();

  await topButton(page, 'Add emoji').click();
  for (const name of ['grinning', 'smiley', 'Delete last character', 'Show keyboard']) {
    await topButton(page, name).click();
  }
  await page.keyboard.type(' yes');
  await page.keyboard.press('Enter');
  await eventually(() => expect(server.state.posts.all().at(-1)).toMatchObject({root_id: root.id, message: '😀 yes'}));

  bob.react(server.state.posts.all().at(-1)?.id ?? '', 'tada');
  await topButton(page, 'Add reaction').click();
  await page.getByRole('dialog').getByRole('button', {name: 'grinning'}).first().waitFor();
  // Of some 1,900 emoji, only the rows in sight are drawn.
  expect(await page.getByRole('dialog').getByRole('button').count()).toBeLessThan(500);
  await topButton(page, 'Default Skin Tone').waitFor();
  await page.keyboard.type(':tada:');
  await topButton(page, 'tada').waitFor();
  await page.keyboard.press('Enter');
  await topButton(page, 'tada, 2 reactions').click({delay: 600});
  await page.getByRole('dialog').getByText(/bob/i).first().waitFor();

  await page.reload();
  await thread.getByText('Reason 70.').hover();
  while (!(await thread.getByText('Reason 1.').isVisible())) {
    await page.mouse.wheel(0, -2000);
    await page.waitForTimeout(200);
  }
});
