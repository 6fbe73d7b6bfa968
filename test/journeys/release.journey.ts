import {cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

import {callApp, pageSource, whenPresent} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, forgetErrors, shown, startServer, stored, testInBuild, visit, write} from './kit';

const work = mkdtempSync(join(tmpdir(), 'tavrinelle-releases-'));
afterEach(() => rmSync(work, {recursive: true, force: true}));

testInBuild('releases on a careless host leave nobody before a blank page, and arrive by themselves', async () => {
  const [first, second, third] = [1, 2, 3].map(release);
  const folder = join(work, 'host');
  const copy = (from: string, isCopied = (_path: string) => true) =>
    cpSync(from, folder, {recursive: true, filter: isCopied});
  copy(first);
  const host = {folder, isCareless: true, gateway: '', hasDyingLine: false};
  const server = await startServer({page: host});
  server.state.config.EnableInlineLatex = 'true';
  server.user('alice').locale = 'vi';
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'What is it?'});
  const page = await visit(server, {as: 'alice'});
  await page.addInitScript(
    "navigator.serviceWorker.addEventListener('controllerchange', () => (globalThis.hasNewRelease = true))",
  );
  const showsChannel = async () => {
    await shown(page, 'What is it?').waitFor();
    // Whoever leaves within 3 s may find no channel open at the next start: the app could have frozen on it.
    await page.waitForTimeout(3500);
  };
  // With a debugger attached, Chromium may let a new release wait for five minutes, or until another tab opens something.
  // That tab may then load for ever.
  const openAnotherTab = async () => {
    const other = await page.context().newPage();
    await other.goto(`${server.url}/metadata.json`, {timeout: 5000}).catch(() => undefined);
    await other.close();
    expect(await page.evaluate('globalThis.hasNewRelease')).toBe(true);
  };
  const hasNewRelease = () => eventually(openAnotherTab, {pauseMs: 1000, times: 30});
  await callApp(page, 'openChannel', 'channel');
  await showsChannel();
  await stored(page, '"channel_id":"channel"');
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');

  // The second release is there, except its scripts.
  rmSync(folder, {recursive: true});
  copy(second, (path) => !path.includes('_expo'));
  await page.reload();
  await showsChannel();

  copy(second);
  await page.reload();
  await showsChannel();
  await hasNewRelease();
  expect(await releaseOf(page)).toBe(1);
  const other = await page.context().newPage();
  await other.goto(server.url);
  await other.getByText('open in another tab').waitFor();
  await other.close();
  // The page asks for its code for formulas only now, and the host no longer has that.
  await write(page, 'It is $x^2$');
  await page.getByRole('img', {name: 'x^2'}).waitFor();

  rmSync(folder, {recursive: true});
  copy(third);
  await page.reload();
  await showsChannel();
  await hasNewRelease();
  expect(await releaseOf(page)).toBe(2);

  writeFileSync(join(folder, 'help.html'), 'The host has a page of its own.');
  await page.goto(`${server.url}/help.html`);
  await page.getByText('The host has a page of its own.').waitFor();
  await page.goto(server.url);
  await showsChannel();
  host.gateway = 'Please log in first.';
  await page.reload();
  await page.getByText('Please log in first.').waitFor();

  host.gateway = '';
  host.hasDyingLine = true;
  await page.reload();
  await showsChannel();

  await server.stop();
  await page.goto(server.url);
  await showsChannel();
  expect(await releaseOf(page)).toBe(3);
  expect(await composerOf(page).getAttribute('placeholder')).toContain('Nhắn tin tới');
});

testInBuild('a first visit before the scripts of a release are there starts once they are', async () => {
  const folder = join(work, 'early');
  cpSync(release(4), folder, {recursive: true, filter: (path) => !/_expo|\.wasm$/.test(path)});
  // Some proxies write a script of their own into the page.
  writeFileSync(join(folder, 'index.html'), '<script>"A proxy was here"</script>', {flag: 'a'});
  // The host answers with the page for each script, which the browser then takes as fresh for months.
  const page = await visit(await startServer({page: {folder, isCareless: true}}));
  const link = page.getByRole('link', {name: 'Load the page again'});
  await link.waitFor();
  cpSync(join(work, '4'), folder, {recursive: true, filter: (path) => !path.endsWith('.wasm')});
  await link.click();
  const tryAgain = button(page, 'Try again');
  await tryAgain.waitFor();
  cpSync(join(work, '4'), folder, {recursive: true});
  await tryAgain.click();
  await button(page, 'Sign in').waitFor();
  forgetErrors(page);
});

/** Gives a folder with the build, in which every script has another name, as after any change of the code. */
function release(number: number): string {
  const source = pageSource();
  const built = 'folder' in source ? source.folder : '';
  const folder = join(work, String(number));
  const renamed = (text: string) => text.replace(/(-[0-9a-f]{31})[0-9a-f](?=\.js)/g, `$1${number}`);
  cpSync(built, folder, {recursive: true});
  for (const name of readdirSync(folder, {recursive: true, encoding: 'utf8'})) {
    if (/\.(html|js)$/.test(name)) {
      const file = join(folder, name);
      writeFileSync(file, renamed(readFileSync(file, 'utf8')).replace('const BUILD = {"name":"', `$&${number}`));
      renameSync(file, renamed(file));
    }
  }
  return folder;
}

const releaseOf = (page: Page) =>
  page.evaluate("Number(/(.)\\.js$/.exec(document.querySelector('[src*=_expo]').src)[1])");
