import {drawLandscape} from '@chat_server/pictures/drawings';
import {callApp} from '@test/browser/app';
import {DESK, PHONE} from '@test/browser/browser';
import {eventually} from '@test/eventually';

import {DOUBLE_TAP_DELAY} from '@/utils/functions';
import {delay} from '@/utils/promises';

import {attach, button, composerOf, onServer, shown, startServer, stored, visit, write} from './kit';

const UPLOAD = 'POST /api/v4/files';
const PICTURE = {name: 'hills.png', mimeType: 'image/png', buffer: drawLandscape(720, 450)};
const NOTES = {name: '50% notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Bring a coat.')};
const SCRIPTED = {
  name: 'drawing.svg',
  mimeType: 'image/svg+xml',
  buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><script>steal()</script></svg>'),
};

test('a failed and an interrupted upload are retried after a reload, arrive whole and open for the reader', async () => {
  const server = await startServer();
  const [alice, bob] = await Promise.all(['alice', 'bob'].map((as) => visit(server, {as, in: 'channel'})));

  server.answerWith(500, UPLOAD, {times: 1, message: 'The disk is full.'});
  await attach(alice, NOTES);
  await alice.getByText('The disk is full.').waitFor();
  server.stall(UPLOAD, {times: 1});
  // A press right after the last one would count as the second half of a double tap.
  await delay(DOUBLE_TAP_DELAY);
  await attach(alice, PICTURE);
  await alice.getByTestId('uploads').getByRole('progressbar').waitFor();
  // Waits for the copy of the picture, by which the upload can be tried again.
  await stored(alice, `/${PICTURE.name}`);

  await alice.reload();
  for (const {name} of [NOTES, PICTURE]) {
    await button(alice, `Retry uploading ${name}`).click();
    await button(alice, name).and(alice.locator(':not([aria-disabled=true])')).waitFor();
  }
  await alice.getByRole('button', {name: /^Send/}).click();

  await button(bob, PICTURE.name).click();
  const picture = bob.getByRole('dialog').getByRole('img', {name: PICTURE.name});
  await eventually(async () => expect((await picture.boundingBox())?.width).toBeGreaterThan(PHONE.width - 5));
  await button(bob, 'Close').click();
  await picture.waitFor({state: 'detached'});
  await shown(bob, NOTES.name).click();
  await bob.getByRole('alertdialog').getByText('Bring a coat.').waitFor();

  const arrived = server.state.files
    .all()
    .filter(({info}) => info.post_id)
    .map(({bytes}) => bytes);
  expect(arrived).toEqual([NOTES.buffer, PICTURE.buffer]);

  // The drawing must not come from an address of the app: opened in a tab of its own, it would run its script there.
  await attach(alice, SCRIPTED);
  const drawing = alice.getByTestId('uploads').locator('img').last();
  await eventually(async () => expect(await drawing.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(9));
  expect(await drawing.getAttribute('src')).toMatch(/^data:/);

  await delay(DOUBLE_TAP_DELAY);
  await attach(alice, NOTES);
  const newest = button(alice, NOTES.name);
  await eventually(async () => {
    const {x = 0, width = Infinity} = (await newest.boundingBox()) ?? {};
    expect(x + width).toBeLessThan(PHONE.width);
  });

  // An alert comes up over the notes that Bob reads.
  server.answerWith(401);
  server.addUser({id: 'newcomer', username: 'newcomer'});
  server.as('newcomer').post('channel', 'Hello');
  const alert = bob.getByRole('alertdialog', {name: 'Session Expired'});
  await alert.waitFor();
  await bob.keyboard.press('Escape');
  await alert.waitFor({state: 'detached'});
  await bob.getByRole('alertdialog').getByText('Bring a coat.').waitFor();
});

test('a dropped file goes to the conversation under the mouse, also if the page has just moved there', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Some words');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await shown(page, 'Some words').click();
  await composerOf(page, 'thread').waitFor();
  await page.waitForTimeout(500);
  await page.getByRole('article').first().focus();
  const mouse = await page.context().newCDPSession(page);
  const data = {items: [], files: [__filename], dragOperationsMask: 1};
  for (const screen of ['channel', 'thread']) {
    const {x, y, width} = (await page.getByTestId(`${screen}.screen`).boundingBox()) ?? {x: 0, y: 0, width: 0};
    for (const type of ['dragEnter', 'drop'] as const) {
      await mouse.send('Input.dispatchDragEvent', {type, x: x + width / 2, y: y + 200, data});
    }
    await page
      .getByTestId(`${screen}.post_draft`)
      .getByRole('button', {name: /^Remove/})
      .waitFor();
    // The next Enter must not press the message. Where the caret is, it stays.
    expect(await composerOf(page).evaluate((input) => input === document.activeElement)).toBe(true);
  }
});

