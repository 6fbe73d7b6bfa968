// Somebody presses whatever is in reach, types and turns the window, while others act and the line breaks. For some
// steps there is no network at all. Wherever that leads, the page stays whole, Escape leads home, and news arrive
// there. A failure tells the steps. Its seed takes them again, unless something comes at another moment.

import {createHash} from 'node:crypto';

import '@chat_server/calls/media';
import type {ChatServer} from '@chat_server/server';
import {endCall, joinCall} from '@chat_server/state/call';
import {archiveChannel, updateChannel} from '@chat_server/state/channel';
import {callApp, signIn, whenPresent} from '@test/browser/app';
import {DESK, PHONE, TABLET} from '@test/browser/browser';
import {type Control, lookAround} from '@test/browser/look_around';
import {type Choose, chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {General} from '@/constants/general';
import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';

import {GAPS, passNight, story, testInBuild, visitAnywhere} from './kit';

const STEPS = 30;
const SIZES = [PHONE, TABLET, DESK, {width: PHONE.height, height: PHONE.width}];
const KEYS = ['Escape', 'Tab', 'Shift+Tab', 'Enter', 'Space', 'ArrowUp', 'ArrowDown', 'ArrowRight', 'End', 'Control+k'];
const TEXTS = ['Hello', '@li', '~mob', ':sm', '/', '/echo x\n', '**x**\n', 'word '.repeat(40)];
const POSTS = ['Hello @mai', '# Big\ntext', '```js\nlet a = 1;\n```', '|a|b|\n|-|-|\n|1|2|', 'x'.repeat(300)];
/** Controls that would end the session. */
const LEFT_ALONE = /^(Log out|Remove|Actions for .*)$/;
/** What the log says of a mistake in the code, though it was caught. */
const MISTAKE = /Cannot (read|set)|is not (a|an|defined|iterable)\b|Invalid (time|date)|Maximum call/;
const HOME = /channel_list|select_team/;
const SIGNED_OUT = /\/server\b/;
/** Longer than any animation, and than a list goes on loading while its server is away. */
const SETTLED = {pauseMs: 300, times: 100};
/** After a server was gone for long, the app looks for it only every half minute. */
const CONNECTED_AGAIN = {pauseMs: 300, times: 200};

type Scene = {server: ChatServer; page: Page; choose: Choose; touch: boolean; seen: Set<string>};
type Act = (scene: Scene) => unknown;

const PRESSES: Record<string, Act> = {
  press: async (scene) => {
    const {page, touch} = scene;
    const {x, y} = await pickControl(scene);
    await (touch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y));
  },
  'press twice': async (scene) => {
    const {x, y} = await pickControl(scene);
    await scene.page.mouse.dblclick(x, y, {delay: 30});
  },
};

const HANDS: Record<string, Act> = {
  'press a key': async ({page, choose}) => {
    const key = choose(KEYS);
    story.push(key);
    await page.keyboard.press(key);
  },
  type: async ({page, choose}) => {
    const text = choose(TEXTS);
    story.push(text);
    await page.keyboard.type(text);
  },
  'go back': leaveBy('history.back()'),
  'turn the window': ({page, choose}) => page.setViewportSize(choose(SIZES)),
  reload: leaveBy('location.reload()'),
};

/** Makes the page leave, and waits: a step in the middle of this would fail. */
function leaveBy(script: string): Act {
  return async ({page}) => {
    // The page can go before it has answered, also because of the step before.
    await page.evaluate(`setTimeout(() => ${script})`).catch(() => undefined);
    await page.waitForTimeout(500);
  };
}

const EVENTS: Record<string, Act> = {
  'a message': inChannel(({server, choose}, {id}) => server.as('tom').post(id, choose(POSTS))),
  'a reply': (scene) => scene.server.as('linh').reply(rootOf(scene).id, 'Hello @mai'),
  'a deleted message': (scene) => scene.server.as('linh').delete(rootOf(scene).id),
  'a lost channel': inChannel(({server}, {id}) => server.as('mai').leave(id)),
  'an archived channel': inChannel(({server}, channel) => archiveChannel(server.state, channel, server.user('linh'))),
  'a long name': inChannel(({server}, channel) =>
    updateChannel(server.state, channel, {display_name: 'Long '.repeat(12)}, server.user('linh')),
  ),
  'a call': ({server: {state, ...server}}) => {
    const {id: channelId} = server.addConversation('mai', 'tom');
    const call = state.calls.get(channelId);
    if (call) {
      endCall(state, call);
    } else {
      joinCall(state, {channelId, userId: server.user('tom').id, sessionId: 'played'});
    }
  },
  'a broken line': ({server}) => server.dropSockets(),
  // The sign-in after a lost session is a call of the test, which does not try again.
  'a refusal': ({server}) => server.answerWith(500, /^(POST|PUT|DELETE)(?!.*login)/, {times: 1}),
  // If the step before is loading the page anew, that starts on the next day anyway.
  'a night': ({page}) => passNight(page).catch(() => undefined),
  'slow answers': ({server}) => setTimeout(server.delayAnswer(), 3000),
};

