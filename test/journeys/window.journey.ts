import '@chat_server/calls/media';
import {callApp} from '@test/browser/app';
import {DESK, PHONE, TABLET} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Locator} from 'playwright-core';

import {attach, button, composerOf, field, onServer, shown, startServer, visit} from './kit';

const boxOf = async (part: Locator) => (await part.boundingBox()) ?? {x: 0, y: 0, width: 0, height: 0};

test("after a reload the browser's Back leaves the app, and opens no screen of before", async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  await button(page, 'Find channels...').click();
  await button(page, 'Open a DM').click();
  await page.getByRole('checkbox', {name: 'bob'}).waitFor();

  await page.reload();
  await button(page, 'Find channels...').waitFor();
  await page.evaluate('history.back()');

  await page.waitForURL('about:blank');
});

test("the browser's Back closes a dialog, a screen and a tab in turn, and its Forward opens none again", async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  const isCalled = (name: string) => eventually(async () => expect(await page.title()).toBe(`${name} - Tavrinelle`));
  await page.getByTestId('tab_bar.account.tab').click();
  await shown(page, 'Log out').click();
  await page.getByRole('alertdialog').waitFor();
  await page.goBack();
  await page.getByRole('alertdialog').waitFor({state: 'detached'});

  await shown(page, 'Settings').click();
  await shown(page, 'Display').waitFor();
  await isCalled('Settings');
  await shown(page, 'Display').click();
  await shown(page, 'Theme').waitFor();
  // A browser does this when "Back" is pressed twice while the page is busy.
  await page.evaluate('History.prototype.go.call(history, -2)');
  await shown(page, 'Display').waitFor({state: 'detached'});
  await page.waitForURL(/account/);
  await isCalled('Account');
  await page.goBack();
  await page.waitForURL(/channel_list/);

  await page.evaluate('history.forward()');
  await button(page, 'Channel').click();
  await page.getByPlaceholder('Write to Channel').waitFor();
  await isCalled('Channel');

  server.as('bob').post('town-square', 'Hello @alice');
  await isCalled('(1) Channel');
});

test("beside the list, the browser's Back leads through the channels and tabs that were open, and Escape leaves them", async () => {
  const server = await startServer();
  server.addChannel({name: 'garden', display_name: 'Garden'});
  const page = await visit(server, {as: 'alice', size: TABLET});
  for (const name of ['Garden', 'Channel']) {
    await button(page, name).first().click();
    await page.getByPlaceholder(`Write to ${name}`).waitFor();
  }
  await page.keyboard.press('Escape');
  await page.evaluate('history.back()');
  await page.getByPlaceholder('Write to Garden').waitFor();

  server.as('bob').post('channel', 'Lunch, @alice?');
  await page.getByTestId('tab_bar.mentions.tab').click();
  await page.getByText('Lunch').last().click();
  await button(page, 'Jump to recent messages').click();
  await page.getByPlaceholder('Write to Channel').waitFor();
  await page.evaluate('history.back()');
  await page.waitForURL(/mentions/);
});

test('beside the list, a mention is unread for as long as another tab lies over its channel', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', size: TABLET});
  await button(page, 'Channel').first().click();
  await page.getByPlaceholder('Write to Channel').waitFor();

  await page.getByTestId('tab_bar.mentions.tab').click();
  server.as('bob').post('channel', 'Hello @alice');
  await eventually(async () => expect(await page.title()).toMatch(/^\(1\)/));

  await page.getByTestId('tab_bar.channel_list.tab').click();
  await eventually(async () => expect(await page.title()).toBe('Channel - Tavrinelle'));
});

test('the title of a page behind others goes on telling of mentions', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Channel').waitFor();
  await page.evaluate(`
    Object.defineProperty(document, 'hidden', {value: true});
    document.dispatchEvent(new Event('visibilitychange'));
  `);
  // A phone's app would close its socket after 15 seconds.
  await page.waitForTimeout(17_000);
  server.as('bob').post('channel', 'Hello @alice');
  await eventually(async () => expect(await page.title()).toMatch(/^\(1\)/));
});

