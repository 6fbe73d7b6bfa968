import type {ChatServer} from '@chat_server/server';
import {callApp} from '@test/browser/app';
import {DESK} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {composerOf, field, startServer, topButton, visit} from './kit';

const TEXT = 'Just between us, please';

/** Each asks the server for a place that it names after `name`, and ends with the press that chooses it. */
const WAYS: Record<string, (page: Page, name: string, server: ChatServer) => Promise<void>> = {
  async 'a profile'(page, name, server) {
    server.as('bob').post('channel', `Ask @${name}`);
    await page.getByRole('link', {name: `@${name}`}).click();
    await topButton(page, 'Send a message').click();
  },
  async 'a person in Find Channels'(page, name) {
    await page.keyboard.press('Control+k');
    await page.keyboard.type(name);
    await page.getByRole('option', {name}).first().waitFor();
    await page.keyboard.press('Enter');
  },
  async 'a new direct message'(page, name) {
    await topButton(page, 'Add channels or people').click();
    await topButton(page, 'Open a Direct Message').click();
    await page.getByRole('searchbox').fill(name);
    await page.getByRole('checkbox', {name}).click();
    await topButton(page, 'Start Conversation').click();
  },
  async 'a new channel'(page, name) {
    await topButton(page, 'Add channels or people').click();
    await topButton(page, 'Create New Channel').click();
    await field(page, 'Name').fill(name);
    await topButton(page, 'Create').click();
  },
  async 'a channel to join'(page, name, server) {
    server.addChannel({name: `${name}-club`, display_name: name, members: ['bob']});
    await topButton(page, 'Add channels or people').click();
    await topButton(page, 'Browse Channels').click();
    await page.getByTestId('browse_channels.screen').getByText(name).click();
  },
  async 'a link to a channel'(page, name, server) {
    server.addChannel({name: `${name}-club`, display_name: name, members: ['bob']});
    const props = {channel_mentions: {[`${name}-club`]: {display_name: name}}};
    server.as('bob').post('channel', `Come to ~${name}-club`, {props});
    await page.getByRole('link', {name: `~${name}`}).click();
  },
};

test.each(Object.entries(WAYS))(
  'what is typed reaches only the place that was meant, after %s',
  async (way, choose) => {
    const server = await startServer();
    ['zora', 'yusuf', 'xenia'].forEach((username) => server.addUser({username}));
    const page = await visit(server, {as: 'alice', size: DESK});
    const composer = composerOf(page);
    const conversation = (name: string) => page.getByPlaceholder(`Write to ${name}`);
    const holds = (name: string) =>
      eventually(async () => expect(await conversation(name).inputValue()).toBe(TEXT), {pauseMs: 100, times: 50});

    async function chooseAnd(name: string, next: () => Promise<unknown>) {
      await callApp(page, 'openChannel', 'channel');
      const release = server.stall(/^POST \/api\/v4\/channels(\/direct|\/\w+\/members)?$/);
      await choose(page, name, server);
      await page.getByTestId('waiting_sign').waitFor();
      await next();
      // The answer comes in the middle of the sentence.
      await page.keyboard.type(TEXT.slice(0, 9), {delay: 10});
      release();
      await page.keyboard.type(TEXT.slice(9), {delay: 30});
    }

    // The user waits.
    await chooseAnd('zora', () => Promise.resolve());
    await holds('zora');

    // The user goes on where they were.
    await chooseAnd('yusuf', () => (way.includes('link') ? composer.click() : page.keyboard.press('Escape')));
    await topButton(page, 'yusuf').waitFor();
    await holds('Channel');
    await composer.fill('');

    // The user goes elsewhere.
    await chooseAnd('xenia', async () => {
      await page.keyboard.press('Escape');
      await topButton(page, 'Town Square').click();
    });
    await topButton(page, 'xenia').waitFor();
    await holds('Town Square');
  },
);

