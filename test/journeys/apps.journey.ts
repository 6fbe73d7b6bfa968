import {callApp} from '@test/browser/app';

import {button, composerOf, startServer, visit} from './kit';

test("an app's command completes itself flag by flag, and its rows stand in the channel's info", async () => {
  const server = await startServer();
  server.state.config.FeatureFlagAppsEnabled = 'true';
  const page = await visit(server, {as: 'alice'});
  await callApp(page, 'openChannel', 'channel');
  const field = composerOf(page);
  const take = async (typed: string, name: RegExp) => {
    await field.pressSequentially(typed);
    await page.getByRole('option', {name, selected: true}).waitFor();
    await page.keyboard.press('Enter');
  };

  await take('/ta', /^task/);
  await take('cr', /^create/);
  await take('--as', /--assignee/);
  await take('bo', /bob/);
  expect(await field.inputValue()).toBe('/task create --assignee @bob ');
  await field.pressSequentially('Buy milk\n');
  await page.getByText('New task: Buy milk').waitFor();

  await field.pressSequentially('/task clear \n');
  await page.getByText('Only an administrator may remove all tasks.').waitFor();
  await button(page, 'OK').click();
  expect(await field.inputValue()).toBe('/task clear ');

  await button(page, 'Channel actions').click();
  await button(page, 'View info').last().click();
  await button(page, 'Show tasks').click();
  await page.getByText('(Only visible to you)').waitFor();
});
