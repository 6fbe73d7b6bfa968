import {drawLandscape} from '@chat_server/pictures/drawings';
import {callApp, signIn, whenPresent} from '@test/browser/app';
import {
  fillDisk,
  isOnDisk,
  keptPictures,
  loseFolder,
  SPOILED_BYTES,
  spoilDatabaseWith,
  spoilPictures,
  storeFilesAsBefore,
} from '@test/browser/disk';
import {eventually} from '@test/eventually';
import {startScriptedServer} from '@test/scripted_server';
import type {Page} from 'playwright-core';

import {delay} from '@/utils/promises';

import {attach, button, closeAndSearch, passNight, startServer, stored, visit} from './kit';

const SECRET = 'The launch is on the ninth';
const PICTURE = 'A hill above the launch site';
const PATIENTLY = {pauseMs: 300, times: 100};
const PHOTO = Buffer.concat([drawLandscape(300, 200), Buffer.from(PICTURE)]);

async function readSecretUnder(policy?: Record<string, string>) {
  const server = await startServer();
  server.configure({MobileEphemeralModeEnabled: String(Boolean(policy)), ...policy});
  server.addPost({channel_id: 'channel', user_id: 'other', message: SECRET});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText(SECRET).waitFor();
  return {server, page};
}

/** Waits for so many pictures of the posts, people's faces among them. */
const whenDrawn = (page: Page, count: number) =>
  eventually(async () => {
    const pictures = page.getByRole('article').locator('img');
    const widths = await pictures.evaluateAll((all: HTMLImageElement[]) => all.map((img) => img.naturalWidth));
    expect(widths.filter((width) => width > 0)).toHaveLength(count);
  });

