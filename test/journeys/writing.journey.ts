import {archiveChannel} from '@chat_server/state/channel';
import {callApp} from '@test/browser/app';
import {DESK, PHONE, slowDown, TABLET} from '@test/browser/browser';
import {openPanel, PANELS} from '@test/browser/panel';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {attach, button, composerOf, confirmed, field, onServer, shown, startServer, visit} from './kit';

const SENTENCE = 'Shall we meet at nine tomorrow, or is that too early?';

test('of two people with one name, the one whose mention is left is mentioned, also amid Chinese', async () => {
  const server = await startServer();
  ['thao', 'twin'].forEach((username) => server.addUser({id: username, username, first_name: 'Thảo', last_name: 'Võ'}));
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const pick = async (username: string) => {
    await page.keyboard.type(`@${username}`);
    await page.getByTestId('autocomplete').getByText(`@${username}`).click();
    await page.getByTestId('autocomplete').waitFor({state: 'detached'});
  };
  await composerOf(page).click();
  await pick('thao');
  await page.keyboard.type('请问');
  await pick('twin');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('在吗');
  await page.keyboard.press('Home');
  for (let i = 0; i < '@Thảo Võ '.length; i++) {
    await page.keyboard.press('Delete');
  }
  await page.keyboard.press('Enter');
  await eventually(() => expect(onServer(server)).toEqual(['请问 @twin 在吗']));
});

test('the composer takes what is pressed and typed right after a sheet or an edit, and text together with its picture', async () => {
  const server = await startServer();
  server.as('alice').post('channel', 'Mine');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await shown(page, 'Mine').click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Edit').click();
  await page.keyboard.type(' too');
  // Until the page is there, its letters are kept, but nothing can be saved.
  await eventually(async () => expect(await page.getByPlaceholder('Edit the post...').inputValue()).toBe('Mine too'));
  await page.keyboard.press('Control+Enter');
  await page.keyboard.type('At once', {delay: 30});
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('At once'));
  await composerOf(page).fill('');

  // Enter sends what a tool of the composer has added, wherever the focus was before.
  await button(page, 'Message options').focus();
  await attach(page, {name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('Leave at noon')});
  await button(page, 'plan.txt').and(page.locator(':not([aria-disabled=true])')).waitFor();
  await composerOf(page).and(page.locator(':focus')).waitFor();
  await page.keyboard.press('Enter');
  await eventually(() => expect(onServer(server)).toEqual(['Mine too', '']));
  await confirmed(page);

  await page.getByRole('article', {name: /plan.txt/}).click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Pin to Channel').waitFor();
  const {x, y} = (await composerOf(page).boundingBox()) ?? {x: 0, y: 0};
  await page.keyboard.press('Escape');
  await page.waitForTimeout(60);
  await page.mouse.click(x + 9, y + 9);
  await page.keyboard.type('See ');

  await page.evaluate(`new Promise((resolve) => Object.assign(document.createElement('canvas'), {width: 9, height: 9})
    .toBlob((picture) => resolve(navigator.clipboard.write([new ClipboardItem({
      'text/plain': new Blob(['the plan'], {type: 'text/plain'}), 'image/png': picture})]))))`);
  await page.keyboard.press('Control+V');
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('See the plan'));
  await page.getByRole('button', {name: /^Remove/}).waitFor();
});

/** Adds a word to the message "Mine", and saves nothing yet. */
async function beginEdit(page: Page) {
  await shown(page, 'Mine').click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Edit').click();
  await page.keyboard.type(' too');
  const editor = page.getByPlaceholder('Edit the post...');
  await eventually(async () => expect(await editor.inputValue()).toBe('Mine too'));
  return editor;
}

test('a sentence stays whole while a server refuses the edit before it, and while the window is made narrow', async () => {
  const server = await startServer();
  server.as('alice').post('channel', 'Mine');
  const page = await visit(server, {as: 'alice', size: TABLET, in: 'channel'});
  const editor = await beginEdit(page);
  server.state.config.PostEditTimeLimit = '0';
  await page.keyboard.press('Control+Enter');
  await page.keyboard.type(SENTENCE, {delay: 30});
  await editor.waitFor();
  expect(await editor.inputValue()).toBe('Mine too');
  await page.keyboard.press('Escape');
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe(SENTENCE));

  for (const size of [PHONE, TABLET]) {
    await composerOf(page).fill('');
    const typing = page.keyboard.type(SENTENCE, {delay: 30});
    await page.waitForTimeout(300);
    await page.setViewportSize(size);
    await typing;
    await eventually(async () => expect(await composerOf(page).inputValue()).toBe(SENTENCE));
  }
});

