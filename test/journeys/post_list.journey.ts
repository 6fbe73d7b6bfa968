import {callApp} from '@test/browser/app';
import {DESK} from '@test/browser/browser';
import {eventually} from '@test/eventually';

import {DAY, SECOND} from '@/constants/durations';

import {startServer, visit} from './kit';

test('a reader pages back, keeps their place while a message arrives, and is led to it', async () => {
  const server = await startServer();
  const [room] = server.addMany({postsPerChannel: 145});
  const page = await visit(server, {as: 'alice', in: room.id});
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

test('a reader who scrolls through an imported history finds each message, in the order of the server', async () => {
  const server = await startServer();
  // Imported times have whole seconds, and some are still to come.
  const start = Math.floor(Date.now() / SECOND) * SECOND - DAY;
  const times = Array.from({length: 400}, (_, n) => start + Math.floor(n / 7) * SECOND + (n < 398 ? 0 : 2 * DAY));
  const texts = times.map((_, n) => `Line ${n}`);
  times.forEach((create_at, n) =>
    server.addPost({channel_id: 'channel', user_id: 'other', message: texts[n], create_at}),
  );
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const lines = page.getByText(/^Line \d+$/);
  await lines.first().hover();
  const found = new Set<string>();
  while (!found.has('Line 0')) {
    const drawn = await lines.allTextContents();
    drawn.forEach((text) => found.add(text));
    expect(drawn).toEqual(texts.filter((text) => drawn.includes(text)));
    await page.mouse.wheel(0, -400);
  }
  expect(texts.filter((text) => !found.has(text))).toEqual([]);
});

test('the oldest messages keep their place while a slow server is asked for more', async () => {
  const server = await startServer();
  Array.from({length: 30}, (_, index) => server.as('bob').post('channel', `Line ${index}`));
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByTestId('channel.post_list.flat_list').hover();
  await page.mouse.wheel(0, -5000);
  await page.getByText('Welcome to Channel').waitFor();
  const oldest = page.getByText('Line 0', {exact: true});
  const place = await oldest.boundingBox();

  server.stall('/posts');
  server.dropSockets();
  await page.getByTestId('channel.post_list.flat_list').getByLabel('Loading').waitFor();
  expect(await oldest.boundingBox()).toEqual(place);
});

test('a click counts for what was pressed, though a new message moves that before the release', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  bob.post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const author = page.getByRole('button', {name: 'Bob Baker'}).last();
  await author.hover();
  const place = await author.boundingBox();

  await page.mouse.down();
  bob.post('channel', 'At noon?');
  await eventually(async () => expect(await author.boundingBox()).not.toEqual(place));
  await page.mouse.up();
  await page.getByTestId('user_profile.screen').waitFor();
});

test('the wheel scrolls the messages also over the button that lies on them', async () => {
  const server = await startServer();
  const [room] = server.addMany({postsPerChannel: 100});
  const page = await visit(server, {as: 'alice', size: DESK});
  // On coarser screens Chromium passes the wheel on by itself.
  const screen = await page.context().newCDPSession(page);
  await screen.send('Emulation.setDeviceMetricsOverride', {...DESK, deviceScaleFactor: 2, mobile: false});
  await callApp(page, 'openChannel', room.id);
  const toNewest = page.getByRole('button', {name: 'Go to the newest message'});
  await page.getByText('Number 100', {exact: true}).hover();
  await page.mouse.wheel(0, -1000);
  await toNewest.hover();

  await page.mouse.wheel(0, 3000);

  await toNewest.waitFor({state: 'hidden'});
});
