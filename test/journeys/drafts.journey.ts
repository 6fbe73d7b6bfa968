import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';

import {composerOf, startServer, visit} from './kit';

test('an urgent message is scheduled, moved and sent early, and a draft is sent from the list', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  const field = composerOf(page);
  const button = (name: string | RegExp) => page.getByRole('button', {name, exact: true}).filter({visible: true});
  const answer = (name: string) => page.getByRole('alertdialog').getByRole('button', {name}).click();
  await callApp(page, 'openChannel', 'channel');

  await field.fill('Doors close at six');
  await button('Message priority').click();
  await page.getByRole('radio', {name: 'Urgent'}).click();
  await button('Apply').click();
  await button('Send').click({button: 'right'});
  await page
    .getByText(/ at 9:00/)
    .first()
    .click();
  await button('Schedule Draft').click();
  await page.getByTestId('scheduled_post_options.screen').waitFor({state: 'detached'});
  await field.fill('For @Bob Baker: half a thought');
  await button('See all.').click();

  await button(/^Actions for/).click();
  await button('Reschedule').click();
  await page.getByLabel('Select Date').and(page.locator('input')).fill('2099-01-15');
  await button('Select Time').click();
  await page.getByLabel('Select Time').and(page.locator('input')).fill('16:14');
  await button('Save').click();
  await page
    .getByTestId('scheduled_post')
    .getByText(/2099.*4:14/)
    .waitFor();

  await page.getByTestId('scheduled_post').click({delay: 800});
  await button('Send').click();
  await answer('Send');
  await page.getByText('No scheduled drafts at the moment').waitFor();

  await page.getByRole('tab', {name: 'Drafts'}).click();
  for (const text of ['@Bob Baker', 'For @Bob Baker: half a thought']) {
    await page.getByTestId('draft_post').getByText(text, {exact: true}).waitFor();
  }
  await button(/^Actions for/).click();
  await button('Send draft').click();
  await answer('Send');
  await page.getByText('No drafts at the moment').waitFor();

  await eventually(() =>
    expect(server.state.posts.all().filter(({type}) => !type)).toMatchObject([
      {message: 'Doors close at six', metadata: {priority: {priority: 'urgent'}}},
      {message: 'For @bob: half a thought'},
    ]),
  );
  expect(server.state.scheduledPosts.all()).toEqual([]);
});