testInBuild.each(seedsOr('6,12'))('wherever a restless person gets, the page stays whole (seed %i)', async (seed) => {
  const choose = chooser(seed);
  const [size, colorScheme, touch] = [choose(SIZES), choose(['light', 'dark'] as const), choose([true, false])];
  const [[gap, beginGap], losesSession] = [choose(Object.entries(GAPS)), choose([true, false, false])];
  const [gapFrom, gapUntil] = [choose([5, 10, 15]), choose([17, 20, 25])];
  story.push(`${colorScheme}${touch ? ', touch' : ''}`);
  const {server, page} = await visitAnywhere(choose, {seed: 'organisation', as: 'mai', size, colorScheme, touch});
  // From now on the app starts without a network, too.
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');
  const scene: Scene = {server, page, choose, touch, seen: new Set()};
  page.on('popup', (popup) => popup.close());
  const mistakes: string[] = [];
  page.on('pageerror', (error) => mistakes.push(String(error.stack)));
  page.on('console', (message) => MISTAKE.test(message.text()) && mistakes.push(message.text()));
  const expectWhole = async () => {
    const {faults} = await look(scene);
    expect({faults, mistakes}).toEqual({faults: [], mistakes: []});
  };

  let endGap: () => unknown = () => undefined;
  for (let step = 0; step < STEPS; step++) {
    if (step === gapFrom) {
      story.push(`(${gap} begins)`);
      endGap = await beginGap(scene);
      await read(scene);
    }
    if (step === gapUntil) {
      story.push('(it ends)');
      await endGap();
      if (losesSession) {
        await signInAgain(scene);
      }
    }
    const [name, act] = choose(Object.entries(choose([PRESSES, PRESSES, PRESSES, HANDS, HANDS, EVENTS])));
    story.push(name);
    await act(scene);
    // Half of the steps are followed by the next one at once.
    if (choose([true, false])) {
      await page.waitForTimeout(300);
      await eventually(expectWhole, SETTLED);
    }
  }
  await eventually(async () => {
    await look(scene);
    await page.keyboard.press('Escape');
    await page.waitForTimeout(300);
    expect(page.url()).toMatch(HOME);
  }, SETTLED);

  const {id} = server.addConversation('mai', server.addUser({username: 'newcomer'}).username);
  server.as('newcomer').post(id, 'News');
  await eventually(async () => {
    const messages = await callApp(page, 'messages', id);
    expect(messages).toEqual([expect.objectContaining({text: 'News'})]);
  }, CONNECTED_AGAIN);
});

/** Looks at the page, and first returns to the app if the browser's Back has left it. */
async function look({server, page}: Scene) {
  if (!page.url().startsWith(server.url)) {
    await page.goto(server.url);
  }
  return page.evaluate(lookAround);
}

/** Ends the session on the server, and signs in again as soon as the page tells of that. */
async function signInAgain(scene: Scene) {
  const {server, page} = scene;
  story.push('(the session ends)');
  server.endSessions('mai');
  await eventually(async () => {
    await look(scene);
    expect(page.url()).toMatch(SIGNED_OUT);
  }, CONNECTED_AGAIN);
  await signIn(page, server.url, 'mai');
}

/** Prefers what the last press has brought. One control more or less rarely changes the choice. */
async function pickControl(scene: Scene): Promise<Control> {
  const {choose, seen} = scene;
  let controls: Control[] = [];
  await eventually(async () => {
    controls = (await look(scene)).controls.filter(({name}) => !LEFT_ALONE.test(name));
    expect(controls).not.toEqual([]);
  }, SETTLED);
  const fresh = controls.filter(({name}) => !seen.has(name));
  seen.clear();
  controls.forEach(({name}) => seen.add(name));

  const prefersFresh = choose([true, true, false]);
  const salt = choose(Array.from({length: 1000}, (_, index) => index));
  const rankOf = ({name}: Control) =>
    createHash('md5')
      .update(`${salt}${name.replace(/\d/g, '')}`)
      .digest('hex');
  const offered = fresh.length > 0 && prefersFresh ? fresh : controls;
  const chosen = offered.reduce((best, control) => (rankOf(control) < rankOf(best) ? control : best));
  story.push(chosen.name);
  return chosen;
}

/** Looks at a channel for a moment, unless the step before is loading the page anew. */
const read = inChannel(async ({page}, {id}) => {
  await callApp(page, 'openChannel', id).catch(() => undefined);
  await page.waitForTimeout(1500);
  await page.keyboard.press('Escape');
});

/** Acts in one of the user's channels, as long as there is one. */
function inChannel(act: (scene: Scene, channel: RawChannel) => unknown): Act {
  return (scene) => {
    const {state, user} = scene.server;
    const isOwn = ({id, team_id, delete_at, name}: RawChannel) =>
      team_id && !delete_at && name !== General.DEFAULT_CHANNEL && state.channelMembers.has(id, user('mai').id);
    const own = state.channels.all().filter(isOwn);
    return own.length > 0 ? act(scene, scene.choose(own)) : undefined;
  };
}

function rootOf({server: {state, user}, choose}: Scene): RawPost {
  const isShown = ({type, channel_id, root_id, delete_at}: RawPost) =>
    !type && !root_id && !delete_at && state.channelMembers.has(channel_id, user('mai').id);
  return choose(state.posts.all().filter(isShown));
}
