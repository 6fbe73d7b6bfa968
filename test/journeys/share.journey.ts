import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, field, shown, startServer, stored, visit} from './kit';

const UPLOAD = 'POST /api/v4/files';
const LINK = 'https://example.test/hills';

const fileOf = (filename: string) => ({value: `data:text/plain,${filename}`, filename});
const share = (page: Page, ...items: object[]) => page.evaluate(`testDevice.share.open(${JSON.stringify(items)})`);

test('what another app shares is posted once in the chosen channel, past limits, failures and reloads, and the open one stays', async () => {
  const server = await startServer();
  server.state.config.MaxFileSize = '10';
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await composerOf(page).fill('Half a thought');

  await share(page, {isString: true, value: 'Older'});
  await field(page, 'Enter a message (optional)').waitFor();
  await share(page, {isString: true, value: `${LINK} for Sunday`}, fileOf('map.txt'), fileOf('long film.mkv'));
  await shown(page, LINK).waitFor();
  await page.getByText(/^Each file must be less than/).waitFor();
  await button(page, 'Remove long film.mkv').click();
  await field(page, 'Enter a message (optional)').fill('Our way on Sunday');
  await page.getByTestId('share_extension.channel.option').click();
  await page.keyboard.type('town');
  await page.getByTestId('find_channels.channel_item.town-square').click();
  server.answerWith(500, UPLOAD, {times: 1, message: 'The disk is full.'});
  await button(page, 'Send').dblclick();
  await page.getByText('The disk is full.').waitFor();
  server.answerWith(500, 'POST /api/v4/posts', {times: 1, message: 'Too busy.'});
  await button(page, 'Try Again').click();
  await page.getByText('Too busy.').waitFor();
  await button(page, 'Try Again').click();

  await page
    .getByTestId('toast')
    .getByText(/^Posted in /)
    .waitFor();
  await button(page, 'Try Again').waitFor({state: 'detached'});
  const posted = () => server.state.postsInChannel.of('town-square');
  await eventually(() => expect(posted().map(({message}) => message)).toEqual([`Our way on Sunday\n\n${LINK}`]));
  expect(server.state.files.all().map(({bytes}) => bytes.toString())).toEqual(['map.txt']);
  expect(await composerOf(page).inputValue()).toBe('Half a thought');

  server.answerWith(500, UPLOAD, {times: 1, message: 'The disk is full.'});
  await share(page, {isString: true, value: 'The way back'}, fileOf('back.txt'));
  await button(page, 'Send').click();
  await page.getByText('The disk is full.').waitFor();
  await stored(page, 'The way back');
  await page.reload();
  await button(page, 'Message not sent').click();
  const finishUpload = server.stall(UPLOAD);
  await page.getByTestId('post.failed.retry').click();
  await page.getByRole('article').getByRole('progressbar').waitFor();
  finishUpload();
  const inChannel = () => server.state.postsInChannel.of('channel');
  await eventually(() => expect(inChannel().map(({message}) => message)).toEqual(['The way back']));
  expect(server.state.files.all().map(({info}) => info.name)).toEqual(['map.txt', 'back.txt']);

  await share(page, {value: '/documents/databases/app.db', filename: 'app.db'});
  await shown(page, 'This cannot be shared').waitFor();
  await page.keyboard.press('Escape');
  await composerOf(page).click();

  for (const text of ['Left unfinished', 'Newer']) {
    await page.goto(`${server.url}/share?text=${text}`);
    await eventually(async () => expect(await field(page, 'Enter a message (optional)').inputValue()).toBe(text));
  }
  await field(page, 'Enter a message (optional)').fill('Newer, and typed');
  await page.getByTestId('share_extension.channel.option').click();
  await page.keyboard.type('town');
  await page.getByTestId('find_channels.channel_item.town-square').click();
  await page.reload();
  await field(page, 'Enter a message (optional)').waitFor();
  await page.getByTestId('share_extension.channel.option').getByText('Town Square').waitFor();
  expect(await field(page, 'Enter a message (optional)').inputValue()).toBe('Newer, and typed');
});
