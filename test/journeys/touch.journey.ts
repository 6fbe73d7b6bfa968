import {sendEphemeralPost} from '@chat_server/state/post';
import {callApp} from '@test/browser/app';
import {DESK, PHONE} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Locator} from 'playwright-core';

import {button, composerOf, field, onServer, shown, startServer, topButton, visit} from './kit';

const ABOVE_KEYBOARD = {...PHONE, height: 340};

async function touch(target: Locator, {heldMs = 0, up = 0}) {
  const box = await target.boundingBox();
  const [x, y] = box ? [box.x + box.width / 2, box.y + box.height / 2] : [0, 0];
  const session = await target.page().context().newCDPSession(target.page());
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: {x: number; y: number}[]) =>
    session.send('Input.dispatchTouchEvent', {type, touchPoints});
  const start = send('touchStart', {x, y});
  if (heldMs > 0) {
    await start;
    await target.page().waitForTimeout(heldMs);
  }
  // Sent together: a finger that waited for each answer of a busy browser would seem to hold the message.
  await Promise.all([start, send('touchMove', {x, y: y - up}), send('touchEnd')]);
}

/** Collects every height at which the first post is drawn from now on in the page's `places`. */
function watchPlaces() {
  const places = new Set<number>();
  Object.assign(globalThis, {places});
  new MutationObserver(() => {
    const post = document.querySelector('[data-testid^="channel.post_list.post."]');
    if (post) {
      places.add(Math.round(post.getBoundingClientRect().top));
    }
  }).observe(document.body, {childList: true, subtree: true});
}

test('the keyboard hides neither the password nor that it was wrong', async () => {
  const server = await startServer();
  // With this setting, the password shows only once it is reached.
  server.configure({EnableGuestMagicLink: 'true'});
  const page = await visit(server, {touch: true});
  const expectInView = (target: Locator) =>
    eventually(async () => {
      const box = await target.boundingBox();
      expect(box && box.y + box.height).toBeLessThan(ABOVE_KEYBOARD.height);
    });
  await button(page, 'Sign in').tap();
  await field(page, 'Display Name').fill('Practice');
  await button(page, 'Connect').tap();
  await field(page, 'Email or Username').fill('alice');
  await page.setViewportSize(ABOVE_KEYBOARD);
  await page.keyboard.press('Enter');
  await expectInView(field(page, 'Password'));

  await page.keyboard.type('wrong');
  await page.keyboard.press('Enter');
  await expectInView(shown(page, 'The email and password combination is incorrect'));
});

test('on a phone on its side the keyboard leaves the text in sight that is being written', async () => {
  const page = await visit(await startServer(), {
    as: 'alice',
    touch: true,
    size: {width: 915, height: 330},
    in: 'channel',
  });
  await composerOf(page).tap();
  await page.setViewportSize({width: 915, height: 130});
  // Only what nothing covers can be tapped.
  await composerOf(page).tap();
});

test('a low window has room for a message, and for emoji to put into it or under another', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  bob.react(bob.post('channel', 'Lunch?').id, 'pizza');
  const page = await visit(server, {as: 'alice', touch: true, size: {width: 740, height: 330}, in: 'channel'});
  await button(page, 'Add reaction').tap();
  await button(page, 'smiley').tap();
  await button(page, 'smiley, 1 reaction').waitFor();
  await button(page, 'Add emoji').tap();
  await button(page, 'grinning').tap();

  await page.setViewportSize({...PHONE, height: 350});
  await page.getByRole('searchbox').tap();
  await page.keyboard.type('tada');
  await button(page, 'tada').tap();
  await button(page, 'Send').tap();
  await eventually(() => expect(onServer(server)).toEqual(['Lunch?', '😀🎉']));
});

test('a channel opens with its messages in their final place, and a pull asks for new ones', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  bob.react(bob.post('channel', 'Lunch?').id, 'pizza');
  const page = await visit(server, {as: 'alice', touch: true});
  async function openChannel() {
    await page.getByTestId('channel_list.channel_item.channel').tap();
    await button(page, 'pizza, 1 reaction').waitFor();
    await composerOf(page).waitFor();
  }
  await openChannel();
  await button(page, 'Back').tap();

  await page.evaluate(watchPlaces);
  await openChannel();
  expect(await page.evaluate('places.size')).toBe(1);

  server.reset();
  await touch(page.getByTestId('channel.post_list.flat_list'), {up: 200});
  await server.waitForRequest('GET /api/v4/channels/channel/posts');
});

test('a finger scrolls over a message, presses its author and holds it, all without opening its thread', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch?');
  server.as('bob').post('channel', 'At noon?');
  const page = await visit(server, {as: 'alice', touch: true, in: 'channel'});
  const message = shown(page, 'Lunch?');
  const profile = page.getByTestId('user_profile.screen');
  const thread = page.getByTestId('thread.screen');

  await touch(message, {up: 200});
  await button(page, 'Bob Baker').first().tap();
  await profile.waitFor();
  await page.keyboard.press('Escape');
  await profile.waitFor({state: 'detached'});
  for (const held of [shown(page, 'At noon?'), button(page, 'Bob Baker').first()]) {
    await touch(held, {heldMs: 700});
    await shown(page, 'Pin to Channel').waitFor();
    // Some browsers call it a click when the finger leaves the place that the menu has covered.
    await page.evaluate(`document.elementFromPoint(99, 99).dispatchEvent(new MouseEvent('click', {bubbles: true}))`);
    await page.waitForTimeout(500);
    expect(await shown(page, 'Pin to Channel').isVisible()).toBe(true);
    expect((await thread.count()) + (await profile.count())).toBe(0);
    await page.keyboard.press('Escape');
    await shown(page, 'Pin to Channel').waitFor({state: 'detached'});
  }
  await message.tap();
  await thread.waitFor();
});