test('a reply and an edit that lose their message end with a word, and both texts stay', async () => {
  const server = await startServer();
  const [root, mine] = ['Root', 'Mine'].map((text) => server.as('alice').post('channel', text));
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const editor = await beginEdit(page);
  await editor.fill('Changed');
  server.as('alice').delete(mine.id);
  const told = (text: string) => page.getByRole('alertdialog', {name: text});
  await told('Your text is kept in your drafts.').getByRole('button').click();
  expect(await composerOf(page).inputValue()).toBe('Changed');

  await shown(page, 'Root').click();
  await composerOf(page, 'thread').fill('Half a thought');
  server.as('alice').delete(root.id);
  await page.waitForFunction(pressAtOnce);
  await told('The message that you replied to was deleted.').getByRole('button').click();
  await callApp(page, 'open', 'global_drafts');
  await shown(page, 'THREAD DELETED').waitFor();
  await shown(page, 'Half a thought').waitFor();
});

/** Presses the alert's button as soon as it is drawn, like a hand that was on its way to something else there. */
function pressAtOnce() {
  const {x, y, width, height} =
    document.querySelector('[role="alertdialog"] button')?.getBoundingClientRect() ?? new DOMRect();
  const hit = document.elementFromPoint(x + width / 2, y + height / 2);
  const isOpen = hit instanceof HTMLElement && hit.closest('[aria-modal="true"]') !== null;
  if (isOpen) {
    hit.click();
  }
  return isOpen;
}

test.each([TABLET, DESK])(
  'what is typed or dropped while no field has the focus goes to the composer that is open or opening',
  async (size) => {
    const server = await startServer();
    server.as('bob').post('channel', 'Some words');
    const page = await visit(server, {as: 'alice', size});
    const holds = (text: string, screen?: string) =>
      eventually(async () => expect(await composerOf(page, screen).inputValue()).toBe(text));
    const open = (name: string) => shown(page, name).first().click();
    await callApp(page, 'openChannel', 'town-square');
    await composerOf(page).waitFor();

    await open('Channel');
    await page.keyboard.type('At once', {delay: 30});
    await holds('At once');
    await page.keyboard.press('Control+K');
    await page.keyboard.type('town');
    await page.keyboard.press('Enter');
    await page.getByTestId('find_channels.screen').waitFor({state: 'detached'});
    await page.keyboard.type('Here too', {delay: 30});
    await holds('Here too');
    await open('Channel');
    await holds('At once');

    const {x, y} = (await shown(page, 'Some words').boundingBox()) ?? {x: 0, y: 0};
    await page.mouse.move(x + 1, y + 9);
    await page.mouse.down();
    await page.mouse.move(x + 60, y + 9, {steps: 3});
    await page.mouse.up();
    // On many Macs, the Option key writes this sign.
    const keyboard = await page.context().newCDPSession(page);
    await keyboard.send('Input.dispatchKeyEvent', {type: 'keyDown', modifiers: 1, key: '@', text: '@'});
    await holds('At once@');
    await shown(page, 'Some words').dblclick();
    await page.keyboard.type('!');
    await page.waitForTimeout(400);
    await holds('At once@!');
    expect(await page.getByTestId('thread.screen').count()).toBe(0);
    const ring = () => composerOf(page).evaluate((input) => getComputedStyle(input).outlineWidth);
    const ringBefore = await ring();
    const ringOfTarget = await composerOf(page).evaluate((input) => {
      const dataTransfer = new DataTransfer();
      dataTransfer.items.add(new File(['text'], 'plan.txt'));
      const drag = {dataTransfer, bubbles: true, cancelable: true};
      document.body.dispatchEvent(new DragEvent('dragover', drag));
      const {outlineWidth} = getComputedStyle(input);
      document.body.dispatchEvent(new DragEvent('drop', drag));
      return outlineWidth;
    });
    expect(ringOfTarget).not.toBe(ringBefore);
    await page.getByRole('button', {name: /^Remove/}).waitFor();
    await eventually(async () => expect(await ring()).toBe(ringBefore), {pauseMs: 100, times: 30});

    await open('Some words');
    await page.keyboard.type('A reply', {delay: 30});
    await holds('A reply', 'thread');

    // The mouse still rests on the message. It opens once within this time, in which the composer takes the focus, too.
    await callApp(page, 'openChannel', 'channel');
    await page.waitForTimeout(1000);
    await page.getByRole('article', {name: /Some words/}).press('Enter');
    await page.keyboard.type(' by keys', {delay: 30});
    await holds('A reply by keys', 'thread');
  },
);

