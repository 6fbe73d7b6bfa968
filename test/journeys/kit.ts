import {readdirSync, readFileSync} from 'node:fs';
import {join} from 'node:path';

import {drawLandscape} from '@chat_server/pictures/drawings';
import {type ChatServer, type ChatServerOptions, startChatServer} from '@chat_server/server';
import {callApp, pageSource, signIn} from '@test/browser/app';
import {type Browser, type BrowserOptions, openBrowser, slowDown} from '@test/browser/browser';
import {moveClock} from '@test/browser/clock';
import {isOnDisk} from '@test/browser/disk';
import type {Choose} from '@test/chance';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {DAY, MINUTE} from '@/constants/durations';

const {Date: present} = globalThis;

/** What a journey's seed has chosen so far. A failure tells it. */
export const story: string[] = [];
const servers: ChatServer[] = [];
const browsers: Browser[] = [];

// How fast a page is differs from machine to machine, and rarely Chromium itself crashes. So a journey that fails is run
// once more, but not for those who look for rare faults with `SEEDS`.
jest.retryTimes(process.env.SEEDS ? 0 : 1, {logErrorsBeforeRetry: true});

afterEach(async () => {
  globalThis.Date = present;
  story.splice(0);
  const uncaught = browsers.flatMap((browser) => browser.uncaught);
  await Promise.all(browsers.splice(0).map((browser) => browser.close()));
  await Promise.all(servers.splice(0).map((server) => server.close()));
  expect(uncaught).toEqual([]);
});

/** `environment.js` calls this. */
Object.assign(globalThis, {
  async tellWhatWasShown(journey: string, error: Error) {
    error.stack += story.length > 0 ? `\n\nIts seed chose:\n${story.join('\n')}` : '';
    const pages = browsers.flatMap(({page}) => page.context().pages());
    for (const [index, page] of pages.entries()) {
      const picture = `build/failed/${journey.replace(/\W+/g, '_')}_${index + 1}.png`;
      await page.screenshot({path: picture}).catch(() => undefined);
      const content = await page.ariaSnapshot().catch(String);
      error.stack += `\n\n${page.url()} showed this, also in ${picture}:\n${content}`;
    }
  },
});

/** Metro has no service worker, and builds each part only when the page asks for it. */
export const testInBuild = 'folder' in pageSource() ? test : test.skip;

/**
 * Starts a practice server that also serves the app. Unless told otherwise it knows alice and bob, and has no posts.
 */
export async function startServer(options: ChatServerOptions = {}): Promise<ChatServer> {
  const server = await startChatServer({page: pageSource(), ...options});
  servers.push(server);
  return server;
}

type Visitor = BrowserOptions & {as?: string; in?: string};

/** Opens the app in a browser of its own. With `as`, that user is signed in and sees the home tabs, or the channel. */
export async function visit(server: ChatServer, {as, in: channelId, ...options}: Visitor = {}): Promise<Page> {
  const browser = await openBrowser(options);
  browsers.push(browser);
  await browser.page.goto(server.url);
  if (as) {
    await signIn(browser.page, server.url, as);
  }
  if (channelId) {
    await callApp(browser.page, 'openChannel', channelId);
  }
  return browser.page;
}

/** For a journey that makes scripts of the app fail: else it would fail with them. */
export function forgetErrors(page: Page): void {
  browsers.find((browser) => browser.page === page)?.uncaught.splice(0);
}

/** Closes the page's browser, and returns the names of the files in which it has kept one of the texts. */
export async function closeAndSearch(page: Page, ...texts: string[]): Promise<string[]> {
  const profile = browsers.find((browser) => browser.page === page)?.profile ?? '';
  await page.context().close();
  const wanted = texts.flatMap((text) => [Buffer.from(text), Buffer.from(text, 'utf16le')]);
  return readdirSync(profile, {recursive: true, withFileTypes: true, encoding: 'utf8'})
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
    .filter((file) => {
      const content = readFileSync(file);
      return wanted.some((text) => content.includes(text));
    });
}

export const button = (page: Page, name: string) => page.getByRole('button', {name, exact: true});

/** For when a screen beneath has a button of the same name. */
export const topButton = (page: Page, name: string) => button(page, name).last();

export const field = (page: Page, name: string) => page.getByLabel(name, {exact: true});

export const shown = (page: Page, text: string) => page.getByText(text, {exact: true}).filter({visible: true});

export const composerOf = (page: Page, screen = 'channel') => page.getByTestId(`${screen}.post_draft.post.input`);