test('what is open and what was typed outlive a change between phone and tablet', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: PHONE});
  await page.getByTestId('tab_bar.account.tab').click();
  await shown(page, 'Settings').click();
  await shown(page, 'Display').waitFor();
  await page.setViewportSize(TABLET);
  await shown(page, 'Display').click();
  await shown(page, 'Theme').waitFor();
  await page.goBack();
  await shown(page, 'Theme').waitFor({state: 'detached'});
  await page.goBack();

  await shown(page, 'Your Profile').click();
  await field(page, 'Nickname').fill('Ali');
  await page.setViewportSize(PHONE);
  await button(page, 'Cancel').waitFor();
  expect(await field(page, 'Nickname').inputValue()).toBe('Ali');

  await page.setViewportSize(TABLET);
  await page.getByTestId('tab_bar.channel_list.tab').click();
  await button(page, 'Channel').first().click();
  await page.getByPlaceholder('Write to Channel').pressSequentially('Half a');
  await page.setViewportSize(PHONE);
  await button(page, 'Back').waitFor();
  expect(await composerOf(page).inputValue()).toBe('Half a');
});

test('a page turned sideways on the channel list and back shows the list, or the channel that was used there', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: PHONE});
  const turned = {width: PHONE.height, height: PHONE.width};
  const pane = page.getByTestId('tablet_pane');
  await button(page, 'Channel').click();
  await button(page, 'Back').click();

  await page.setViewportSize(turned);
  await pane.getByPlaceholder('Write to Channel').waitFor();
  await page.setViewportSize(PHONE);
  await pane.waitFor({state: 'detached'});
  await page.waitForTimeout(500);
  expect(page.url()).toContain('channel_list');

  await page.setViewportSize(turned);
  await pane.getByPlaceholder('Write to Channel').pressSequentially('Half a');
  await page.setViewportSize(PHONE);
  await button(page, 'Back').waitFor();
  expect(await composerOf(page).inputValue()).toBe('Half a');
});

test('a window that grows shows the open channel beside the list, and Ctrl+K takes the typing from it', async () => {
  const server = await startServer();
  server.addChannel({name: 'garden', display_name: 'Garden'});
  const page = await visit(server, {as: 'alice', size: PHONE});
  await button(page, 'Garden').click();
  await page.getByPlaceholder('Write to Garden').waitFor();

  await page.setViewportSize(TABLET);
  await page.getByTestId('tablet_pane').getByPlaceholder('Write to Garden').click();
  await page.keyboard.press('Control+k');
  await page.getByRole('heading', {name: 'Recent'}).waitFor();
  await page.keyboard.type('gar');

  expect(await page.getByRole('searchbox').inputValue()).toBe('gar');
});

test('a thread that was open while the window shrank leads back to its channel, and that to the list', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', size: TABLET, in: 'channel'});
  await shown(page, 'Lunch?').click();
  await composerOf(page, 'thread').waitFor();

  await page.setViewportSize(PHONE);
  await page.getByTestId('tablet_pane').waitFor({state: 'detached'});
  await button(page, 'Back').click();
  await page.getByPlaceholder('Write to Channel').waitFor();
  await button(page, 'Back').click();
  await button(page, 'Find channels...').waitFor();
});

test('a page that another one has covered before it was drawn takes presses once that closes', async () => {
  const server = await startServer();
  const {id: postId} = server.as('bob').post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', size: TABLET});
  await page.evaluate(`testApp.open('create_direct_message'), testApp.open('permalink', {postId: '${postId}'})`);
  await shown(page, 'Create Direct Message').waitFor();
  await page.goBack();
  await button(page, 'Jump to recent messages').click();
  await composerOf(page).waitFor();
});

test('a screen that throws while it is drawn says so, and leads back', async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  await callApp(page, 'open', 'code', {code: {is: 'no text'}});
  await shown(page, "Couldn't show this screen").waitFor();
  await button(page, 'Back').click();
  await shown(page, 'Town Square').click();
  await composerOf(page).waitFor();
});

test.each([
  {sheet: 'post_priority_picker', props: {}, last: 'Apply'},
  {sheet: 'agents_rewrite_options', props: {originalMessage: 'Hello'}, last: 'Summarize'},
])('in a low window $sheet scrolls to its last button', async ({sheet, props, last}) => {
  const size = {width: 568, height: 320};
  const page = await visit(await startServer(), {as: 'alice', size, in: 'channel'});
  await callApp(page, 'open', sheet, props);
  await page.getByRole('dialog').hover();

  await eventually(async () => {
    await page.mouse.wheel(0, size.height);
    const box = await button(page, last).boundingBox();
    expect(box && box.y + box.height).toBeLessThan(size.height);
  });
});

