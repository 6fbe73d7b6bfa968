import type {PageSource} from '@chat_server/http/page';
import type {Page} from 'playwright-core';

const PASSWORD = 'practice';

/** APP_PAGE names the folder of a test build, or the address of a Metro that was started with EXPO_PUBLIC_TEST_DEVICE=1. */
export function pageSource(): PageSource {
  const page = process.env.APP_PAGE ?? 'build/test_page';
  return page.startsWith('http') ? {metroUrl: page} : {folder: page};
}

/** Signs in by program, for whatever is not about the way in. */
export function signIn(page: Page, serverUrl: string, username: string): Promise<unknown> {
  return callApp(page, 'signIn', serverUrl, username, PASSWORD);
}

/** Calls a function of the page's `testApp`, as soon as the app has started. */
export async function callApp<Answer>(page: Page, name: string, ...args: unknown[]): Promise<Answer> {
  await page.waitForFunction('globalThis.testApp');
  return page.evaluate(`testApp.${name}(...${JSON.stringify(args)})`);
}
