import {DESK, slowDown} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, field, onServer, startServer, visit} from './kit';

const person = (page: Page, name: string) => page.getByRole('checkbox', {name});
const composer = (page: Page, to: RegExp) => page.getByPlaceholder(to).filter({visible: true});

test('the keyboard alone finds a channel and joins it, also after a refusal', async () => {
  const server = await startServer();
  server.addChannel({name: 'garden', display_name: 'Garden'});
  const garage = server.addChannel({name: 'garage', display_name: 'Garage', members: ['bob']});
  const page = await visit(server, {as: 'alice'});
  await button(page, 'Garden').waitFor();

  await page.keyboard.press('Control+k');
  await page.getByRole('heading', {name: 'Recent'}).waitFor();
  await page.keyboard.type('gar');
  await page.getByRole('option', {name: 'Garage'}).waitFor();
  server.answerWith(403, `POST /api/v4/channels/${garage.id}/members`, {times: 1});
  await page.keyboard.press('ArrowDown');
  // A screen reader names the row that the field points to.
  const marked = await page.getByRole('option', {name: 'Garage', selected: true}).getAttribute('id');
  await page.locator(`:focus[aria-activedescendant="${marked}"]`).waitFor();
  await page.keyboard.press('Enter');
  await page.getByText("We couldn't join the channel Garage.").waitFor();
  await button(page, 'OK').click();

  await page.getByRole('searchbox').press('Enter');
  await composer(page, /Garage/).waitFor();
});

test('channels can be opened by keyboard one right after the other, and Enter alone goes back', async () => {
  const server = await startServer();
  server.addUser({username: 'zora'});
  server.addConversation('alice', 'zora');
  server.addConversation('alice', 'bob', 'zora');
  const page = await visit(server, {as: 'alice', size: DESK});
  const find = async (name: string, shownName = name) => {
    await page.keyboard.press('Control+k');
    await page.keyboard.type(name, {delay: 50});
    await page.keyboard.press('Enter');
    await page.getByTestId('find_channels.screen').waitFor({state: 'detached'});
    await page.getByRole('heading', {name: shownName, level: 1, exact: true}).first().waitFor();
  };
  await find('Channel');
  await find('Town Square');
  await find('Channel');
  await find('', 'Town Square');
  await find('zora');
  await find('zora');
  expect(onServer(server)).toEqual([]);
});

test('a name, Enter and a sentence can be typed in one go, however busy the device is', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', size: DESK});
  const session = await page.context().newCDPSession(page);
  await slowDown(page, 6);
  for (const name of ['Channel', 'Town Square', 'Channel']) {
    // A Russian keyboard has a letter of its own on the key.
    await session.send('Input.dispatchKeyEvent', {type: 'rawKeyDown', modifiers: 2, key: 'л', code: 'KeyK'});
    await page.getByRole('searchbox').waitFor();
    await page.keyboard.type(name);
    await page.keyboard.press('Enter');
    await page.keyboard.type(`Hello, ${name}`);
    const field = page.getByPlaceholder(`Write to ${name}`);
    await eventually(async () => expect(await field.inputValue()).toBe(`Hello, ${name}`), {pauseMs: 100, times: 100});
    await field.fill('');
  }
});

test('a name that is typed at once reaches the field of the page that opens', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: DESK, in: 'channel'});
  await page.keyboard.press('Control+k');
  await button(page, 'New Channel').click();
  await page.keyboard.type('Garden', {delay: 60});
  await eventually(async () => expect(await field(page, 'Name').inputValue()).toBe('Garden'));
  expect(await composer(page, /Channel/).inputValue()).toBe('');
});

test('Enter and a sentence also wait for a person whom only the server knows', async () => {
  const server = await startServer();
  server.addUser({username: 'zora'});
  const page = await visit(server, {as: 'alice', size: DESK});
  const release = server.stall('POST /api/v4/users/search');
  await page.keyboard.press('Control+k');
  await page.keyboard.type('zora');
  await page.getByTestId('find_channels.screen').getByLabel('Loading').first().waitFor();
  await page.waitForTimeout(500);
  await page.keyboard.press('Enter');
  await page.keyboard.type('Hello, ');
  release();
  await page.keyboard.type('how are you?', {delay: 50});
  const field = page.getByPlaceholder('Write to zora');
  await eventually(async () => expect(await field.inputValue()).toBe('Hello, how are you?'), {pauseMs: 100, times: 50});
});

test('a search by a name that is typed as a whole needs no second Enter', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Tulips are out');
  const page = await visit(server, {as: 'alice'});
  await page.getByRole('tab', {name: 'Search'}).click();
  for (const term of ['tulips from:bob', 'tulips in:channel']) {
    await page.getByRole('searchbox').fill(term);
    await page.getByRole('option').first().waitFor();
    await page.getByRole('searchbox').press('Enter');
    await page.getByTestId('search.post_list').getByText('1 search result').waitFor();
    await button(page, 'Clear search').click();
  }
});

test('a person beyond the first page is found, and stays picked when the conversation cannot be made', async () => {
  const server = await startServer();
  server.addMany({users: 150});
  server.addUser({username: 'zora', first_name: 'Zora', last_name: 'Quist'});
  const page = await visit(server, {as: 'alice'});
  await page.keyboard.press('Control+k');
  await button(page, 'Open a DM').click();
  await person(page, 'bob').waitFor();

  await page.getByRole('searchbox').fill('quis');
  await person(page, 'zora').click();
  await person(page, 'bob').waitFor();
  const lift = server.drop('POST /api/v4/channels/direct');
  await button(page, 'Start Conversation').click();
  await page.getByText("We couldn't open a direct message with Zora Quist.").waitFor();
  await button(page, 'OK').click();

  lift();
  await button(page, 'Start Conversation').click();
  await composer(page, /Zora/).waitFor();
});

