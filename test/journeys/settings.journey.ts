import {eventually} from '@test/eventually';

import {startServer, visit} from './kit';

test('a theme holds at once, and a page of choices is saved however it is left', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  const row = (text: string) => page.getByRole('button').filter({hasText: text}).last();
  await page.getByRole('tab', {name: 'Account'}).click();
  await row('Settings').click();
  await row('Display').click();

  await row('Theme').click();
  await page.getByRole('radio', {name: 'Onyx'}).click();
  await page.getByRole('radio', {name: 'Onyx', checked: true}).waitFor();
  await page.goBack();

  await row('Clock Display').click();
  await page.getByRole('radio', {name: '24-hour clock'}).click();
  await page.goBack();
  await row('Clock Display').getByText('24-hour').waitFor();
  await page.goBack();

  await row('Notifications').click();
  await row('Mentions').click();
  await page.getByRole('textbox', {name: 'Enter other keywords'}).fill('red, green');
  await page.getByLabel(/back/i).filter({visible: true}).last().click();
  await eventually(() => expect(server.state.users.require('user').notify_props?.mention_keys).toMatch(/red,green$/));
});
