import {callApp, signIn, whenPresent} from '@test/browser/app';
import {isOnDisk, spoilDatabaseWith} from '@test/browser/disk';
import {eventually} from '@test/eventually';
import {startScriptedServer} from '@test/scripted_server';

import {closeAndSearch, startServer, stored, visit} from './kit';

const SECRET = 'The launch is on the ninth';
const PICTURE = 'A hill above the launch site';
const PATIENTLY = {pauseMs: 300, times: 100};

async function readSecretUnder(policy?: Record<string, string>) {
  const server = await startServer();
  server.configure({MobileEphemeralModeEnabled: String(Boolean(policy)), ...policy});
  server.addPost({channel_id: 'channel', user_id: 'other', message: SECRET});
  const page = await visit(server, {as: 'alice'});
  await callApp(page, 'openChannel', 'channel');
  await page.getByText(SECRET).waitFor();
  return {server, page};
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

test.each([
  {name: 'after signing out', policy: undefined},
  {name: 'under zero persistence', policy: {MobileEphemeralModeAutoCacheCleanupDays: '0'}},
])('$name the browser keeps nothing that was read, nor any answer of the server', async ({policy}) => {
  const {server, page} = await readSecretUnder(policy);
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');
  const otherHost = await startScriptedServer();
  const headers = {'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600'};
  otherHost.replyWith({headers, body: `<svg xmlns="http://www.w3.org/2000/svg"><desc>${PICTURE}</desc></svg>`});
  const picture = `${otherHost.url}/hill.png`;
  const images = {[picture]: {width: 200, height: 100}};
  server.addPost({channel_id: 'channel', user_id: 'other', message: `![Hill](${picture})`, metadata: {images}});
  await page.locator(`img[src="${picture}"]`).waitFor();
  await eventually(() => expect(otherHost.received).toHaveLength(1));

  if (!policy) {
    await callApp(page, 'signOut');
    await page.getByTestId('server.screen').waitFor();
  }
  // The answers are compressed, so only their addresses could be found in the browser's cache.
  expect(await closeAndSearch(page, SECRET, `${server.url}/api/v4/`, PICTURE, picture)).toEqual([]);
  await otherHost.stop();
});
