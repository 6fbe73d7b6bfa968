import {callApp, pageSource, signIn} from '@test/browser/app';

import {startServer, visit, write} from './kit';

test('a second tab says that the app is open elsewhere, and can take over', async () => {
  const server = await startServer();
  const first = await visit(server, {as: 'alice'});
  const second = await first.context().newPage();
  await second.goto(server.url);

  await second.getByRole('button', {name: 'Use it here'}).click();

  await second.getByText('Town Square').first().waitFor();
  await first.getByRole('button', {name: 'Use it here'}).waitFor();
});

test.each([
  {locale: 'vi-VN', signIn: 'Đăng nhập'},
  {locale: 'fi-FI', signIn: 'Sign in'},
])('on a device set to $locale the first screen offers "$signIn", also after a reload', async ({locale, signIn}) => {
  const page = await visit(await startServer(), {locale});
  const offer = page.getByRole('button', {name: signIn, exact: true});
  await offer.waitFor();
  await page.reload();
  await offer.waitFor();
});

// Metro has no files to name in the page, and builds each part only when it is asked for.
const testInBuild = 'folder' in pageSource() ? test : test.skip;

testInBuild('the first formula is drawn although the server has gone, since its code was fetched ahead', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  const page = await visit(server, {as: 'alice'});
  await page.waitForFunction(`performance.getEntriesByType('resource').some(({name}) => name.includes('/typeset-'))`);
  await callApp(page, 'openChannel', 'channel');

  await server.stop();
  await write(page, 'It is $x^2$');

  await page.getByRole('img', {name: 'x^2'}).waitFor();
});

testInBuild('a formula whose code could not be fetched is drawn once it can', async () => {
  const server = await startServer();
  server.state.config.EnableInlineLatex = 'true';
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'It is $x^2$'});
  const page = await visit(server);
  await page.route('**/typeset-*', (route) => route.abort());
  await signIn(page, server.url, 'alice');
  const failure = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'script');
  await callApp(page, 'openChannel', 'channel');
  await failure;

  await page.unrouteAll();

  await page.getByRole('img', {name: 'x^2'}).waitFor();
});