test('the end of a long announcement can be read above its buttons, and a short sheet shows everything at once', async () => {
  const server = await startServer();
  const text = Array.from({length: 30}, (_, line) => `Line ${line}`).join('\n\n');
  server.configure({EnableBanner: 'true', BannerText: text});
  const page = await visit(server, {as: 'alice'});
  await shown(page, 'Line 0').first().click();
  await button(page, 'Okay').click({trial: true});
  // Only what nothing covers can be clicked.
  await shown(page, 'Line 29').last().click({trial: true});
  await button(page, 'Okay').click();

  await button(page, 'Your servers').click();
  const add = button(page, 'Add a server');
  await add.click({trial: true});
  // While the sheet is still rising, its rows move and its buttons stand still.
  await eventually(async () => {
    const [row, foot] = [await boxOf(page.getByRole('dialog').getByText('localhost')), await boxOf(add)];
    expect(row.y + row.height).toBeLessThan(foot.y);
  });
});

test('at a desk a menu opens whole at what was pressed, and the keys and a click beside it work as in a sheet', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const options = page.getByRole('article', {name: 'Lunch?'}).getByRole('button', {name: 'Message options'});
  // The bar of a call moves the pages down.
  await button(page, 'Channel actions').click();
  await button(page, 'Start call').click();
  await button(page, 'Leave call').waitFor();

  await shown(page, 'Lunch?').hover();
  const pressed = await boxOf(options);
  await options.click();
  await shown(page, 'Copy Text').waitFor();
  // For a few frames, the menu's content lies below the window.
  await eventually(async () => expect((await boxOf(page.getByRole('dialog'))).y).toBeLessThan(DESK.height));
  const menu = await boxOf(page.getByRole('dialog'));
  expect(menu.y + menu.height).toBeLessThan(pressed.y);
  expect(menu.x).toBeLessThan(pressed.x + pressed.width);
  expect(menu.x + menu.width).toBeGreaterThan(pressed.x);
  const bar = await boxOf(page.getByTestId('calls.current_call_bar'));
  await page.setViewportSize({...DESK, height: 400});
  await eventually(async () => {
    expect((await boxOf(page.getByRole('dialog'))).y).toBeGreaterThan(bar.y + bar.height);
  });
  await shown(page, 'Pin to Channel').click({trial: true});
  await page.setViewportSize(DESK);
  await page.mouse.click(menu.x - 50, menu.y);
  await shown(page, 'Copy Text').waitFor({state: 'detached'});

  await button(page, 'Channel actions').focus();
  await page.keyboard.press('Enter');
  await button(page, 'View info').waitFor();
  await page.keyboard.press('ArrowDown');
  await button(page, 'View info').and(page.locator(':focus')).waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Channel actions').and(page.locator(':focus')).waitFor();
});

