import type {PageSource} from '@chat_server/http/page';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

const PASSWORD = 'practice';

/**
 * APP_PAGE names the folder of a test build, or the address of a Metro that was started with EXPO_PUBLIC_TEST_DEVICE=1.
 */
export function pageSource(): PageSource {
  const page = process.env.APP_PAGE ?? 'build/test_page';
  return page.startsWith('http') ? {metroUrl: page} : {folder: page};
}

/** Signs in by a call, for tests that are not about signing in. */
export function signIn(page: Page, serverUrl: string, username: string): Promise<unknown> {
  return callApp(page, 'signIn', serverUrl, username, PASSWORD);
}

/**
 * Waits for a value in the page and returns it. Playwright's own `waitForFunction` violates the page's content policy.
 */
export async function whenPresent<Value>(page: Page, expression: string): Promise<Value> {
  let value: Value | undefined;
  const look = async () => {
    value = await page.evaluate<Value>(expression);
    if (!value) {
      throw new Error(`The page has no ${expression}`);
    }
  };
  await eventually(look, {pauseMs: 30, times: 1000});
  return value as Value;
}

/** Calls a function of the page's `testApp`, as soon as the app has started. */
export async function callApp<Answer>(page: Page, name: string, ...args: unknown[]): Promise<Answer> {
  await whenPresent(page, 'Boolean(globalThis.testApp)');
  return page.evaluate(`testApp.${name}(...${JSON.stringify(args)})`);
}
