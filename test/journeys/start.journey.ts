import {callApp, signIn, whenPresent} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, forgetErrors, shown, startServer, stored, testInBuild, visit, write} from './kit';

test('a second tab says that the app is open elsewhere, and can take over until it is closed', async () => {
  const server = await startServer();
  const first = await visit(server, {as: 'alice'});
  const second = await first.context().newPage();
  await second.goto(server.url);

  await second.getByRole('button', {name: 'Use it here'}).click();

  await second.getByText('Town Square').first().waitFor();
  await first.getByRole('button', {name: 'Use it here'}).waitFor();

  // Of two windows side by side, the one that is reloaded keeps the app.
  const turnTo = (hasFocus: boolean) =>
    first.evaluate((has) => {
      document.hasFocus = () => has;
      window.dispatchEvent(new Event(has ? 'focus' : 'blur'));
    }, hasFocus);
  await turnTo(false);
  await second.reload();
  await second.getByText('Town Square').first().waitFor();
  await turnTo(true);

  await second.close();
  await first.getByText('Town Square').first().waitFor();
});

test('of two tabs that take over at once, one has the app and the other offers it again', async () => {
  const server = await startServer();
  const first = await visit(server, {as: 'alice'});
  const others = [await first.context().newPage(), await first.context().newPage()];
  await Promise.all(others.map((page) => page.goto(server.url)));
  const offer = (page: Page) => page.getByRole('button', {name: 'Use it here'});
  await Promise.all(others.map((page) => offer(page).click()));
  const see = async (page: Page) => [
    await page.getByText('Town Square').first().isVisible(),
    await offer(page).isVisible(),
  ];
  await eventually(async () =>
    expect((await Promise.all([first, ...others].map(see))).map(String).sort()).toEqual([
      'false,true',
      'false,true',
      'true,false',
    ]),
  );
});

test('a page that is reloaded while its databases are busy opens again', async () => {
  const page = await visit(await startServer(), {as: 'alice'});
  const [databases] = page.workers();
  const isBusy = databases.evaluate(() => {
    const end = Date.now() + 4000;
    while (Date.now() < end);
  });
  await Promise.all([page.reload(), isBusy.catch(() => undefined)]);
  await page.getByText('Town Square').first().waitFor();
});

test('a browser that refuses all storage is told what to allow', async () => {
  const page = await visit(await startServer(), {refusesStorage: true});
  await shown(page, 'Tavrinelle cannot open its storage').waitFor();
});

test.each([
  {locale: 'vi-VN', signIn: 'Đăng nhập', language: 'vi'},
  {locale: 'fi-FI', signIn: 'Sign in', language: 'en'},
])('on a device set to $locale the first screen offers "$signIn", also after a reload', async (device) => {
  const {locale, signIn, language} = device;
  const page = await visit(await startServer(), {locale});
  const offer = page.getByRole('button', {name: signIn, exact: true});
  await offer.waitFor();
  await page.reload();
  await offer.waitFor();
  expect(await page.locator('html').getAttribute('lang')).toBe(language);
});

testInBuild('a first start outlasts the loss of any one part of its code', async () => {
  const server = await startServer();
  const page = await visit(server);
  const context = page.context();
  // Without the service worker, each start is a first one.
  await context.route('**/service_worker.js', (route) => route.abort());
  const start = async () => {
    await page.goto(server.url, {waitUntil: 'commit'});
    await button(page, 'Sign in').waitFor();
  };
  const asked = new Set<string>();
  context.on('request', (request) => asked.add(request.url()));
  await start();

  for (const url of [...asked].filter((each) => /\.(js|wasm)$/.test(each))) {
    const loss = context.waitForEvent('requestfailed', (request) => request.url() === url);
    await context.route(url, (route) => route.abort(), {times: 1});
    await start();
    await loss;
  }
  // The scripts after a lost one miss it, and throw errors.
  forgetErrors(page);

  // A page in use stays, whatever an extension of the browser has lost there.
  await page.evaluate(`globalThis.isInUse = true;
    document.body.append(Object.assign(document.createElement('script'), {src: '/lost', defer: true}))`);
  await page.waitForTimeout(1000);
  expect(await page.evaluate('globalThis.isInUse')).toBe(true);
});

testInBuild('a start that loses a script again says so, and offers to load the page once more', async () => {
  const server = await startServer();
  const page = await visit(server);
  await page.context().route(/service_worker|browser_thread/, (route) => route.abort());
  await page.goto(server.url);
  await page.getByText('Part of Tavrinelle could not be loaded.').waitFor();

  await page.context().unrouteAll();
  // The line dies once more, so that the next script never comes.
  await page.context().route('**/*.js', () => {}, {times: 1});
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');

  await button(page, 'Sign in').waitFor();
});

testInBuild('the app starts with the server gone, and has the code for its first formula', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'What is it?'});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await stored(page, '"channel_id":"channel"');
  await stored(page, 'What is it?');
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');

  await server.stop();
  await page.reload();
  await shown(page, 'What is it?').waitFor();
  await write(page, 'It is $x^2$');

  await page.getByRole('img', {name: 'x^2'}).waitFor();
});

testInBuild("the app starts in the device's language with the server gone", async () => {
  const server = await startServer();
  const page = await visit(server, {locale: 'vi-VN'});
  const offer = page.getByRole('button', {name: 'Đăng nhập', exact: true});
  await offer.waitFor();
  await whenPresent(page, 'Boolean(navigator.serviceWorker.controller)');

  await server.stop();
  await page.reload();

  await offer.waitFor();
});

testInBuild('a formula whose code could not be fetched is drawn once it can', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'It is $x^2$'});
  const page = await visit(server);
  await page.context().route('**/typeset-*', (route) => route.abort());
  await signIn(page, server.url, 'alice');
  const failure = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'script');
  await callApp(page, 'openChannel', 'channel');
  await failure;

  await page.context().unrouteAll();

  await page.getByRole('img', {name: 'x^2'}).waitFor();
});

test('a copied link opens its channel in the browser', async () => {
  const server = await startServer();
  server.addChannel({id: 'plans', name: 'plans', display_name: 'Plans'});
  server.addPost({channel_id: 'plans', user_id: 'other', message: 'See you on the ninth'});
  const page = await visit(server, {as: 'alice'});
  await page.goto(`${server.url}/team/channels/plans`);
  await shown(page, 'See you on the ninth').waitFor();
});