test('at a desk a thread lies beside its channel, and a press there closes it and is not lost', async () => {
  const server = await startServer();
  server.addChannel({name: 'garden', display_name: 'Garden'});
  const [, dinner] = ['Lunch?', 'Dinner?'].map((text) => server.as('bob').post('channel', text));
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const thread = composerOf(page, 'thread');
  const isBeside = async () => {
    await thread.waitFor();
    const [channel, card] = [await boxOf(composerOf(page)), await boxOf(thread)];
    expect(channel.width).toBeGreaterThan(300);
    expect(channel.x + channel.width).toBeLessThanOrEqual(card.x);
  };
  // A press in the instant in which a thread closes still counts there, and two quick ones of Back close two pages.
  const takeTime = () => page.waitForTimeout(1000);

  await shown(page, 'Lunch?').click();
  await isBeside();
  server.as('bob').post('channel', 'Or tea?');
  await shown(page, 'Or tea?').waitFor();
  await thread.fill('Half a reply');
  await composerOf(page).focus();
  await page.keyboard.type('To all');
  await page.keyboard.press('Enter');
  await eventually(() => expect(onServer(server).at(-1)).toBe('To all'));
  expect(await thread.inputValue()).toBe('Half a reply');
  // After a press in the thread, Back leads from another thread to this one.
  await page.getByTestId('thread.screen').getByText('Lunch?').click();
  await callApp(page, 'open', 'thread', {rootId: dinner.id});
  await page.getByTestId('thread.screen').getByText('Dinner?').waitFor();
  await page.keyboard.type('Soup');
  await page.goBack();
  await takeTime();
  await page.keyboard.type(' goes on');
  expect(await thread.inputValue()).toBe('Half a reply goes on');
  await composerOf(page).click();
  await thread.waitFor({state: 'detached'});
  await page.keyboard.type('Tea');
  expect(await composerOf(page).inputValue()).toBe('Tea');

  await takeTime();
  await shown(page, 'Lunch?').click();
  await isBeside();
  await shown(page, 'Dinner?').click();
  await page.getByTestId('thread.screen').getByText('Dinner?').waitFor();
  await page.goBack();
  await thread.waitFor({state: 'detached'});
  await takeTime();

  // A page that covers both the channel and the thread also keeps the keyboard and screen readers from the home.
  const garden = button(page, 'Garden');
  await shown(page, 'Lunch?').click();
  await isBeside();
  await callApp(page, 'open', 'code', {code: 'tea();'});
  await button(page, 'Copy Code').waitFor();
  await garden.focus();
  expect(await garden.and(page.locator(':focus')).count()).toBe(0);
  await callApp(page, 'open', 'thread', {rootId: dinner.id});
  await page.getByTestId('thread.screen').getByText('Dinner?').waitFor();
  await garden.click({trial: true});
  await page.goBack();
  await page.goBack();
  await isBeside();
  await garden.click();
  await page.getByPlaceholder('Write to Garden').waitFor();
  await thread.waitFor({state: 'detached'});

  // Above the channel's info, a linked message leaves that in sight, and a thread covers it and the home.
  await callApp(page, 'openPath', '/(modals)/(channel_info)', {channelId: 'channel', title: 'Info'});
  await callApp(page, 'open', 'permalink', {teamName: 'team', postId: dinner.id});
  await page.getByTestId('permalink.screen').waitFor();
  await page.getByTestId('channel_info.screen').waitFor();
  await page.keyboard.press('Escape');
  await page.getByTestId('permalink.screen').waitFor({state: 'detached'});
  await callApp(page, 'open', 'thread', {rootId: dinner.id});
  await eventually(async () => expect((await boxOf(thread)).x).toBeLessThan(10));

  // A notice of this thread leaves both beneath.
  const payload = {type: 'message', server_url: server.url, team_id: 'team', channel_id: 'channel', root_id: dinner.id};
  await page.evaluate(`testDevice.notifications.tap(${JSON.stringify({identifier: '1', payload})})`);
  await takeTime();
  await page.goBack();
  await page.getByTestId('channel_info.screen').waitFor();
  await garden.click({trial: true});
});

test('at a desk a notice stands over the conversation in use, and leaves its text field free', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Lunch?');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const copyLinkIn = async (screen: string) => {
    await composerOf(page, screen).fill('One\nTwo\nThree\nFour');
    const message = page.getByTestId(`${screen}.screen`).getByRole('article', {name: 'Lunch?'});
    await message.hover();
    await message.getByRole('button', {name: 'Message options'}).click();
    await shown(page, 'Copy Link').click();
    await page.getByTestId('toast').filter({hasText: 'Link copied'}).waitFor();
    const [notice, input] = [await boxOf(page.getByTestId('toast')), await boxOf(composerOf(page, screen))];
    expect(Math.abs(notice.x + notice.width / 2 - (input.x + input.width / 2))).toBeLessThan(20);
    expect(notice.y + notice.height).toBeLessThan(input.y);
  };

  await copyLinkIn('channel');
  await shown(page, 'Lunch?').click();
  await composerOf(page, 'thread').waitFor();
  await copyLinkIn('thread');
});