test('a search that found nothing is made again in the team to which the user goes', async () => {
  const server = await startServer();
  server.addTeam({id: 'second', name: 'second', display_name: 'Second'});
  const garden = server.addChannel({team_id: 'second', name: 'garden', display_name: 'Garden'});
  server.as('bob').post(garden.id, 'Tulips are out');
  const page = await visit(server, {as: 'alice'});
  const search = page.getByTestId('search_messages.screen');
  await button(page, 'Team').first().click();
  await page.getByRole('tab', {name: 'Search'}).click();
  await search.getByRole('searchbox').fill('tulips');
  await page.keyboard.press('Enter');
  await search.getByText('0 search results').waitFor();

  await page.getByRole('tab', {name: 'Home'}).click();
  await page.getByRole('button', {name: /^Second/}).click();
  await page.getByRole('tab', {name: 'Search'}).click();
  await search.getByText('are out').waitFor();
});

test('a mention shows at the next visit of its tab, is saved there, and leads to its channel', async () => {
  const server = await startServer();
  const garden = server.addChannel({name: 'garden', display_name: 'Garden'});
  const page = await visit(server, {as: 'alice'});
  const mentions = page.getByTestId('mentions.post_list');
  const saved = page.getByTestId('saved_messages.post_list');
  await page.getByRole('tab', {name: 'Mentions'}).click();
  await mentions.getByText('No Mentions yet').waitFor();
  await page.getByRole('tab', {name: 'Saved Messages'}).click();
  await saved.getByText('No saved messages yet').waitFor();

  server.as('bob').post(garden.id, 'Tulips for @alice');
  await page.getByRole('tab', {name: 'Mentions'}).click();
  await mentions.getByText('Tulips for').click({button: 'right', position: {x: 5, y: 5}});
  await button(page, 'Save').click();
  await mentions.getByText('Saved', {exact: true}).waitFor();

  await page.getByRole('tab', {name: 'Saved Messages'}).click();
  await saved.getByRole('button', {name: 'Garden'}).click();
  await composer(page, /Garden/).waitFor();
});

test('a list that the server fails to give is not shown as empty, and comes at the second try', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Tulips are out');
  const page = await visit(server, {as: 'alice'});
  async function failsOnce(request: string, ask: () => Promise<void>) {
    const lift = server.answerWith(500, request);
    await ask();
    await button(page, 'Retry').waitFor();
    lift();
    await button(page, 'Retry').click();
  }

  await button(page, 'Find channels...').click();
  await failsOnce('GET /api/v4/users?', () => button(page, 'Open a DM').click());
  await person(page, 'bob').waitFor();
  await button(page, 'Close').click();

  await page.getByRole('tab', {name: 'Search'}).click();
  await page.getByRole('searchbox').fill('tulips');
  await failsOnce('/posts/search', () => page.keyboard.press('Enter'));
  await page.getByText('are out').waitFor();
});

test('whoever looks through the results of a search keeps their place while new ones come', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  Array.from({length: 40}, (_, number) => bob.post('channel', `Tulip ${number}.`));
  const page = await visit(server, {as: 'alice'});
  const results = page.getByTestId('search.post_list');
  await page.getByRole('tab', {name: 'Search'}).click();
  await page.getByRole('searchbox').fill('tulip');
  await page.keyboard.press('Enter');
  await results.getByText('40 search results').hover();
  const old = results.getByRole('article', {name: /Tulip 5\./});
  while (!(await old.isVisible())) {
    await page.mouse.wheel(0, 1000);
  }
  await old.scrollIntoViewIfNeeded();
  const place = await old.boundingBox();
  await old.click();
  await page.getByTestId('permalink.screen').getByText('Tulip 5.').waitFor();

  bob.post('channel', 'Tulip 40.');
  await page.keyboard.press('Escape');
  await results.getByText('41 search results').waitFor({state: 'attached'});
  expect(await old.boundingBox()).toEqual(place);
});

test('a message that was found opens without a network, and has its neighbours once that is back', async () => {
  const server = await startServer();
  const bob = server.as('bob');
  const garden = server.addChannel({name: 'garden', display_name: 'Garden', members: ['alice', 'bob']});
  ['What blooms?', 'Tulips', 'And roses'].forEach((message) => bob.post(garden.id, message));
  const page = await visit(server, {as: 'alice'});
  await page.getByRole('tab', {name: 'Search'}).click();
  await page.getByRole('searchbox').fill('tulips');
  await page.keyboard.press('Enter');
  const found = page.getByTestId('search.post_list').getByText('Tulips');
  await found.waitFor();

  await page.context().setOffline(true);
  server.dropSockets();
  await found.click();
  const card = page.getByRole('dialog', {name: 'Garden'});
  const message = card.getByRole('article', {name: /Tulips/});
  await message.focus();
  await card.getByText("Couldn't load this list").waitFor();
  await page.context().setOffline(false);
  await card.getByText('And roses').waitFor();
  await card.getByText('What blooms?').waitFor();
  expect(await message.evaluate((element) => element === document.activeElement)).toBe(true);
  await card.getByText("Couldn't load this list").waitFor({state: 'detached'});
});