test('on a busy device, first letters reach an open channel that is pressed again, and the next thread beside it', async () => {
  const server = await startServer();
  ['One', 'Two'].forEach((text) => server.as('bob').post('channel', text));
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await composerOf(page).waitFor();
  await slowDown(page, 6);
  const typeAfter = async (press: Promise<void>, screen?: string) => {
    await press;
    await page.keyboard.type(SENTENCE, {delay: 50});
    const holds = async () => expect(await composerOf(page, screen).inputValue()).toBe(SENTENCE);
    await eventually(holds, {pauseMs: 50, times: 100});
    await composerOf(page, screen).fill('');
  };
  for (const text of ['One', 'Two', 'One']) {
    await typeAfter(button(page, 'Channel').click());
    await typeAfter(shown(page, text).first().click(), 'thread');
    await typeAfter(shown(page, text === 'One' ? 'Two' : 'One').click(), 'thread');
    expect(await composerOf(page).inputValue()).toBe('');
  }
});

test('what is sent before its composer is there goes out line by line, but no draft and no command', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const composer = composerOf(page);
  await slowDown(page, 4);
  const sent: string[] = [];
  const areSent = (...texts: string[]) => {
    sent.push(...texts);
    return eventually(() => expect(onServer(server)).toEqual(sent), {pauseMs: 50, times: 200});
  };
  const leaveAndReturn = async (delay: number) => {
    await button(page, 'Town Square').click();
    await page.getByPlaceholder('Write to Town Square').waitFor();
    await page.keyboard.press('Control+K');
    await page.keyboard.type('channel\n', {delay});
  };

  for (const delay of [30, 50, 80, 110]) {
    await leaveAndReturn(delay);
    await page.keyboard.type('ok\n', {delay});
    await areSent('ok');
    await button(page, 'Town Square').click();
    await page.getByPlaceholder('Write to Town Square').waitFor();
    await button(page, 'Channel').click();
    await page.keyboard.type('yes\n', {delay});
    await areSent('yes');
  }

  await leaveAndReturn(30);
  await page.keyboard.type('One\nTwo');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('lines\nThree');
  await areSent('One', 'Two\nlines');
  await eventually(async () => expect(await composer.inputValue()).toBe('Three'));

  await leaveAndReturn(30);
  await page.keyboard.type(' four\n');
  await eventually(async () => expect(await composer.inputValue()).toBe('Three four\n'));
  await composer.fill('');
  await leaveAndReturn(30);
  await page.keyboard.type('/away\nSee you\n');
  await areSent('See you');
  await eventually(async () => expect(await composer.inputValue()).toBe('/away'));
});

/** Keeps the database busy, as while it stores a large synchronisation. */
const KEEP_DATABASE_BUSY = `Worker.prototype.postMessage = new Proxy(Worker.prototype.postMessage, {
  apply: (...call) => void setTimeout(() => Reflect.apply(...call), 100),
})`;

test('what is typed right after a press on another team is not sent to the channel that shows there', async () => {
  const server = await startServer();
  const team = server.addTeam({name: 'zoo', display_name: 'Zoo'});
  server.addChannel({name: 'lions', display_name: 'Lions', team_id: team.id});
  const page = await visit(server, {as: 'alice', size: DESK});
  await button(page, 'Zoo').click();
  await button(page, 'Lions').click();
  await page.getByPlaceholder('Write to Lions').waitFor();
  await page.getByRole('button', {name: 'Team', exact: true}).click();
  await composerOf(page).click();

  // Else the channel might show before the first letter.
  await page.evaluate(KEEP_DATABASE_BUSY);
  await button(page, 'Zoo').click();
  await page.keyboard.type('ok\n');
  await eventually(async () => expect(await page.getByPlaceholder('Write to Lions').inputValue()).toBe('ok\n'));
  expect(server.state.posts.all().filter(({message}) => message === 'ok')).toEqual([]);
});

test("what is typed, pasted and dropped in an extension's panel stays there, and its keys do nothing else", async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Guten Morgen');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await page.evaluate("navigator.clipboard.writeText('en')");
  // In a message, outside of the app, and beside a field.
  const places = ['[role="article"]', 'body', ':has(> textarea)'];
  for (const [index, panel] of PANELS.entries()) {
    const place = places[index % places.length];
    await composerOf(page).click();
    const {read, drop, close} = await openPanel(page, panel, place);
    for (const key of ['M', 'r', 'g', 'ArrowLeft', 'ArrowLeft', 'o', 'End', 'Enter', 'Escape', 'Control+V']) {
      await page.keyboard.press(key);
    }
    await drop();
    expect({...panel, place, text: await read()}).toEqual({...panel, place, text: 'Morgen'});
    await close();
  }
  expect(await composerOf(page).inputValue()).toBe('');
  expect(await page.getByTestId('thread.screen').count()).toBe(0);
  expect(await page.getByRole('button', {name: /^Remove/}).count()).toBe(0);
  expect(onServer(server)).toEqual(['Guten Morgen']);
});