test('in a low window the first suggestion, a text beside its files and the heading of a dialog are in sight', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: {width: 740, height: 190}, in: 'channel'});
  const bottomOf = async (part: Locator) => {
    const {y, height} = await boxOf(part);
    return y + height;
  };
  await composerOf(page).pressSequentially('@');
  const suggestion = page.getByRole('option').first();
  await suggestion.waitFor();
  expect(await bottomOf(suggestion)).toBeLessThan((await boxOf(composerOf(page))).y);

  await composerOf(page).fill('One\nTwo\nThree\nFour\nFive');
  await attach(page, {name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Bring a coat.')});
  await page.getByTestId('uploads').getByText('notes.txt').waitFor();
  const header = await bottomOf(button(page, 'Channel actions'));
  await eventually(async () => expect((await boxOf(composerOf(page))).y).toBeGreaterThan(header));

  await page.setViewportSize({width: 800, height: 190});
  await page.keyboard.press('Control+k');
  await page.getByRole('searchbox').and(page.locator(':focus')).waitFor();
  expect(await page.getByRole('dialog').evaluate(({scrollTop}) => scrollTop)).toBe(0);
});

test('the second half of a double click reaches nothing that the first has brought there, and quick clicks on one spot all count', async () => {
  const server = await startServer();
  ['amy', 'eve', 'ivy'].forEach((username) => server.addUser({username}));
  server.as('alice').post('channel', 'Mine');
  const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
  const session = await page.context().newCDPSession(page);
  /**
   * Each further click comes 200 ms after the last one by the browser's clock, however long the page takes meanwhile.
   */
  async function clicksOn(target: Locator) {
    const {x, y, width, height} = await boxOf(target);
    let timestamp = Date.now() / 1000;
    let clickCount = 0;
    return async () => {
      timestamp += 0.2;
      clickCount++;
      for (const type of ['mousePressed', 'mouseReleased'] as const) {
        const place = {x: x + width / 2, y: y + height / 2};
        await session.send('Input.dispatchMouseEvent', {type, ...place, button: 'left', clickCount, timestamp});
      }
    };
  }

  const clickActions = await clicksOn(button(page, 'Channel actions'));
  await clickActions();
  await shown(page, 'Copy Link').waitFor();
  await clickActions();
  await page.waitForTimeout(500);
  await shown(page, 'Copy Link').click();

  const message = page.getByTestId('channel.screen').getByText('Mine');
  await message.click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Delete').click();
  const question = page.getByRole('alertdialog');
  const clickCancel = await clicksOn(button(page, 'Cancel'));
  await clickCancel();
  await question.waitFor({state: 'detached'});
  await clickCancel();
  await button(page, 'Pin to Channel').click();
  await server.waitForRequest('/pin');

  await message.click();
  await composerOf(page, 'thread').waitFor();
  // Whoever presses the same message once more only wonders whether it opens.
  await message.click();
  await page.keyboard.type('Here');
  await eventually(async () => expect(await composerOf(page, 'thread').inputValue()).toBe('Here'));
  await page.waitForTimeout(2000);
  await message.dblclick({position: {x: 5, y: 5}});
  await composerOf(page, 'thread').waitFor({state: 'detached'});
  expect((await page.evaluate<string>('String(getSelection())')).trim()).toBe('Mine');

  await page.getByRole('tab', {name: 'Account'}).click();
  const clickStatus = await clicksOn(button(page, 'Set a custom status'));
  await clickStatus();
  const status = page.locator('textarea:focus');
  await status.waitFor();
  await clickStatus();
  const clickLunch = await clicksOn(shown(page, 'Out for lunch'));
  await clickLunch();
  await button(page, 'Clear After 30 minutes').waitFor();
  await clickLunch();
  await page.waitForTimeout(500);
  expect(await field(page, 'Set a custom status').inputValue()).toBe('Out for lunch');

  await page.getByRole('tab', {name: 'Home'}).click();
  await button(page, 'Find channels...').click();
  await button(page, 'Open a DM').click();
  for (const name of ['amy', 'eve', 'ivy']) {
    await page.getByRole('checkbox', {name}).click();
  }
  const chips = page.getByRole('button', {name: /^Remove/});
  await chips.nth(2).waitFor();
  const clickChip = await clicksOn(chips.first());
  for (const left of [2, 1, 0]) {
    await clickChip();
    await eventually(async () => expect(await chips.count()).toBe(left));
  }
});