async function attachNotes(page: Page) {
  await attach(page, {name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Bring a coat.')});
  await stored(page, 'notes.txt');
}

test('a damaged database is replaced and filled from the server', async () => {
  const {server, page} = await readSecretUnder();
  await page.goto(`${server.url}/api/v4/system/ping`);
  // The app's worker holds the files for a moment longer.
  await eventually(() => spoilDatabaseWith(page, SECRET), PATIENTLY);

  await page.goto(server.url);
  await page.getByTestId('channel_list.channel_item.channel').waitFor({state: 'attached'});
  await callApp(page, 'openChannel', 'channel');
  await page.getByText(SECRET).waitFor();
  expect(await callApp(page, 'logs')).toContain('database wiped and recreated');
});

test("once the user has deleted the site's data in the browser's settings, the page starts anew", async () => {
  const {server, page} = await readSecretUnder();
  const session = await page.context().newCDPSession(page);
  await session.send('Storage.clearDataForOrigin', {origin: server.url, storageTypes: 'all'});
  await page.getByRole('button', {name: 'Sign in'}).waitFor();
  await signIn(page, server.url, 'bob');
  await callApp(page, 'openChannel', 'channel');
  await page.getByText(SECRET).waitFor();
});

test('an older page says that a newer one has stored the data, and offers to load it', async () => {
  const {page} = await readSecretUnder();
  await callApp(page, 'raiseDataVersion');
  await page.reload();
  await page.getByText('This is an older version of Tavrinelle').waitFor();
  const reloading = page.waitForEvent('load');
  await page.getByRole('button', {name: 'Reload'}).click();
  await reloading;
});

test.each(['contents', 'names'] as const)(
  'a page starts on a full disk, and keeps the files of an earlier release, whose database had their %s',
  async (inDatabase) => {
    const {server, page} = await readSecretUnder();
    await attachNotes(page);
    await page.goto(`${server.url}/api/v4/system/ping`);
    await storeFilesAsBefore(page, inDatabase);

    await fillDisk(page, server.url);
    for (let start = 0; start < 2; start++) {
      await page.goto(server.url);
      await page.getByText(SECRET).waitFor();
    }
    await button(page, 'notes.txt').click();
    await button(page, 'Open file').click();
    await page.getByRole('alertdialog').getByText('Bring a coat.').waitFor();
  },
);

test('a logout deletes a file also if there was no room to store the folders around it', async () => {
  const {page} = await readSecretUnder();
  await attachNotes(page);
  await loseFolder(page, '/documents/picked');
  await page.reload();
  await callApp(page, 'signOut');
  await page.getByTestId('server.screen').waitFor();
  expect(await closeAndSearch(page, 'Bring a coat.')).toEqual([]);
});

test('after too long a time offline the messages leave the disk, and Reconnect brings them back', async () => {
  const {server, page} = await readSecretUnder({
    MobileEphemeralModeAutoCacheCleanupDays: '7',
    MobileEphemeralModeDisconnectionTimeoutSeconds: '2',
    MobileEphemeralModeOfflinePersistenceTimerHours: '0',
  });
  await stored(page, SECRET);

  await server.stop();
  const reconnect = page.getByRole('button', {name: 'Reconnect'});
  await reconnect.click();
  await page.getByText("Couldn't reach the server.").waitFor();
  await eventually(async () => expect(await isOnDisk(page, SECRET)).toBe(false), PATIENTLY);

  await server.start();
  await page.reload();
  await reconnect.click();
  await page.getByTestId('channel_list.channel_item.channel').click();
  await page.getByText(SECRET).waitFor();
});

test('under zero persistence no message reaches the disk, and a reload fetches everything anew', async () => {
  const {page} = await readSecretUnder({MobileEphemeralModeAutoCacheCleanupDays: '0'});
  expect(await isOnDisk(page, SECRET)).toBe(false);

  await page.reload();
  await page
    .getByTestId(/^channel_list\.channel_item\./)
    .first()
    .waitFor({state: 'attached'});
  await callApp(page, 'openChannel', 'channel');
  await page.getByText(SECRET).waitFor();
  expect(await isOnDisk(page, SECRET)).toBe(false);
});

test('under zero persistence files that were asked for open, although another tab was looked at meanwhile', async () => {
  const {server, page} = await readSecretUnder({MobileEphemeralModeAutoCacheCleanupDays: '0'});
  const things = new Map<string, () => void>();
  for (const thing of ['coat', 'hat']) {
    const {id} = server.addFile(`${thing}.txt`, Buffer.from(`Bring a ${thing}.`));
    server.addPost({channel_id: 'channel', file_ids: [id]});
    things.set(thing, server.delayAnswer(id));
    await page.getByText(`${thing}.txt`, {exact: true}).click();
    await server.waitForRequest(id);
  }
  await page.evaluate(`
    Object.defineProperty(document, 'hidden', {value: true});
    document.dispatchEvent(new Event('visibilitychange'));
  `);
  for (const [thing, release] of things) {
    release();
    await page.getByRole('alertdialog').getByText(`Bring a ${thing}.`).waitFor();
    await button(page, 'Close').click();
  }
});

test('a file that is on its way while its message burns leaves nothing on the disk', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  const {id} = server.addFile('notes.txt', Buffer.from(SECRET));
  const post = server.addPost({channel_id: 'channel', user_id: 'user', type: 'burn_on_read', file_ids: [id]});
  await callApp(page, 'openChannel', 'channel');
  const release = server.delayAnswer(id);
  await page.getByText('notes.txt', {exact: true}).click();
  await server.waitForRequest(id);
  server.emit('post_burned', {post_id: post.id});
  await page.getByText('notes.txt', {exact: true}).waitFor({state: 'detached'});
  release();
  await page.getByText('An error occurred while downloading the file.').waitFor();
  expect(await closeAndSearch(page, SECRET)).toEqual([]);
});

test.each([
  {name: 'after signing out', policy: undefined},
  {name: 'under zero persistence', policy: {MobileEphemeralModeAutoCacheCleanupDays: '0'}},
])('$name the browser keeps nothing that was read, nor any answer of the server', async ({policy}) => {
  const {server, page} = await readSecretUnder(policy);
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');
  server.addPost({channel_id: 'channel', file_ids: [server.addFile('hill.png', PHOTO).id]});
  await page.getByRole('button', {name: 'hill.png'}).locator('img').waitFor();
  const otherHost = await startScriptedServer();
  const headers = {'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600'};
  otherHost.replyWith({headers, body: `<svg xmlns="http://www.w3.org/2000/svg"><desc>${PICTURE}</desc></svg>`});
  const picture = `${otherHost.url}/hill.png`;
  const images = {[picture]: {width: 200, height: 100}};
  server.addPost({channel_id: 'channel', user_id: 'other', message: `![Hill](${picture})`, metadata: {images}});
  await page.locator(`img[src="${picture}"]`).waitFor();
  await eventually(() => expect(otherHost.received).toHaveLength(1));

  if (policy) {
    expect(await keptPictures(page)).toEqual([]);
  } else {
    await eventually(async () => expect(await keptPictures(page)).toContain(PHOTO.length));
    await callApp(page, 'signOut');
    await page.getByTestId('server.screen').waitFor();
  }
  // The answers are compressed, so only their addresses could be found in the browser's cache.
  expect(await closeAndSearch(page, SECRET, `${server.url}/api/v4/`, PICTURE, picture)).toEqual([]);
  await otherHost.stop();
});

test('what was seen of pictures shows again without the server, which is not asked for it', async () => {
  const server = await startServer();
  server.addEmoji('our_star');
  server.addPost({channel_id: 'channel', message: ':our_star:', file_ids: [server.addFile('hill.png', PHOTO).id]});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await whenDrawn(page, 3);
  await eventually(async () => expect(await keptPictures(page)).toHaveLength(3));

  server.stall();
  const before = server.requests.length;
  await page.reload();
  await whenDrawn(page, 3);
  expect(server.requests.slice(before).filter((request) => /image|files/.test(request))).toEqual([]);

  await passNight(page);
  await page.reload();
  await whenDrawn(page, 3);
});

test('a kept picture that was spoiled is fetched again', async () => {
  const server = await startServer();
  server.addPost({channel_id: 'channel', file_ids: [server.addFile('hill.png', PHOTO).id]});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await whenDrawn(page, 2);
  await eventually(async () => expect(await keptPictures(page)).toContain(PHOTO.length));

  await spoilPictures(page);
  await page.reload();
  await eventually(async () => expect(await keptPictures(page)).not.toContain(SPOILED_BYTES));
  await page.reload();
  await whenDrawn(page, 2);
});

test('a linked picture that has changed under its address shows so from the next day on, also if its host is slow', async () => {
  const server = await startServer();
  server.configure({HasImageProxy: 'true'});
  const address = 'https://example.com/hill.png';
  const metadata = {images: {[address]: {width: 720, height: 450, format: 'png', frame_count: 0}}};
  server.addPost({channel_id: 'channel', message: `![hill](${address})`, metadata});
  const page = await visit(server, {as: 'alice'});
  let [width, pauseMs] = [720, 0];
  await page.context().route('**/api/v4/image?*', async (route) => {
    await delay(pauseMs);
    await route.fulfill({contentType: 'image/png', body: drawLandscape(width, 450)});
  });
  const widthOf = () =>
    button(page, 'hill.png')
      .locator('img')
      .first()
      .evaluate((img: HTMLImageElement) => img.naturalWidth);
  await callApp(page, 'openChannel', 'channel');
  await eventually(async () => expect(await widthOf()).toBe(720));
  await eventually(async () => expect(await keptPictures(page)).toContain(drawLandscape(720, 450).length));

  [width, pauseMs] = [300, 4000];
  await passNight(page);
  await page.reload();
  await eventually(async () => expect(await widthOf()).toBe(720));
  await delay(2000);
  await callApp(page, 'openChannel', 'town-square');
  await callApp(page, 'openChannel', 'channel');
  await eventually(async () => expect(await widthOf()).toBe(300));
});

test('on a full device, pictures that nobody has looked at for longest make room for others', async () => {
  const server = await startServer();
  const post = (channelId: string, size: number) => {
    const photo = Buffer.concat([PHOTO, Buffer.alloc(size - PHOTO.length)]);
    server.addPost({channel_id: channelId, file_ids: [server.addFile('hill.png', photo).id]});
    return size;
  };
  const [seenAgain, seenOnce] = [post('channel', 10_000), post('town-square', 100_000)];
  const page = await visit(server, {as: 'alice'});
  for (const [channelId, size] of [
    ['channel', seenAgain],
    ['town-square', seenOnce],
    ['channel', seenAgain],
  ] as const) {
    await callApp(page, 'openChannel', channelId);
    await eventually(async () => expect(await keptPictures(page)).toContain(size));
  }
  await passNight(page);
  await page.reload();
  await eventually(async () => expect((await keptPictures(page))[0]).toBe(seenOnce));

  // The device is not quite full: as this does not change while pictures are dropped, further ones would drive out all.
  await page.addInitScript('navigator.storage.estimate = async () => ({usage: 1e9, quota: 1e9 + 60_000})');
  const added = post('channel', 11_000);
  await page.reload();
  await eventually(async () => expect(await keptPictures(page)).toContain(added));
  expect(await keptPictures(page)).toContain(seenAgain);
  expect(await keptPictures(page)).not.toContain(seenOnce);
});