test("an extension's panel can still be pressed when a page has opened over the app", async () => {
  const page = await visit(await startServer(), {as: 'alice', size: DESK});
  const {read} = await openPanel(page, PANELS[5]);
  await page.keyboard.press('Control+K');
  await page.getByRole('searchbox').waitFor();
  await page.mouse.click(DESK.width - 40, DESK.height - 12);
  await page.keyboard.type('Morgen');
  expect(await read()).toBe('Morgen');
});

test("Enter and Escape in an extension's field answer no question that stands beneath", async () => {
  const server = await startServer();
  server.as('alice').post('channel', 'Mine');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await shown(page, 'Mine').click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Delete').click();
  const question = page.getByRole('alertdialog');
  await question.and(page.locator(':focus')).waitFor();
  const {read} = await openPanel(page, PANELS[2]);
  for (const key of ['m', 'e', 'Enter', 'Escape', 'i', 'n']) {
    await page.keyboard.press(key);
  }
  expect(await read()).toBe('mein');
  expect(await question.count()).toBe(1);
  expect(onServer(server)).toEqual(['Mine']);
});

test('a word that an input method puts together stays whole while its channel opens', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: DESK});
  const inputMethod = await page.context().newCDPSession(page);
  await callApp(page, 'openChannel', 'town-square');
  await composerOf(page).waitFor();
  for (const name of ['Channel', 'Town Square', 'Channel']) {
    await page.keyboard.press('Control+K');
    await page.keyboard.type(name);
    await page.keyboard.press('Enter');
    await page.getByTestId('find_channels.screen').waitFor({state: 'detached'});
    for (const text of ['D', 'Đ', 'Đư', 'Đươ', 'Đượ', 'Được']) {
      await inputMethod.send('Input.imeSetComposition', {text, selectionStart: text.length, selectionEnd: text.length});
      await page.waitForTimeout(60);
    }
    if (name === 'Town Square') {
      // Also after a pause, the word shows and stays.
      await page.waitForTimeout(3500);
      expect(await page.locator(':focus').evaluate((field) => getComputedStyle(field).opacity)).toBe('1');
    }
    await inputMethod.send('Input.insertText', {text: 'Được'});
    await page.keyboard.type(' rồi');
    await eventually(async () => expect(await composerOf(page).inputValue()).toBe('Được rồi'));
    await composerOf(page).fill('');
  }
});

test('a sentence is whole before a notice opens by itself, and presses nothing once its channel is archived', async () => {
  const server = await startServer();
  server.addUser({username: 'zora'});
  const {id} = server.addConversation('alice', 'bob', 'zora');
  const page = await visit(server, {as: 'alice', in: id});
  // A click waits until the page is at rest, on a busy machine until the notice has opened.
  await page.keyboard.press('Escape');
  // The notice does not open if the user has left the group by the end of the pause, but at the next visit.
  await page.waitForTimeout(2500);
  expect(await page.getByRole('alertdialog').count()).toBe(0);

  await callApp(page, 'openChannel', id);
  await page.keyboard.type(SENTENCE, {delay: 50});
  await button(page, 'Remind Me Later').click();
  expect(await composerOf(page).inputValue()).toBe(SENTENCE);

  await callApp(page, 'openChannel', 'channel');
  await page.keyboard.type('Shall we');
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('Shall we'));
  archiveChannel(server.state, server.state.channels.require('channel'), server.state.users.require('other'));
  const close = button(page, 'Close Channel');
  await page.locator(':focus').filter({has: close}).waitFor();
  await page.keyboard.type(' meet at nine?\n', {delay: 50});
  await page.waitForTimeout(500);
  expect(await close.isVisible()).toBe(true);
  await page.keyboard.press('Tab');
  await close.and(page.locator(':focus')).waitFor();
});

test('a hint waits for the end of a sentence, and lets the press on what it explains through', async () => {
  const server = await startServer();
  const page = await visit(server, {touch: true});
  await button(page, 'Sign in').tap();
  await field(page, 'Display Name').fill('Practice');
  await page.keyboard.press('Enter');
  await field(page, 'Email or Username').fill('alice');
  await field(page, 'Password').fill('practice');
  await page.keyboard.press('Enter');
  await shown(page, 'Channel').tap();
  await composerOf(page).tap();
  await page.keyboard.type(SENTENCE, {delay: 50});
  const hint = page.getByTestId('scheduled_post.tooltip');
  await hint.waitFor();
  expect(await composerOf(page).inputValue()).toBe(SENTENCE);
  await button(page, 'Send').tap();
  await eventually(() => expect(onServer(server)).toEqual([SENTENCE]));
  await hint.waitFor({state: 'detached'});
});