test('lines, pictures and what is typed after a press or a Tab wait for the conversation that opens, too', async () => {
  const server = await startServer();
  server.addUser({username: 'zora'});
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await composerOf(page).waitFor();
  const release = server.stall('POST /api/v4/channels/direct');
  await WAYS['a person in Find Channels'](page, 'zora', server);
  await page.keyboard.type('Look');
  // There is no suggestion to take yet.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.evaluate(`new Promise((resolve) => Object.assign(document.createElement('canvas'), {width: 9, height: 9})
    .toBlob((picture) => resolve(navigator.clipboard.write([new ClipboardItem({'image/png': picture})]))))`);
  await page.keyboard.press('Control+V');
  await page.mouse.click(DESK.width / 2, DESK.height * 0.7);
  await page.keyboard.type('here');
  release();
  await page.getByRole('button', {name: /^Remove/}).waitFor();
  expect(await page.getByPlaceholder('Write to zora').inputValue()).toBe('Look\nhere');
});

test.each<[string, (page: Page) => Promise<void>]>([
  ['a pause', (page) => page.waitForTimeout(2100)],
  ['Escape', (page) => page.keyboard.press('Escape')],
])(
  'what is typed for a conversation that cannot be opened goes on in the one beneath only after %s',
  async (_, end) => {
    const server = await startServer();
    server.addUser({username: 'zora'});
    server.as('bob').post('channel', `Ask ${server.url}/team/messages/@zora`);
    const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
    server.stall('POST /api/v4/channels/direct');
    await page.getByRole('link', {name: /@zora$/}).click();
    await page.getByTestId('waiting_sign').waitFor();
    await page.keyboard.type(TEXT.slice(0, 9), {delay: 10});
    await server.stop();
    await page.keyboard.type(TEXT.slice(9), {delay: 100});
    expect(await composerOf(page).inputValue()).toBe('');

    await end(page);
    await page.keyboard.type('Is Zora ill?');
    expect(await composerOf(page).inputValue()).toBe('Is Zora ill?');
  },
);

test("what is typed after the browser's Back goes to the composer to which that leads", async () => {
  const server = await startServer();
  server.addUser({username: 'zora'});
  const {id} = server.as('bob').post('channel', 'Who knows?');
  server.as('bob').reply(id, `Ask ${server.url}/team/messages/@zora`);
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await page.getByText('Who knows?').click();
  server.stall('POST /api/v4/channels/direct');
  await page.getByRole('link', {name: /@zora$/}).click();
  await page.getByTestId('waiting_sign').waitFor();
  await page.keyboard.type(TEXT);
  await page.goBack();
  await page.getByTestId('thread.screen').waitFor({state: 'detached'});
  await page.keyboard.type('Is Zora ill?', {delay: 30});
  expect(await composerOf(page).inputValue()).toBe('Is Zora ill?');
});

test('a sentence for a conversation that cannot be opened does not ask for it again', async () => {
  const server = await startServer();
  const {id} = server.addUser({username: 'zora'});
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const release = server.stall('POST /api/v4/channels/direct');
  await WAYS['a profile'](page, 'zora', server);
  await page.getByRole('textbox', {name: 'Send a message'}).waitFor({state: 'attached'});
  await page.keyboard.type(TEXT.slice(0, 9), {delay: 10});
  server.state.users.delete(id);
  release();
  await page.keyboard.type(TEXT.slice(9), {delay: 100});
  expect(server.requests.filter((request) => request === 'POST /api/v4/channels/direct')).toHaveLength(1);
  expect(await composerOf(page).inputValue()).toBe('');
});

test('what is typed right after a press on a linked message reaches the thread or channel that opens', async () => {
  const server = await startServer();
  server.state.config.EnablePermalinkPreviews = 'false';
  const root = server.as('bob').post('town-square', 'Who comes?');
  server.as('bob').post('channel', `${server.url}/team/pl/${root.id}`);
  const page = await visit(server, {as: 'alice', size: DESK});
  const card = page.getByTestId('permalink.screen');
  const linked = {
    thread: () => card.getByText('Who comes?').click(),
    channel: () => card.getByRole('button', {name: 'Jump to recent messages'}).press('Enter'),
  };
  for (const [screen, press] of Object.entries(linked)) {
    await callApp(page, 'openChannel', 'channel');
    await page.getByRole('link', {name: root.id}).click();
    await card.getByText('Who comes?').waitFor();
    await press();
    await page.keyboard.type(TEXT, {delay: 50});
    await eventually(async () => expect(await composerOf(page, screen).inputValue()).toBe(TEXT));
    await callApp(page, 'openChannel', 'channel');
    expect(await page.getByPlaceholder('Write to Channel').inputValue()).toBe('');
  }
});
