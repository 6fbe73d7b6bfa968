import {mkdtempSync, readdirSync} from 'node:fs';
import {rm} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

import {chromium, type Page} from 'playwright-core';

/** As narrow as most Android phones. */
export const PHONE = {width: 360, height: 800};
export const TABLET = {width: 1100, height: 800};
export const DESK = {width: 1600, height: 1000};

export type BrowserOptions = {
  size?: {width: number; height: number};
  colorScheme?: 'light' | 'dark';
  locale?: string;
  touch?: boolean;
};

/** One person's browser, with a profile of its own. */
export type Browser = {
  page: Page;
  /** The folder in which the browser keeps everything. */
  profile: string;
  /** Errors that were thrown on any of its pages and not caught. */
  uncaught: Error[];
  /** Whether its process has died by itself. The crash of a single page does not count. */
  hasDied: boolean;
  close(): Promise<void>;
};

const WAIT_MS = 30_000;

export async function openBrowser({size = PHONE, colorScheme, locale = 'en-US', touch}: BrowserOptions = {}) {
  // The profile has a folder because the browser's SQLite writes ten times as slowly in a private one.
  const profile = mkdtempSync(join(tmpdir(), 'tavrinelle-profile-'));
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

  const browser: Browser = {
    page: context.pages()[0] ?? (await context.newPage()),
    profile,
    uncaught: [],
    hasDied: false,
    async close() {
      await context.close();
      // The helpers of a browser that has died still write for a moment.
      await rm(profile, {recursive: true, force: true, maxRetries: 10});
    },
  };
  // A browser that was closed has removed its lock.
  context.once('close', () => (browser.hasDied = readdirSync(profile).includes('SingletonLock')));
  context.on('weberror', (event) => browser.uncaught.push(event.error()));
  await browser.page.goto('about:blank');
  return browser;
}