/** Types a message and sends it. */
export async function write(page: Page, text: string, screen?: string): Promise<void> {
  await composerOf(page, screen).pressSequentially(text);
  await page.keyboard.press('Enter');
}

type File = {name: string; mimeType: string; buffer: Buffer};

export async function attach(page: Page, file: File): Promise<void> {
  await button(page, 'Attach files').click();
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Attach a file').click()]);
  await chooser.setFiles(file);
}

/** Waits until the server has answered each message that was sent. Until then, a message offers few actions. */
export const confirmed = (page: Page, channelId = 'channel') =>
  eventually(async () => {
    const messages = await callApp<Array<{isSent: boolean}>>(page, 'messages', channelId);
    expect(messages.filter(({isSent}) => !isSent)).toEqual([]);
  });

/** Waits until the browser has written the text into a database, so that it outlasts a reload. */
export const stored = (page: Page, text: string) =>
  eventually(async () => expect(await isOnDisk(page, text)).toBe(true), {pauseMs: 100, times: 300});

/** The milliseconds that everything takes each way, and the width in kbit/s. */
const LINES = [
  [0, Infinity],
  [30, Infinity],
  [100, Infinity],
  [200, 300],
];

/** What a channel shows at first takes a narrow line half a minute. */
function fillWithPhotos({state, ...server}: ChatServer): void {
  const photo = Buffer.concat([drawLandscape(720, 450), Buffer.alloc(100_000)]);
  const {id: user_id} = server.addUser({username: 'photographer'});
  for (const {id: channel_id} of state.channels.all().filter(({team_id}) => team_id)) {
    for (let number = 0; number < 10; number++) {
      const file = server.addFile('hills.png', photo, {width: 720, height: 450, has_preview_image: true});
      server.addPost({user_id, channel_id, file_ids: [file.id]});
    }
  }
}

/** Opens the app over a line, on a device and in a browser that the seed chooses. */
export async function visitAnywhere(
  choose: Choose,
  {seed, ...options}: BrowserOptions & Pick<ChatServerOptions, 'seed'> & {as: string},
): Promise<{server: ChatServer; page: Page}> {
  const {LINE_MS = 0, LINE_KBIT = Infinity} = process.env;
  const given = [Number(LINE_MS), Number(LINE_KBIT)];
  const [lineMs, lineKbit] = choose(LINE_MS || LINE_KBIT !== Infinity ? [given] : LINES);
  const clockMs = choose([0, -10 * MINUTE, -200, 10 * MINUTE]);
  const [slowness, translates] = [choose([1, 1, 4]), choose([true, false])];
  story.push(
    `${options.size?.width} wide, a line of ${lineMs} ms and ${lineKbit} kbit/s, a clock ${clockMs} ms ahead`,
    `${slowness} times slower${translates ? ', translated' : ''}`,
  );
  const server = await startServer({seed, lineMs, lineKbit});
  if (lineKbit < Infinity) {
    fillWithPhotos(server);
  }
  const page = await visit(server, {...options, clockMs, translates});
  await slowDown(page, slowness);
  return {server, page};
}

type Scene = {server: ChatServer; page: Page; choose: Choose};

const PROXIED = {
  'any request': /\/api\//,
  'all but the websocket': /\/api\/(?!.*websocket)/,
  changes: /^(POST|PUT|DELETE)/,
};

/** What can come between a page and its server. Each gives the function that ends it. */
export const GAPS = {
  'a tunnel': async ({server, page}: Scene) => {
    await page.context().setOffline(true);
    server.dropSockets();
    return () => page.context().setOffline(false);
  },
  'a restart of the server': async ({server}: Scene) => {
    await server.stop();
    return () => server.start();
  },
  // The proxy answers with pages of its own, so that the server hears nothing.
  'a proxy': ({server, choose}: Scene) => {
    const [status, [what, match]] = [choose([200, 302, 401, 403, 404, 502]), choose(Object.entries(PROXIED))];
    story.push(`(the proxy answers ${what} with ${status})`);
    const lift = server.answerByProxy(status, match);
    if (what === 'any request') {
      server.dropSockets();
    }
    return lift;
  },
};

/** Nobody touches the device until the same time tomorrow. */
export async function passNight(page: Page): Promise<void> {
  moveClock(DAY);
  await page.context().addInitScript(moveClock, DAY);
  await page.evaluate(moveClock, DAY);
}

/** The texts that the server holds in the channel. */
export const onServer = ({state}: ChatServer) => state.postsInChannel.of('channel').map(({message}) => message);
