import type {ChatServer} from '@chat_server/server';
import {callApp, whenPresent} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, field, startServer, visit} from './kit';

const shows = (page: Page, text: string) => page.getByText(text).filter({visible: true}).first().waitFor();
const isHome = (page: Page) => page.waitForURL(/channel_list/);

/** Types into whatever has the focus, and presses Enter. */
const enter = (page: Page, text: string) => page.keyboard.type(`${text}\n`);
const hasFocus = (page: Page, name: string) => field(page, name).and(page.locator(':focus')).waitFor();

async function openServerForm(server: ChatServer) {
  const page = await visit(server);
  await button(page, 'Sign in').click();
  await hasFocus(page, 'Display Name');
  return page;
}

async function openLogin(config: Record<string, string> = {}) {
  const server = await startServer();
  Object.assign(server.state.config, config);
  const page = await openServerForm(server);
  await enter(page, 'Practice');
  return {server, page};
}

async function chooseAtProvider(page: Page, name: string) {
  const provider = page.context().pages().at(1) ?? (await page.context().waitForEvent('page'));
  await provider.getByRole('link', {name}).click({noWaitAfter: true});
}

const whoIsSignedIn = (server: ChatServer) => [...server.state.sessions.values()].map((session) => session.user_id);

test('a newcomer gets home by the keyboard alone, past a wrong password, and sees the onboarding only once', async () => {
  const server = await startServer();
  const page = await visit(server);
  await button(page, 'Next').focus();
  for (const title of ['Collaborate', 'Start secure', 'Integrate']) {
    await page.keyboard.press('Enter');
    const slide = page.getByRole('heading', {name: title});
    await eventually(async () =>
      expect(await slide.evaluate(({parentElement}) => parentElement?.style.opacity)).toBe('1'),
    );
  }
  await button(page, 'Sign in to get started').press('Enter');
  await hasFocus(page, 'Display Name');
  await page.keyboard.type('Practice');

  await page.goto(server.url);
  await hasFocus(page, 'Display Name');
  expect(await field(page, 'Enter Server URL').inputValue()).toBe(server.url);
  expect(await field(page, 'Display Name').inputValue()).toBe('Practice');
  await page.keyboard.press('Enter');
  await field(page, 'Email or Username').focus();
  await enter(page, 'Alice');
  await enter(page, 'wrong');
  await shows(page, 'The email and password combination is incorrect');
  await hasFocus(page, 'Password');
  await page.keyboard.press('Control+A');
  await enter(page, 'practice');

  await isHome(page);
  expect(whoIsSignedIn(server)).toEqual(['user']);
  // Nothing can be pushed to a browser, so it names no device.
  expect([...server.state.sessions.values()].map(({device_id}) => device_id)).toEqual(['']);
});

test("a newcomer's link leads to its channel after a reload, the sign-in and the choice of a team", async () => {
  const server = await startServer();
  server.addUser({username: 'carol', teamIds: []});
  const page = await visit(server);
  await page.goto(`${server.url}/team/channels/town-square`);
  await button(page, 'Sign in').click();
  await hasFocus(page, 'Display Name');

  await page.reload();
  await hasFocus(page, 'Display Name');
  await enter(page, 'Practice');
  await field(page, 'Email or Username').focus();
  await enter(page, 'carol');
  await enter(page, 'practice');
  await page.waitForURL(/select_team/);
  await button(page, 'Team').click();

  await shows(page, 'Welcome to Town Square.');
});

test('a password counts that is typed before the server has told whether the account has one', async () => {
  const {server, page} = await openLogin({EnableGuestMagicLink: 'true'});
  await field(page, 'Email or Username').focus();
  await page.keyboard.type('alice');
  await page.keyboard.press('Tab');
  await enter(page, 'practice');
  await isHome(page);
  expect(whoIsSignedIn(server)).toEqual(['user']);
});

test("from the home the browser's Back leaves the app, and does not lead to the sign-in again", async () => {
  const {page} = await openLogin();
  await field(page, 'Email or Username').focus();
  await enter(page, 'alice');
  await enter(page, 'practice');
  await button(page, 'Channel').click();
  await page.waitForURL(/\/channel\b/);
  await page.evaluate('history.back()');
  await isHome(page);

  await page.evaluate('history.back()');
  await page.waitForURL('about:blank');
});

test('each wrong address gets its own text, and https is never given up for http', async () => {
  const server = await startServer();
  const page = await openServerForm(server);
  await page.keyboard.type('Practice');
  for (const [address, text] of [
    ['  ', 'Please enter a valid server URL'],
    ['ftp://localhost', 'URL must start with http:// or https://'],
    ['http://localhost:1', 'Cannot connect to the server.'],
    [server.url.replace('http:', 'https:'), 'Cannot connect to the server.'],
  ]) {
    await field(page, 'Enter Server URL').fill(address);
    await button(page, 'Connect').click();
    await shows(page, text);
    await hasFocus(page, 'Enter Server URL');
    expect(await button(page, 'Connect').isEnabled()).toBe(true);
  }
  expect(server.requests).toEqual([]);
});

