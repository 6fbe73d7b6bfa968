import {callApp} from '@test/browser/app';

import {startServer, visit} from './kit';

test('a reader pages back, keeps their place while a message arrives, and is led to it', async () => {
  const server = await startServer();
  const [room] = server.addMany({postsPerChannel: 145});
  const page = await visit(server, {as: 'alice'});
  await callApp(page, 'openChannel', room.id);
  const message = (text: string) => page.getByText(text, {exact: true});
  await message('Number 145').waitFor();

  await page.getByTestId('channel.post_list.flat_list').hover();
  while (!(await message('Number 1').isVisible())) {
    await page.mouse.wheel(0, -2000);
    await page.waitForTimeout(100);
  }
  await page.getByRole('button', {name: 'Go to the newest message'}).waitFor();
  await page.waitForTimeout(500);
  const place = await message('Number 1').boundingBox();

  server.as('bob').post(room.id, 'Anybody there?');
  const badge = page.getByRole('button', {name: 'New messages'});
  await badge.waitFor();
  expect(await message('Number 1').boundingBox()).toEqual(place);

  await badge.click();
  await badge.waitFor({state: 'hidden'});
  expect((await message('Anybody there?').boundingBox())?.y).toBeLessThan(page.viewportSize()?.height ?? 0);
});
