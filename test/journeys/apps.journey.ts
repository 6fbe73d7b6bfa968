import {DESK} from '@test/browser/browser';
import {eventually} from '@test/eventually';

import {button, composerOf, field, shown, startServer, topButton, visit, write} from './kit';

test("an app's command completes itself flag by flag, and its rows in the channel's info lead on", async () => {
  const server = await startServer();
  server.state.config.FeatureFlagAppsEnabled = 'true';
  const page = await visit(server, {as: 'alice', in: 'channel'});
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
  await shown(page, 'New task: Buy milk').waitFor();

  await field.pressSequentially('/task clear \n');
  await page.getByText('Only an administrator may remove all tasks.').waitFor();
  await button(page, 'OK').click();
  expect(await field.inputValue()).toBe('/task clear ');

  await button(page, 'Channel actions').click();
  await button(page, 'View info').last().click();
  await button(page, 'Show tasks').click();
  await page.getByText('(Only visible to you)').waitFor();

  const body = {type: 'navigate', navigate_to_url: `${server.url}/team/channels/town-square`};
  server.answerWith(200, 'api/v1/call', {body});
  await button(page, 'Channel actions').click();
  await button(page, 'View info').last().click();
  await button(page, 'Show tasks').click();
  await page.getByPlaceholder('Write to Town Square').waitFor();
});

test('a form scrolls to what is wrong, from its button at the end', async () => {
  const server = await startServer();
  server.state.config.FeatureFlagAppsEnabled = 'true';
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await button(page, 'Channel actions').click();
  await button(page, 'View info').last().click();
  await button(page, 'Plan a meeting').click();
  await button(page, 'Plan it').click();
  const error = await field(page, 'Title').getAttribute('aria-describedby');
  await page.locator(`[id="${error}"]`, {hasText: 'This field is required.'}).waitFor();
  await eventually(async () => expect((await field(page, 'Title').boundingBox())?.y).toBeGreaterThan(0));
});

test('a dialog changes while it is filled in, keeps what a refusal found, and goes on to its next page', async () => {
  const page = await visit(await startServer(), {as: 'alice', in: 'channel', size: DESK});
  await write(page, '/feedback ');
  await field(page, 'What should we know?').and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Hm');
  await page.getByRole('button', {name: /^Topic/}).click();
  await page.getByText('Messages', {exact: true}).click();
  await page.getByRole('button', {name: /^On which screen/}).click();
  await page.getByText('Thread', {exact: true}).click();
  await button(page, 'Next').click();
  await page.getByText('Please say a little more.').waitFor();
  expect(await field(page, 'What should we know?').inputValue()).toBe('Hm');
  await page.getByRole('button', {name: /^On which screen.*Thread/}).waitFor();

  await field(page, 'What should we know?').fill('It is quick');
  await button(page, 'Next').click();
  await page.getByText('One last question').waitFor();
  // A press that came sooner would count as the second half of a double click.
  await page.waitForTimeout(500);
  await button(page, 'Send').click();
  await page.getByText('We have noted: “It is quick”').waitFor();
});

test("an app's button in a post opens its form, whose answers come back to the channel", async () => {
  const server = await startServer();
  server.state.config.FeatureFlagAppsEnabled = 'true';
  const page = await visit(server, {as: 'alice', in: 'channel', size: DESK});
  await write(page, '/task create Buy milk');
  await button(page, 'Done').click();
  await shown(page, 'Well done!').waitFor();
  await button(page, 'Set the priority').click();
  await page.getByText('High', {exact: true}).click();
  await shown(page, 'The priority is now High.').waitFor();

  await button(page, 'Add another').press('Enter');
  await field(page, 'Title').and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Drink it');
  await page.getByRole('button', {name: /^Topics/}).click();
  await page.getByText('Customer care', {exact: true}).click();
  await topButton(page, 'Done').click();
  await page.getByRole('button', {name: /^Topics.*Customer care/}).waitFor();
  await button(page, 'Submit').click();
  await shown(page, 'New task: Drink it').waitFor();
  await page.getByText('About customer care').waitFor();
});