test('a server with a secret and an account with a code let the user in, and no secret is left anywhere', async () => {
  const server = await startServer();
  server.state.preauthSecret = 'open-sesame';
  server.state.credentials.set('user', {mfaCode: '246813', password: 'tell-nobody'});
  const page = await openServerForm(server);
  const addresses: string[] = [];
  page.on('framenavigated', (frame) => addresses.push(frame.url()));

  await enter(page, 'Practice');
  await shows(page, 'Authentication secret is invalid.');
  await hasFocus(page, 'Authentication secret');
  await enter(page, ' open-sesame ');
  await field(page, 'Email or Username').focus();
  await enter(page, 'alice');
  await enter(page, 'tell-nobody');
  await hasFocus(page, 'Enter MFA Token');
  await enter(page, '000000');
  await shows(page, 'Invalid MFA token.');
  const history = await page.evaluate('JSON.stringify(history.state)');
  await field(page, 'Enter MFA Token').fill('246 813');
  await button(page, 'Proceed').click();

  await isHome(page);
  const traces = [addresses, history, await callApp(page, 'logs'), server.received.map(({url}) => url)];
  expect(JSON.stringify(traces)).not.toMatch(/open-sesame|tell-nobody|246813/);
});

test.each([
  {name: 'a window of its own', MobileExternalBrowser: 'false'},
  {name: 'another tab', MobileExternalBrowser: 'true'},
])('a single sign-on in $name leads home', async ({MobileExternalBrowser}) => {
  const {server, page} = await openLogin({
    EnableSignUpWithOpenId: 'true',
    OpenIdButtonText: 'Firm ID',
    MobileExternalBrowser,
  });
  await button(page, 'Firm ID').click();
  await chooseAtProvider(page, 'Bob');

  await isHome(page);
  expect(whoIsSignedIn(server)).toEqual(['other']);
  expect(await page.getByRole('alertdialog').count()).toBe(0);
});

test('the staff app signs in with a ticket, also after a refused one', async () => {
  const {server, page} = await openLogin();
  async function answerAsStaffApp(attempt: number, ticket: string) {
    const opened = await whenPresent<string>(page, `testDevice.links.opened[${attempt}]`);
    const {state, code_challenge} = Object.fromEntries(new URL(opened).searchParams);
    server.state.loginCodes.set('good', {userId: 'user', challenge: code_challenge, state});
    await page.evaluate(`testDevice.links.deliver('zovidore://staff-login?state=foreign&ticket=good')`);
    await page.evaluate(`testDevice.links.deliver('zovidore://staff-login?state=${state}&ticket=${ticket}')`);
  }

  await button(page, 'Log in with VESK Staff').click();
  await answerAsStaffApp(0, 'stale');
  await shows(page, 'The ticket is invalid or has been used.');
  await button(page, 'Try again').click();
  await answerAsStaffApp(1, 'good');

  await isHome(page);
  expect(whoIsSignedIn(server)).toEqual(['user']);
});

test('a forgotten password is reset by e-mail, and a page loaded anew starts over', async () => {
  const {server, page} = await openLogin();
  await button(page, 'Forgot your password?').click();
  await hasFocus(page, 'Email');
  await enter(page, 'alice');
  await shows(page, 'Please enter a valid email address.');
  await enter(page, '@vesk.example');
  await shows(page, 'Reset Link Sent');
  expect(server.state.outbox).toMatchObject([{to: 'alice@vesk.example'}]);

  await button(page, 'Return to Log In').click();
  await shows(page, 'Log In to Your Account');
  await page.reload();
  await hasFocus(page, 'Display Name');
});

test('a second server is added by its only sign-on, and the first cannot be added again', async () => {
  const [first, second] = [await startServer(), await startServer()];
  Object.assign(second.state.config, {
    EnableSaml: 'true',
    EnableSignInWithEmail: 'false',
    EnableSignInWithUsername: 'false',
  });
  const page = await visit(first, {as: 'alice'});
  await callApp(page, 'open', 'server', {launchType: 'add-server', isModal: true, isStackRoot: true});

  await hasFocus(page, 'Enter Server URL');
  await enter(page, first.url);
  await enter(page, 'Second');
  await shows(page, 'You are already connected to this server.');
  await field(page, 'Enter Server URL').fill(second.url);
  await button(page, 'Connect').dblclick();
  await chooseAtProvider(page, 'Bob');

  await isHome(page);
  expect([first, second].map(whoIsSignedIn)).toEqual([['user'], ['other']]);
});
