// The record layer runs in this process and each of its statements in the page, on the browser's own SQLite and files.

import {whenPresent} from '@test/browser/app';
import {takeRandomSteps} from '@test/database_checks/random_steps';
import {checkMigrations, checkTables, SCHEMAS} from '@test/database_checks/schemas';
import type {Page} from 'playwright-core';

import type {Driver} from '@/platform/sqlite';

import {startServer, visit} from './kit';

let lastFile = 0;

async function openEmpty(page: Page): Promise<Driver> {
  await whenPresent(page, 'Boolean(globalThis.testApp)');
  const file = `check${++lastFile}.db`;
  const inPage = await page.evaluateHandle<Driver>(`testApp.openDriver('${file}')`);
  // The statements are sent as JSON, since Playwright is slow with lists of objects.
  return {
    read: (statement) => inPage.evaluate((driver, json) => driver.read(JSON.parse(json)), JSON.stringify(statement)),
    write: (statements) =>
      inPage.evaluate((driver, json) => driver.write(JSON.parse(json)), JSON.stringify(statements)),
    emptyLog: () => inPage.evaluate((driver) => driver.emptyLog()),
    vacuum: (path) => inPage.evaluate((driver, intoPath) => driver.vacuum(intoPath), path),
    async close() {
      await inPage.evaluate((driver) => driver.close());
      await page.evaluate(`testApp.deleteDatabase('${file}')`);
    },
  };
}

test('every table can be written, observed, joined, and migrated from every earlier version', async () => {
  const page = await visit(await startServer());
  for (const schema of SCHEMAS) {
    await checkTables(schema, await openEmpty(page));
    await checkMigrations(schema, () => openEmpty(page));
  }
});

test('observers and records agree with plain SQLite after every random step', async () => {
  const page = await visit(await startServer());
  await takeRandomSteps(await openEmpty(page), {seed: 5, steps: 200});
}, 360_000);

test('each of many servers has a database of its own, which a reload finds again', async () => {
  const page = await visit(await startServer());
  const numbers = Array.from({length: 20}, (_, n) => n);
  const openAll = async () => {
    await whenPresent(page, 'Boolean(globalThis.testApp)');
    return Promise.all(numbers.map((n) => page.evaluateHandle<Driver>(`testApp.openDriver('server${n}.db')`)));
  };
  const write = (driver: Driver, n: number) =>
    driver.write([
      {text: 'CREATE TABLE number (value INTEGER)', args: []},
      {text: 'INSERT INTO number VALUES (?)', args: [n]},
    ]);
  const drivers = await openAll();
  await Promise.all(drivers.map((driver, n) => driver.evaluate(write, n)));
  await page.reload();
  const reopened = await openAll();
  const read = (driver: Driver) => driver.read({text: 'SELECT value FROM number', args: []});
  expect(await Promise.all(reopened.map((driver) => driver.evaluate(read)))).toEqual(numbers);
});

test('nothing of a deleted message stays on the disk', async () => {
  const page = await visit(await startServer());
  const driver = await openEmpty(page);
  const texts = Array.from({length: 300}, (_, n) => `${n} between you and me `.repeat(9));
  await driver.write([{text: 'CREATE TABLE message (text TEXT)', args: []}]);
  await driver.write(texts.map((text) => ({text: 'INSERT INTO message VALUES (?)', args: [text]})));
  expect(await countFilesWith(page, 'between you and me')).toBeGreaterThan(0);
  await driver.write([{text: 'DELETE FROM message WHERE rowid > 1', args: []}]);
  await driver.write([{text: 'DELETE FROM message', args: []}]);
  await driver.emptyLog();
  expect(await countFilesWith(page, 'between you and me')).toBe(0);
  await driver.close();
});

/**
 * Counts the page's database files that hold the words. The code is a text, since Babel would spoil an async function.
 */
function countFilesWith(page: Page, words: string): Promise<number> {
  return page.evaluate(`(async () => {
    const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle('expo-sqlite');
    let count = 0;
    for await (const entry of folder.values()) {
      count += entry.kind === 'file' && (await (await entry.getFile()).text()).includes(${JSON.stringify(words)});
    }
    return count;
  })()`);
}
