import {callApp} from '@test/browser/app';
import {TABLET} from '@test/browser/browser';

import {startServer, visit} from './kit';

test('with a mouse: writing starts at once, typing moves nothing, text can be selected, a menu picked', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  const options = ['Rice', 'Noodles'].map((text) => ({text, value: text}));
  bob.post('channel', '', {props: {attachments: [{actions: [{id: 'dish', type: 'select', name: 'Dish', options}]}]}});
  bob.post('channel', 'A sentence worth copying');
  const page = await visit(server, {as: 'alice', size: TABLET});
  const warnings: string[] = [];
  page.on('console', (line) => /touch end/.test(line.text()) && warnings.push(line.text()));
  await callApp(page, 'openChannel', 'channel');
  const sentence = page.getByText('A sentence worth copying');
  const focusedField = page.locator('textarea:focus');
  await focusedField.waitFor();

  const place = await sentence.boundingBox();
  bob.type('channel');
  await page.getByText(/is typing/).waitFor();
  await page.waitForTimeout(400);
  expect(await sentence.boundingBox()).toEqual(place);

  await sentence.click({button: 'right'});
  await page.getByRole('button', {name: 'Copy Text'}).waitFor();
  await page.keyboard.press('Escape');
  await focusedField.waitFor();
  expect(warnings).toEqual([]);

  await sentence.hover({position: {x: 1, y: 10}});
  await page.mouse.down();
  await page.waitForTimeout(500);
  await page.mouse.move(TABLET.width - 100, (place?.y ?? 0) + 10, {steps: 5});
  await page.mouse.up();
  expect(await page.evaluate('String(getSelection())')).toContain('sentence worth copying');

  await page.getByRole('button', {name: 'Dish'}).click();
  await page.getByRole('button', {name: 'Noodles'}).click();
  expect((await server.waitForRequest('/actions/dish')).body).toMatchObject({selected_option: 'Noodles'});
});
