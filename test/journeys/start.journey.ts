import {startServer, visit} from './kit';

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
