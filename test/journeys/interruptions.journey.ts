import type {ChatServer} from '@chat_server/server';
import {callApp} from '@test/browser/app';
import {chooser} from '@test/chance';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {attach, button, composerOf, GAPS, onServer, shown, startServer, visit, write} from './kit';

const LOGIN = /^POST \/api\/v4\/users\/login$/;
const SEND = /^POST \/api\/v4\/posts$/;
const UPLOAD = 'POST /api/v4/files';
const VIEW = 'POST /api/v4/channels/members/me/view';
const CHANNELS = /teams\/team\/channels\?/;

async function tryAgain(page: Page) {
  await page.getByTestId('post.failed.button').click();
  await page.getByText('Try Again').click();
}

async function submitPassword(page: Page) {
  await page.getByLabel('Email or Username', {exact: true}).fill('alice');
  await page.getByLabel('Password', {exact: true}).fill('practice');
  await page.keyboard.press('Enter');
}

async function signInByHand(page: Page) {
  await page.getByLabel('Display Name', {exact: true}).fill('Practice');
  await page.keyboard.press('Enter');
  await submitPassword(page);
}

/** Holds back the next request of this kind, and resolves once `act` has caused it. */
async function inTheMiddleOf(server: ChatServer, request: string | RegExp, act: () => Promise<unknown>) {
  server.reset();
  server.stall(request, {times: 1});
  await act();
  await server.waitForRequest(request);
}

test('two people talk across a restart of the server: each message is there once, and the log betrays nothing', async () => {
  const server = await startServer();
  const pages = await Promise.all(['alice', 'bob'].map((as) => visit(server, {as, in: 'channel'})));
  const [alice, bob] = pages;
  await write(alice, 'Before it');
  await shown(bob, 'Before it').waitFor();

  await inTheMiddleOf(server, SEND, () => write(alice, 'Cut off'));
  await server.stop();
  await write(bob, 'Into the void');
  await Promise.all(pages.map((page) => page.getByTestId('post.failed.button').waitFor()));
  server.as('bob').post('channel', 'From elsewhere');
  await server.start();
  await Promise.all(pages.map(tryAgain));

  const all = ['Before it', 'Cut off', 'From elsewhere', 'Into the void'];
  const secrets = [...all, ...server.state.sessions.keys(), 'practice"'];
  for (const page of pages) {
    await eventually(async () => {
      const texts = await page.getByText(new RegExp(`^(${all.join('|')})$`)).allInnerTexts();
      expect(texts.sort()).toEqual(all);
    });
    await page.getByTestId('post.failed.button').waitFor({state: 'detached'});
    const log = await callApp<string>(page, 'logs');
    expect(log).toContain('Error sending a post');
    expect(secrets.filter((secret) => log.includes(secret))).toEqual([]);
  }
  expect(onServer(server).sort()).toEqual(all);
});

test('a sign-in gets home past reloads and stops of the server, in itself and in the first synchronisation', async () => {
  const server = await startServer();
  const page = await visit(server);
  await button(page, 'Sign in').click();

  await inTheMiddleOf(server, LOGIN, () => signInByHand(page));
  await page.reload();

  await inTheMiddleOf(server, LOGIN, () => signInByHand(page));
  await server.stop();
  await page.getByText("Couldn't reach the server. Check your connection and try again.").waitFor();
  await server.start();

  await inTheMiddleOf(server, '/license/client', () => submitPassword(page));
  await server.stop();
  await page.waitForURL(/select_team|channel_list/);

  await inTheMiddleOf(server, CHANNELS, () => server.start());
  await page.reload();
  await shown(page, 'Town Square').waitFor();
});

test('a file outlasts a stop of the server during its upload, and its message and a command a reload on their way', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', in: 'channel'});

  await inTheMiddleOf(server, UPLOAD, async () => {
    await attach(page, {name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Bring a coat.')});
  });
  await server.stop();
  await button(page, 'Retry uploading notes.txt').waitFor();
  await server.start();
  await button(page, 'Retry uploading notes.txt').click();
  await button(page, 'notes.txt').and(page.locator(':not([aria-disabled=true])')).waitFor();

  await inTheMiddleOf(server, SEND, () => write(page, 'With a file'));
  await page.reload();
  await tryAgain(page);

  await eventually(() => expect(onServer(server)).toEqual(['With a file']));
  expect(server.state.posts.all().flatMap(({file_ids}) => file_ids)).toHaveLength(1);

  await inTheMiddleOf(server, '/commands/execute', () => write(page, '/echo Later'));
  await page.reload();
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('/echo Later'));
});

test('a second start shows the last channel without its server, and reads nothing beneath a closed gate', async () => {
  const server = await startServer();
  server.state.config.MobileEnableBiometrics = 'true';
  server.as('bob').post('channel', 'Stored');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await shown(page, 'Stored').waitFor();
  await eventually(() => expect(server.requests).toContain(VIEW));

  // The server answers nothing but the page itself, which a phone would have installed.
  server.drop();
  await page.reload();
  await shown(page, 'Stored').waitFor();
  await page.getByTestId('gate_cover').waitFor({state: 'detached'});

  await page.evaluate(`testDevice.gates.answerNextPrompts('Cancelled')`);
  server.as('bob').post('channel', 'Unseen');
  await page.reload({waitUntil: 'commit'});
  // After this time, all has arrived that was on its way from the page before.
  await page.waitForTimeout(300);
  server.reset();
  await page.getByText('Unseen').waitFor({state: 'attached'});
  await server.waitForRequest('/posts/scheduled/');
  expect(server.requests).not.toContain(VIEW);

  await button(page, 'Retry').click();
  await server.waitForRequest(VIEW);
});

test.each(Object.entries(GAPS))('what was read in %s stays read, and news arrive again', async (_, beginGap) => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  server.as('bob').post('channel', 'Unread');
  await button(page, 'Channel, unread').waitFor();

  // With this seed the proxy answers changes with 404.
  const endGap = await beginGap({server, page, choose: chooser(12)});
  await button(page, 'Channel, unread').click();
  await shown(page, 'Unread').waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Channel').waitFor();
  await endGap();

  const {channels, channelMembers} = server.state;
  await eventually(() =>
    expect(channelMembers.get('channel', 'user')?.msg_count).toBe(channels.get('channel')?.total_msg_count),
  );
  server.as('bob').post('channel', 'News for @alice');
  await button(page, 'Channel, 1 new').waitFor();
});
