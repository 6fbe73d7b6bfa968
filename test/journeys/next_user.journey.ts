// Whoever shares a computer logs out, and closes the tab at any moment.

import type {ChatServer} from '@chat_server/server';
import {callApp, signIn} from '@test/browser/app';
import {fillDisk} from '@test/browser/disk';
import {chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';

import {attach, button, closeAndSearch, composerOf, shown, startServer, stored, story, visit, write} from './kit';

const [SENT, UNSENT, HALF, IN_FILE] = [
  'The heron is back',
  'Feed the heron at dawn',
  'A heron needs',
  'A plan for the heron',
];

/** How the line takes the logout. Each entry gives the function that ends it. */
const LINES: Record<string, (server: ChatServer) => () => void> = {
  'a good line': () => () => undefined,
  'a logout that the server never hears of': (server) => server.drop('/logout'),
  'a logout that the server hears of late': (server) => server.stall('/logout'),
  'an answer that comes late': (server) => server.delayAnswer('/logout'),
};

test.each(seedsOr('1,4'))('the next user finds nothing of who has logged out (seed %i)', async (seed) => {
  const choose = chooser(seed);
  const [line, impair] = choose(Object.entries(LINES));
  const moment = choose([0, 5, 10, 20, 40, 80, 150, 300, 600]);
  const isFull = choose([false, true]);
  story.push(`${line}, the tab is closed after ${moment} ms${isFull ? ', on a full disk' : ''}`);
  const server = await startServer();
  const {id: ownNotes} = server.addConversation('alice');
  const page = await visit(server, {as: 'alice', in: ownNotes});
  await write(page, SENT);
  await stored(page, SENT);
  const reconnect = server.drop(/^POST .*\/posts\b/);
  await write(page, UNSENT);
  await callApp(page, 'openChannel', 'channel');
  await composerOf(page).pressSequentially(HALF);
  await attach(page, {name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from(IN_FILE)});
  await button(page, 'plan.txt').and(page.locator(':not([aria-disabled=true])')).waitFor();
  await stored(page, UNSENT);
  await stored(page, HALF);
  await stored(page, 'plan.txt');
  // After a reload, the browser keeps more of what the page has read from its storage.
  await page.reload();
  await button(page, 'plan.txt').waitFor();
  reconnect();

  const repair = impair(server);
  if (isFull) {
    await fillDisk(page, server.url);
  }
  await page.evaluate('void testApp.signOut()');
  await server.waitForRequest('/logout');
  await page.waitForTimeout(moment);
  await page.close();
  repair();
  const next = await page.context().newPage();
  const makeRoom = isFull ? await fillDisk(next, server.url) : undefined;
  await next.goto(server.url);
  await next.getByTestId('server.screen').waitFor();
  // A full device may have kept nothing with which the server could still be told.
  if (!isFull || line !== 'a logout that the server never hears of') {
    await eventually(() => expect(server.state.sessions.size).toBe(0));
  }

  await makeRoom?.();
  await signIn(next, server.url, 'bob');
  await callApp(next, 'openChannel', 'channel');
  await shown(next, 'Welcome to Channel channel.').waitFor();
  expect(await composerOf(next).inputValue()).toBe('');
  expect(await closeAndSearch(page, SENT, UNSENT, HALF, IN_FILE, 'plan.txt')).toEqual([]);
});

test('on a full device, a session that the server has ended leads to the sign-in', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.close();
  server.endSessions('alice');
  const next = await page.context().newPage();
  await fillDisk(next, server.url);
  await next.goto(server.url);
  await next.getByTestId('server.screen').waitFor();
});
