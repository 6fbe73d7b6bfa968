import {drawLandscape} from '@chat_server/pictures/drawings';
import {PHONE} from '@test/browser/browser';
import {eventually} from '@test/eventually';

import {startServer, topButton, visit} from './kit';

test('a reader pages to the fifth picture, zooms it, saves it and finds the post as it was', async () => {
  const server = await startServer();
  const names = ['a.png', 'b.png', 'c.png', 'a%22d.png', 'e.png'];
  server
    .as('bob')
    .post('channel', 'Hills', {file_ids: names.map((name) => server.addFile(name, drawLandscape(300, 200)).id)});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const gallery = page.getByRole('dialog');
  const thumbnail = page.getByRole('button', {name: 'c.png'});
  const expectPlace = (name: string, place: {x?: number; y?: number; width?: number}) =>
    eventually(async () => expect(await gallery.getByRole('img', {name}).boundingBox()).toMatchObject(place));

  await thumbnail.click();
  await expectPlace('c.png', {x: 0, width: 360});
  await page.mouse.move(330, 400);
  await page.mouse.down();
  await page.mouse.move(60, 400, {steps: 8});
  await page.mouse.up();
  await gallery.getByText('4 of 5').waitFor();
  await page.keyboard.press('ArrowRight');
  await expectPlace('e.png', {x: 0, width: 360});
  await page.mouse.move(180, 400);
  await page.mouse.wheel(0, -300);
  await expectPlace('e.png', {x: -180, width: 720});

  const [download] = await Promise.all([
    page.waitForEvent('download'),
    gallery.getByRole('button', {name: 'Download'}).click(),
  ]);
  expect(download.suggestedFilename()).toBe('e.png');

  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowLeft');
  // In a wide window the picture lies between the bars, which are up to 72 points high.
  await page.setViewportSize({width: 1600, height: 800});
  await expectPlace('c.png', {y: 72});
  await page.setViewportSize(PHONE);
  await gallery.getByText('3 of 5').waitFor();
  await page.goBack();
  await gallery.waitFor({state: 'detached'});
  expect(
    await thumbnail
      .locator('img')
      .last()
      .evaluate((picture) => picture.checkVisibility({opacityProperty: true})),
  ).toBe(true);
});

test("a person's picture can be saved, but not an integration's, in whose place that person's would come", async () => {
  const server = await startServer();
  server.configure({EnablePostIconOverride: 'true', EnablePostUsernameOverride: 'true'});
  const props = {from_webhook: 'true', override_username: 'Builds', override_icon_url: '/api/v4/users/alice/image'};
  server.as('bob').post('channel', 'By hand');
  server.addPost({channel_id: 'channel', user_id: 'other', message: 'Built', props});
  const page = await visit(server, {as: 'alice', in: 'channel'});
  for (const [name, offers] of [
    ['Bob Baker', 1],
    ['Builds', 0],
  ] as const) {
    await topButton(page, name).click();
    await page.getByTestId('user_profile.avatar').click();
    const close = page.getByTestId('gallery.header.close.button');
    await close.waitFor();
    expect(await page.getByTestId('gallery.footer.download.button').count()).toBe(offers);
    await close.click();
    await close.waitFor({state: 'detached'});
    await page.keyboard.press('Escape');
    await page.getByTestId('user_profile.avatar').waitFor({state: 'detached'});
  }
});
