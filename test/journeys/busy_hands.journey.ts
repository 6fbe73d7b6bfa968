// Somebody writes while others act. Whatever happens at whatever moment, a sentence goes where it was begun or nowhere,
// and none of its keys presses anything. Some have read without a network until then.

import type {ChatServer} from '@chat_server/server';
import {togglePermission} from '@chat_server/state/administration';
import {endCall, joinCall} from '@chat_server/state/call';
import {archiveChannel, updateChannel} from '@chat_server/state/channel';
import {removeFromTeam} from '@chat_server/state/team';
import {callApp} from '@test/browser/app';
import {DESK, PHONE, slowDown, TABLET} from '@test/browser/browser';
import {openPanel, PANELS} from '@test/browser/panel';
import {fillServer, type Hands, PICTURE, writeBusily} from '@test/busy_writer';
import {type Choose, chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';
import type {Locator, Page} from 'playwright-core';

import {button, composerOf, GAPS, passNight, shown, startServer, story, visit, visitAnywhere} from './kit';

/** No field has a Q of its own. */
const SENTENCES = ['QQ', 'Q QQ QQ', 'Q QQ QQQ Q Q QQ Q'];
/** What is written in between into the field of an extension, such as a dictionary. */
const ASIDE = 'QQQQ Q';
/** After this time, all has opened that waits for a pause. */
const REST_MS = 2500;
/** Longer than the app waits before it opens a lost websocket again. */
const GAP_MS = 4000;
const NO_THREADS = {user_id: 'user', category: 'display_settings', name: 'collapsed_reply_threads', value: 'off'};

type Happening = (scene: {server: ChatServer; page: Page; rootId: string; choose: Choose}) => unknown;

/** These take the composer away, and what is not sent yet may go with it. */
const LOSSES: Record<string, Happening> = {
  'a team that is left': ({server: {state}}) =>
    removeFromTeam(state, state.teams.require('team'), state.users.require('user')),
  'an archived channel': ({server: {state}}) =>
    archiveChannel(state, state.channels.require('channel'), state.users.require('other')),
  'a channel that is left': ({server}) => server.as('alice').leave('channel'),
  'a channel to read only': ({server}) => togglePermission(server.state, 'channel_user', 'create_post'),
  'a deleted thread': ({server, rootId}) => server.as('bob').delete(rootId),
  'an ended session': ({server}) => server.endSessions('alice'),
  'threads that are turned off': ({server}) =>
    server.as('alice').request('PUT', '/api/v4/users/me/preferences', [NO_THREADS]),
};

const EVENTS: Record<string, Happening> = {
  'a broken line': ({server}) => server.dropSockets(),
  'a call': ({server}) => {
    const {id: channelId} = server.addConversation('alice', 'bob');
    const {call} = joinCall(server.state, {channelId, userId: 'other', sessionId: 'played'});
    setTimeout(() => endCall(server.state, call), REST_MS);
  },
  'a mention': ({server}) => server.as('bob').post('channel', 'Hello\n\n@alice'),
  'a new language': ({server}) => server.as('alice').request('PUT', '/api/v4/users/me/patch', {locale: 'vi'}),
  'a new name': ({server: {state}}) =>
    updateChannel(state, state.channels.require('channel'), {display_name: 'New'}, state.users.require('other')),
  'a night': ({page}) => passNight(page),
};

/** What is written meanwhile may need a second try. */
const DELAYS: Record<string, Happening> = {
  'a gap': async (scene) => {
    const [name, begin] = scene.choose(Object.entries(GAPS));
    story.push(name);
    const end = await begin(scene);
    await scene.page.waitForTimeout(GAP_MS);
    await end();
  },
};

test.each(seedsOr('8,14,36,94,144,3162'))(
  'a sentence goes where it was begun or nowhere, and presses nothing (seed %i)',
  async (seed) => {
    const choose = chooser(seed);
    const [screen, size] = [choose(['channel', 'thread']), choose([PHONE, TABLET, DESK])];
    const [name, happen] = choose(Object.entries(choose([LOSSES, EVENTS, DELAYS])));
    const [keyMs, pauseMs] = [choose([30, 60, 120]), choose([0, 300, 1000])];
    const text = SENTENCES.join('\n');
    const moment = choose([...Array(text.length * keyMs + 2 * pauseMs).keys()]);
    const [gap, beginGap] = choose(Object.entries({'no gap': () => () => undefined, ...GAPS}));
    story.push(`${name} after ${moment} ms, ${screen}, ${keyMs} ms a key, ${pauseMs} ms between, ${gap} before`);

    const {server, page} = await visitAnywhere(choose, {as: 'alice', size});
    const {id: rootId} = server.as('bob').post('channel', 'Topic');
    await button(page, 'Channel, unread').waitFor();
    // Over a narrow line, the channel's mark comes before the message.
    const topic = {text: 'Topic', isSent: true};
    await eventually(async () => expect(await callApp(page, 'messages', 'channel')).toContainEqual(topic));
    const endGap = await beginGap({server, page, choose});
    await callApp(page, 'openChannel', 'channel');
    await composerOf(page).waitFor();
    if (screen === 'thread') {
      await shown(page, 'Topic').click();
    }
    await composerOf(page, screen).click();
    await endGap();
    await page.evaluate(watchPresses);

    const [panel, around] = [choose([undefined, choose(PANELS)]), choose(['body', '#root'])];
    const asideAt = panel && choose([...Array(text.length).keys()]);
    story.push(
      panel ? `a dictionary after ${asideAt} letters, ${JSON.stringify(panel)} in ${around}` : 'no dictionary',
    );
    const happening = page.waitForTimeout(moment).then(() => happen({server, page, rootId, choose}));
    let lookedUp = ASIDE;
    for (const [index, letter] of `${text}\n`.split('').entries()) {
      // A dialog that has opened lets the focus go nowhere else.
      if (panel && index === asideAt && (await page.getByRole('alertdialog').count()) === 0) {
        lookedUp = await lookUp(page, panel, around, keyMs);
        await press(composerOf(page, screen));
      }
      await page.keyboard.type(letter, {delay: keyMs});
      if (letter === '\n') {
        await page.waitForTimeout(pauseMs);
      }
    }
    await happening;
    await page.waitForTimeout(REST_MS);

    const findSent = () => server.state.posts.all().filter(({user_id, type}) => user_id === 'user' && !type);
    if (name in DELAYS) {
      const unsent = button(page, 'Message not sent');
      await eventually(async () => expect(findSent().length + (await unsent.count())).toBe(SENTENCES.length));
      for (let left = await unsent.count(); left > 0; left--) {
        await unsent.first().click();
        await button(page, 'Try Again').click();
      }
    }
    const place = {channel_id: 'channel', root_id: screen === 'thread' ? rootId : ''};
    if (!(name in LOSSES)) {
      // Over a narrow line, the last one can still be on its way.
      await eventually(() => expect(findSent()).toHaveLength(SENTENCES.length));
      server.as('bob').post('channel', 'News', {root_id: place.root_id});
      await shown(page, 'News').last().waitFor();
    }

    const sent = findSent().map(({channel_id, root_id, message}) => ({channel_id, root_id, message}));
    if (name in DELAYS) {
      sent.sort((one, other) => one.message.length - other.message.length);
    }
    const fields = await page.locator('input:visible, textarea:visible').all();
    const texts = await Promise.all(fields.map((field) => field.inputValue()));
    const due = SENTENCES.slice(0, name in LOSSES ? sent.length : undefined);
    expect({
      sent,
      // The alert that tells why the page has closed also takes the focus from the dictionary.
      lookedUp: name in LOSSES ? ASIDE : lookedUp,
      leftOver: texts.filter((value) => value.includes('Q')),
      pressed: await page.evaluate('pressed'),
    }).toEqual({sent: due.map((message) => ({...place, message})), lookedUp: ASIDE, leftOver: [], pressed: []});
  },
);

test.each(seedsOr('2,4'))(
  'what is typed for a channel that a busy device shows too late is found there (seed %i)',
  async (seed) => {
    const choose = chooser(seed);
    const server = await startServer();
    server.addChannel({name: 'garden', display_name: 'Garden'});
    const page = await visit(server, {as: 'alice', size: DESK, in: 'channel'});
    await composerOf(page).waitFor();

    await slowDown(page, 6);
    const names = ['Garden', 'Town Square', 'Channel'];
    for (const name of names) {
      await button(page, name).click();
      await page.keyboard.type(`Hello, ${name}`);
      await page.waitForTimeout(choose([0, 100, 300]));
      if (choose([true, false])) {
        await page.keyboard.press('Control+k');
        await page.getByRole('searchbox').waitFor();
        await page.keyboard.press('Escape');
      }
    }
    await slowDown(page, 1);

    for (const name of names) {
      await button(page, name).click();
      const field = page.getByPlaceholder(`Write to ${name}`);
      await eventually(async () => expect(await field.inputValue()).toBe(`Hello, ${name}`));
    }
  },
);

test.each(seedsOr('1').flatMap((seed) => [PHONE, DESK].map((size) => ({seed, size}))))(
  'what is written on pages upon pages goes where it was meant (seed $seed, $size.width wide)',
  async ({seed, size}) => {
    const choose = chooser(seed);
    const server = await startServer();
    fillServer(server, choose);
    const page = await visit(server, {as: 'alice', size, in: 'channel'});
    await composerOf(page).waitFor();
    await writeBusily(server, {...handsOn(page, choose), isWide: size === DESK}, choose);
  },
);

/** In the middle of a message may lie the preview of a linked one. */
const CORNER = {position: {x: 5, y: 5}};
const MESSAGE = /\bpost\.\w+$/;

function handsOn(page: Page, choose: Choose): Hands {
  const find = (name: string, on?: string) => {
    const around = on ? page.getByTestId(on).filter({visible: true}).last() : page;
    const named = around.getByTestId(name).or(around.getByText(name, {exact: true}));
    return named.filter({visible: true}).last();
  };
  const topField = () => page.locator('textarea:visible').last();
  const content = PICTURE.toString('base64');
  return {
    press: (name, on) => find(name, on).click(MESSAGE.test(name) ? CORNER : {}),
    hold: (name, on) => find(name, on).click({...CORNER, button: 'right'}),
    sees: (name, on) => find(name, on).waitFor(),
    lacks: (name) => find(name).waitFor({state: 'detached'}),
    read: () => topField().inputValue(),
    type: (text) => page.keyboard.type(text, {delay: 20}),
    // After a look at a picture, the picture has the focus.
    enter: async () => {
      const isWriting = (await page.locator('textarea:focus').count()) > 0;
      await (isWriting ? page.keyboard.press('Enter') : topField().press('Enter'));
    },
    putCaret: (edge) => topField().press(edge === 'start' ? 'Control+Home' : 'Control+End'),
    paste: (name) => page.locator(':focus').evaluate(giveFile, {name, content, by: 'paste'}),
    drop: (name, on) => find(on).evaluate(giveFile, {name, content, by: 'drop'}),
    goBack: choose([() => page.goBack(), () => page.keyboard.press('Escape')]),
    messages: async () => (await callApp<{text: string}[]>(page, 'messages', 'channel')).map(({text}) => text),
  };
}

/** Pastes or drops a file. Not by the real clipboard, which would rename the picture. */
function giveFile(target: Element, {name, content, by}: {name: string; content: string; by: string}) {
  const data = new DataTransfer();
  const bytes = Uint8Array.from(atob(content), (letter) => letter.charCodeAt(0));
  data.items.add(new File([bytes], name, {type: 'image/png'}));
  const options = {bubbles: true, cancelable: true};
  target.dispatchEvent(
    by === 'paste'
      ? new ClipboardEvent('paste', {...options, clipboardData: data})
      : new DragEvent('drop', {...options, dataTransfer: data}),
  );
}

/** Writes into a field that is not the app's, and returns what has arrived there. */
async function lookUp(page: Page, panel: (typeof PANELS)[number], around: string, delay: number) {
  const {read, close} = await openPanel(page, panel, around);
  await page.keyboard.type(`${ASIDE}\n`, {delay});
  const text = await read();
  await close();
  return text;
}

/** Presses the field behind its text, unless it has gone or is covered. */
async function press(field: Locator) {
  const places = await field.evaluateAll((fields) =>
    fields.map((one) => {
      const {right, bottom} = one.getBoundingClientRect();
      const [x, y] = [right - 9, bottom - 9];
      return {x, y, isFree: document.elementFromPoint(x, y) === one};
    }),
  );
  const place = places.find(({isFree}) => isFree);
  if (place) {
    await field.page().mouse.click(place.x, place.y);
  }
}

/** Collects in the page's `pressed` the names of the controls that a space or Enter reaches from now on. */
function watchPresses() {
  const pressed: unknown[] = [];
  Object.assign(globalThis, {pressed});
  const note = ({key, target}: KeyboardEvent) => {
    const isPress = /^( |Enter)$/.test(key) && target instanceof HTMLElement && target.tabIndex >= 0;
    const name =
      isPress && !target.matches('input, textarea, [contenteditable]') && (target.ariaLabel ?? target.innerText);
    // What keeps the focus in a dialog has no name, and does nothing.
    if (name) {
      pressed.push(name);
    }
  };
  document.addEventListener('keydown', note, {capture: true});
}