test('a message is sent while the pictures of its channel are still loading', async () => {
  const server = await startServer();
  for (let number = 0; number < 8; number++) {
    const {id} = server.addFile(PICTURE.name, PICTURE.buffer, {width: 720, height: 450, has_preview_image: true});
    server.addPost({channel_id: 'channel', file_ids: [id]});
  }
  const release = server.stall('/preview');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const asked = () => server.requests.filter((request) => request.endsWith('/preview'));
  await eventually(() => expect(asked().length).toBeGreaterThan(1));

  await write(page, 'On my way');
  await eventually(() => expect(onServer(server)).toContain('On my way'));
  release();
});

test('pictures whose connections have died are fetched anew, and hold up those of other channels only for seconds', async () => {
  const server = await startServer();
  for (const channelId of ['channel', 'channel', 'channel', 'town-square']) {
    const {id} = server.addFile(PICTURE.name, PICTURE.buffer, {width: 720, height: 450, has_preview_image: true});
    server.addPost({channel_id: channelId, file_ids: [id]});
  }
  const page = await visit(server, {as: 'alice'});
  const pictures = button(page, PICTURE.name).locator('img');
  server.stall('/preview', {times: 3});
  await callApp(page, 'openChannel', 'channel');
  await eventually(() => expect(server.requests.filter((request) => request.endsWith('/preview'))).toHaveLength(3));
  await callApp(page, 'openChannel', 'town-square');
  await pictures.waitFor();
  await callApp(page, 'openChannel', 'channel');
  await eventually(async () => expect(await pictures.count()).toBe(3));
});

test("a picture in whose place a proxy's page came shows when the channel is opened again", async () => {
  const server = await startServer();
  const {id} = server.addFile(PICTURE.name, PICTURE.buffer, {width: 720, height: 450, has_preview_image: true});
  server.addPost({channel_id: 'channel', file_ids: [id], message: 'Look'});
  const page = await visit(server, {as: 'alice'});
  const lift = server.answerByProxy(200, id);
  await callApp(page, 'openChannel', 'channel');
  // The request for the picture itself comes after that for its preview.
  await server.waitForRequest(new RegExp(`${id}$`));
  await callApp(page, 'openChannel', 'town-square');
  lift();

  await callApp(page, 'openChannel', 'channel');
  const picture = button(page, PICTURE.name).locator('img');
  await eventually(async () => expect(await picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(720));
});

test('a picture comes although the server limits the number of requests', async () => {
  const server = await startServer();
  const {id} = server.addFile(PICTURE.name, PICTURE.buffer, {width: 720, height: 450, has_preview_image: true});
  server.addPost({channel_id: 'channel', file_ids: [id]});
  const page = await visit(server, {as: 'alice'});
  server.answerWith(429, id, {times: 2});
  await callApp(page, 'openChannel', 'channel');
  const picture = button(page, PICTURE.name).locator('img');
  await eventually(async () => expect(await picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(720));
});

test('a picture that no browser can draw is not fetched again each time that its channel opens', async () => {
  const server = await startServer();
  const {id} = server.addFile('scan.tiff', Buffer.alloc(100_000, 'II*'));
  server.addPost({channel_id: 'channel', file_ids: [id], message: 'Look'});
  const page = await visit(server, {as: 'alice'});
  for (const channelId of ['channel', 'town-square', 'channel']) {
    await callApp(page, 'openChannel', channelId);
    await shown(page, 'Look').waitFor({state: channelId === 'channel' ? 'visible' : 'detached'});
    await delay(1000);
  }
  expect(server.requests.filter((request) => request.endsWith(id))).toHaveLength(1);
});