test('beside a mouse, too, a menu stays when the finger lifts that has opened it', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  await touch(shown(page, 'Lunch?'), {heldMs: 700});
  await page.waitForTimeout(500);
  expect(await shown(page, 'Pin to Channel').isVisible()).toBe(true);
});

test('a tap right after a sheet was sent away chooses nothing in it', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  const {id} = bob.post('channel', 'Lunch?');
  bob.react(id, 'pizza');
  const page = await visit(server, {as: 'alice', touch: true, in: 'channel'});
  await button(page, 'Add reaction').tap();
  const emoji = button(page, 'joy');
  await emoji.tap({trial: true});
  const {x, y} = (await emoji.boundingBox())!;
  await page.touchscreen.tap(PHONE.width / 2, 20);
  await page.touchscreen.tap(x + 9, y + 9);
  await emoji.waitFor({state: 'detached'});
  await button(page, 'pizza, 1 reaction').tap();
  const reactions = () => server.state.reactions.valuesOf(id).map(({emoji_name: name}) => name);
  await eventually(() => expect(reactions()).toEqual(['pizza', 'pizza']));
});

test('a time counts that was typed just before the tap on the button beneath it', async () => {
  const page = await visit(await startServer(), {as: 'alice', touch: true, in: 'channel'});
  await composerOf(page).fill('Doors close at six');
  await button(page, 'Send').click({button: 'right'});
  await page.getByText('Custom Time').tap();
  await field(page, 'Select Date').and(page.locator('input')).fill('2099-01-14');
  await button(page, 'Select Time').tap();
  await field(page, 'Select Time').and(page.locator('input')).fill('15:30');
  await button(page, 'Schedule Draft').tap();
  await page.getByTestId('scheduled_post_options.screen').waitFor({state: 'detached'});
});

test('the suggestions that the keyboard leaves room for can all be pressed, also over the bookmarks', async () => {
  const server = await startServer();
  const link = {type: 'link', display_name: 'Handbook', link_url: 'https://example.com'};
  server.as('bob').request('POST', '/api/v4/channels/channel/bookmarks', link);
  const page = await visit(server, {as: 'alice', touch: true, size: {...PHONE, height: 340}, in: 'channel'});
  await shown(page, 'Handbook').waitFor();
  await composerOf(page).pressSequentially(':tad');
  await page.getByRole('option').first().tap();
  expect(await composerOf(page).inputValue()).toBe('🎉 ');
});

test('the second half of a double tap reaches nothing that the first has covered or uncovered within the page, and a slower one leaves two pages', async () => {
  const server = await startServer();
  const {id} = server.addFile('plan.txt', 'Leave at noon', {channel_id: 'channel'});
  server.as('bob').post('channel', 'The plan', {file_ids: [id]});
  Array.from({length: 30}, (_, index) => server.as('bob').post('channel', `Line ${index}`));
  const page = await visit(server, {as: 'alice', touch: true, in: 'channel'});
  const session = await page.context().newCDPSession(page);
  /** Taps twice, 100 ms long each, by the browser's clock: it does not matter how long the page takes meanwhile. */
  async function doubleTap(target: Locator, effect: () => Promise<unknown>, gap = 0.2) {
    const {x, y, width, height} = (await target.boundingBox())!;
    const timestamp = Date.now() / 1000;
    for (const at of [timestamp, timestamp + gap]) {
      const touchPoints = [{x: x + width / 2, y: y + height / 2}];
      await session.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints, timestamp: at});
      await session.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: [], timestamp: at + 0.1});
      await effect();
    }
  }

  await shown(page, 'Line 29').tap();
  const thread = composerOf(page, 'thread');
  await thread.waitFor();
  await doubleTap(topButton(page, 'Back'), () => thread.waitFor({state: 'detached'}), 0.4);
  await composerOf(page).waitFor({state: 'detached'});

  await callApp(page, 'openChannel', 'channel');
  const notes = shown(page, 'Only for you');
  const countNotes = (count: number) => eventually(async () => expect(await notes.count()).toBe(count));
  [1, 2].forEach(() =>
    sendEphemeralPost(server.state, {channel_id: 'channel', user_id: 'user', message: 'Only for you'}),
  );
  await countNotes(2);
  await doubleTap(notes.last(), () => countNotes(1));

  await composerOf(page).tap();
  await page.keyboard.type('@bo');
  const suggestion = page.getByRole('option', {name: 'bob'});
  await suggestion.waitFor();
  await doubleTap(suggestion, () => suggestion.waitFor({state: 'detached'}));
  await doubleTap(button(page, 'Add emoji'), () => button(page, 'grinning').waitFor());
  await button(page, 'grinning').tap();
  await eventually(async () => expect(await composerOf(page).inputValue()).toBe('@Bob Baker 😀'));
  await countNotes(1);

  await button(page, 'Back').tap();
  await page.getByTestId('tab_bar.search.tab').tap();
  await page.getByRole('searchbox').fill('plan');
  await page.keyboard.press('Enter');
  await page.getByRole('tab', {name: 'Files'}).tap();
  const menu = shown(page, 'Download');
  await button(page, 'File options').waitFor();
  await page.waitForTimeout(500);
  await doubleTap(button(page, 'File options'), () => menu.waitFor());
  await doubleTap(page.getByRole('button', {name: /^plan.txt/}), () => menu.waitFor({state: 'detached'}));
  await button(page, 'File options').tap();
});
