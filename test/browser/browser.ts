import {mkdirSync, mkdtempSync, writeFileSync} from 'node:fs';
import {rm} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

import {chromium, type Page} from 'playwright-core';

import {moveClock} from './clock';
import {TRANSLATOR} from './translator';

/** As narrow as most Android phones. */
export const PHONE = {width: 360, height: 800};
export const TABLET = {width: 1100, height: 800};
export const DESK = {width: 1600, height: 1000};

export type BrowserOptions = {
  size?: {width: number; height: number};
  colorScheme?: 'light' | 'dark';
  locale?: string;
  touch?: boolean;
  /** As after a user's choice to let no page store anything. */
  refusesStorage?: boolean;
  /** How far the device's clock is ahead. */
  clockMs?: number;
  /** Whether the browser translates every page. */
  translates?: boolean;
};

/** One person's browser, with a profile of its own. */
export type Browser = {
  page: Page;
  /** The folder in which the browser keeps everything. */
  profile: string;
  /** Errors that were thrown on any of its pages and not caught. */
  uncaught: Error[];
  close(): Promise<void>;
};

const WAIT_MS = 30_000;

export async function openBrowser(options: BrowserOptions = {}) {
  const {size = PHONE, colorScheme, locale = 'en-US', touch, refusesStorage} = options;
  const {clockMs, translates} = options;
  // The profile has a folder because the browser's SQLite writes ten times as slowly in a private one.
  const profile = mkdtempSync(join(tmpdir(), 'tavrinelle-profile-'));
  if (refusesStorage) {
    const choices = {profile: {default_content_setting_values: {cookies: 2}}};
    mkdirSync(join(profile, 'Default'));
    writeFileSync(join(profile, 'Default', 'Preferences'), JSON.stringify(choices));
  }
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: process.env.CHROMIUM,
    // The window has no address bar, which would cost two seconds of processor time.
    args: [
      '--app=data:,',
      '--disable-gpu',
      '--disable-quic',
      // A false microphone and camera, which every page may use without asking.
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
    viewport: size,
    colorScheme,
    locale,
    timezoneId: 'Asia/Ho_Chi_Minh',
    hasTouch: touch,
    permissions: ['camera', 'clipboard-read', 'clipboard-write', 'microphone'],
  });
  context.setDefaultTimeout(WAIT_MS);
  if (process.env.APP_PAGE?.startsWith('http')) {
    // Metro would reload the page whenever a file is saved.
    await context.routeWebSocket(/\/(hot|message)\b/, () => {});
  }

  const page = context.pages()[0] ?? (await context.newPage());
  if (clockMs) {
    await context.addInitScript(moveClock, clockMs);
  }
  if (translates) {
    await context.addInitScript(TRANSLATOR);
  }

  const browser: Browser = {
    page,
    profile,
    uncaught: [],
    async close() {
      await context.close();
      // The helpers of a browser that has died still write for a moment.
      await rm(profile, {recursive: true, force: true, maxRetries: 10});
    },
  };
  context.on('weberror', (event) => browser.uncaught.push(event.error()));
  await browser.page.goto('about:blank');
  return browser;
}

/** Makes the page's processor so many times slower. */
export async function slowDown(page: Page, times: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', {rate: times});
}
