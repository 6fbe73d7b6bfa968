import {savePreferences} from '@chat_server/state/preference';
import {eventually} from '@test/eventually';
import type {Locator} from 'playwright-core';

import {THEMES} from '@/constants/themes';

import {button, shown, startServer, visit} from './kit';

test('choices hold before the answer, and a page of them is saved however it is left', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  const row = (text: string) => page.getByRole('button').filter({hasText: text}).last();
  await page.getByRole('tab', {name: 'Account'}).click();
  await row('Settings').click();
  await row('Display').click();

  const release = server.stall(/^PUT .*preferences/);
  await row('Theme').click();
  await page.getByRole('radio', {name: 'Onyx'}).click();
  await page.getByRole('radio', {name: 'Onyx', checked: true}).waitFor();
  await page.goBack();

  await row('Clock Display').click();
  await page.getByRole('radio', {name: '24-hour clock'}).click();
  await page.goBack();
  await row('Clock Display').getByText('24-hour').waitFor();

  // What this switch makes the app fetch anew must not lead the user away.
  await row('Collapsed Reply Threads').click();
  await page.getByRole('switch').click();
  await page.goBack();
  await row('Collapsed Reply Threads').getByText('Off').waitFor();
  release();
  await page.goBack();

  await row('Notifications').click();
  await row('Mentions').click();
  await page.getByRole('textbox', {name: 'Enter other keywords'}).fill('red, green');
  await page.getByLabel(/back/i).filter({visible: true}).last().click();
  await eventually(() => expect(server.state.users.require('user').notify_props?.mention_keys).toMatch(/red,green$/));

  // The system is light, but the page and its dialogs follow the theme, also while the app starts.
  const colorOf = (part: Locator) => part.evaluate((element) => getComputedStyle(element).backgroundColor);
  await page.reload();
  expect(await colorOf(page.locator('#splash'))).toBe('rgb(0, 31, 63)');
  await page.getByRole('tab', {name: 'Account'}).click();
  await row('Log out').click();
  expect(await colorOf(page.getByRole('alertdialog'))).toBe('rgb(18, 48, 79)');
});

test('no colour from a server or a message adds a rule of its own to the page', async () => {
  const server = await startServer();
  const [alice] = server.state.users.all();
  const colorOf = (origin: string) => `var(--x);html &{--from-${origin}:1}`;
  const theme = Object.fromEntries(Object.keys(THEMES.vesk).map((field) => [field, colorOf('theme')]));
  savePreferences(server.state, alice.id, [{category: 'theme', name: '', value: JSON.stringify(theme)}]);
  Object.assign(server.state.config, {
    EnableBanner: 'true',
    BannerText: 'Welcome',
    BannerColor: colorOf('banner'),
    BannerTextColor: colorOf('banner-text'),
  });
  const banner_info = {enabled: true, text: 'Mind the gap', background_color: colorOf('channel')};
  const channel = server.addChannel({name: 'garden', display_name: 'Garden', banner_info});
  const actions = [{id: 'a', type: 'button', name: 'Press me', style: colorOf('button')}];
  const attachments = [{color: colorOf('attachment'), text: 'A box', actions}];
  server.addPost({channel_id: channel.id, props: {attachments}});

  const page = await visit(server, {as: 'alice'});
  await shown(page, 'Welcome').waitFor();
  await button(page, 'Garden').click();
  await shown(page, 'Mind the gap').waitFor();
  await shown(page, 'Press me').waitFor();

  const rules = await page.evaluate<string>(
    "[...document.styleSheets].flatMap(({cssRules}) => [...cssRules].map(({cssText}) => cssText)).join('')",
  );
  expect(rules.match(/--from-[\w-]+/g)).toBeNull();
});
