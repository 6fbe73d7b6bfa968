import {joinCall} from '@chat_server/state/call';
import {callApp} from '@test/browser/app';
import type {Locator, Page} from 'playwright-core';

import {HOUR} from '@/constants/durations';
import {Screens} from '@/constants/screens';

import {shown, startServer, visit} from './kit';

/** Runs in the page. The texts that somebody sees, and that lie over each other. */
function findCollisions(): string[] {
  const texts = [...document.querySelectorAll('[dir="auto"]')].flatMap((element) => {
    const letters = document.createRange();
    letters.selectNodeContents(element);
    const isCut = getComputedStyle(element).overflow === 'hidden';
    const {left, right, top, bottom} = (isCut ? element : letters).getBoundingClientRect();
    const middle = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
    const isSeen = middle && (element.contains(middle) || middle.contains(element));
    return isSeen ? {element, left, right, top, bottom, text: element.textContent} : [];
  });
  return texts.flatMap((a, index) =>
    texts
      .slice(index + 1)
      .filter(
        (b) =>
          !a.element.contains(b.element) &&
          Math.min(a.right, b.right) - Math.max(a.left, b.left) > 1 &&
          Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 4,
      )
      .map((b) => `"${a.text}" and "${b.text}"`),
  );
}

async function enlargeLetters(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Page.setFontSizes', {fontSizes: {standard: 32}});
  await page.reload();
}

async function expectRoomFor(text: Locator) {
  // Waits until what has opened rests.
  await text.click({trial: true});
  expect(await text.page().evaluate(findCollisions)).toEqual([]);
  await expectWhole(text);
}

async function expectWhole(text: Locator) {
  expect(await text.evaluate(({scrollWidth, clientWidth}) => scrollWidth - clientWidth)).toBeLessThanOrEqual(0);
}

test('in letters of twice the size, no German text of a call or a member is cut or lies over another', async () => {
  const server = await startServer();
  const {state} = server;
  Object.assign(state.users.get('user') ?? {}, {locale: 'de', roles: 'system_user system_admin'});
  server.addChannel({id: 'channel', admins: ['other']});
  const {session} = state.clock.at(Date.now() - HOUR, () =>
    joinCall(state, {channelId: 'channel', userId: 'other', sessionId: 'played'}),
  );
  session.unmuted = true;
  const page = await visit(server, {as: 'alice'});
  await enlargeLetters(page);
  await callApp(page, 'openChannel', 'channel');
  await page.getByTestId('calls.join_call_banner').last().click();
  await page.getByTestId('calls.current_call_bar.open').last().click();
  await expectRoomFor(shown(page, 'Lautsprecher'));
  await expectWhole(page.getByTestId('mute-unmute').last());
  await page.getByTestId('call.people').click();
  await expectRoomFor(shown(page, 'Teil\u00adnehmende'));

  await page.goBack();
  await page.goBack();
  const member = {userId: 'other', channelId: 'channel', location: Screens.MANAGE_CHANNEL_MEMBERS, manageMode: true};
  await callApp(page, 'open', Screens.USER_PROFILE, member);
  await expectRoomFor(shown(page, 'Mitglied verwalten'));
  await expectRoomFor(shown(page, 'Kanaladministrator'));
});

test('in letters of twice the size, German pages have their whole titles, and messages the names of their authors', async () => {
  const server = await startServer();
  Object.assign(server.state.users.get('user') ?? {}, {locale: 'de'});
  Object.assign(server.state.users.get('other') ?? {}, {first_name: 'Maximiliane', last_name: 'Berg'});
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'Hallo'});
  const page = await visit(server, {as: 'alice'});
  await enlargeLetters(page);
  await page.getByTestId('tab_bar.mentions.tab').click();
  await expectWhole(page.getByTestId('navigation.large_header.title').filter({hasText: 'Letzte Erwähnungen'}));
  await callApp(page, 'openChannel', 'channel');
  await expectWhole(page.getByTestId('post_header.display_name').last());
  await callApp(page, 'open', Screens.BROWSE_CHANNELS);
  await expectRoomFor(shown(page, 'Kanäle durchsuchen'));
  await callApp(page, 'openPath', '/(modals)/(settings)/settings_notification', {});
  await expectRoomFor(page.getByRole('heading', {name: 'Benachrichtigungen', exact: true}));
});

test('where an extension writes every page in letters of its own, icons stay icons', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  await page.addStyleTag({content: 'body *:not(i):not(.material-icons) {font-family: serif !important}'});
  const fontOf = (element: Element) => getComputedStyle(element).fontFamily;
  expect(await page.getByRole('heading').first().evaluate(fontOf)).toBe('serif');
  expect(
    await page
      .getByText(/[\u{E800}-\u{F8FF}]/u)
      .first()
      .evaluate(fontOf),
  ).toBe('vimbra-icons');
});
