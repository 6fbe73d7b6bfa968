import type {ChatServer} from '@chat_server/server';
import {callApp} from '@test/browser/app';
import {TABLET} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, field, startServer, visit} from './kit';

/** Sooner than letters are given up that wait for a channel in vain. */
const SOON = {pauseMs: 100, times: 50};

const confirm = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', {name}).click();

async function startNamed(name: string) {
  const server = await startServer();
  server.state.config.SiteName = name;
  const channel = server.addChannel({name: 'garden', display_name: `${name} garden`});
  return {server, channelId: channel.id, mention: () => server.as('bob').post(channel.id, `Come to ${name}, @alice`)};
}

async function logIn(page: Page) {
  await field(page, 'Email or Username').fill('alice');
  await field(page, 'Password').fill('practice');
  await page.keyboard.press('Enter');
}

async function addServer(page: Page, server: ChatServer, name: string) {
  await button(page, 'Your servers').click();
  await button(page, 'Add a server').click();
  await field(page, 'Enter Server URL').fill(server.url);
  await field(page, 'Display Name').fill(name);
  await page.keyboard.press('Enter');
  await logIn(page);
  await button(page, `${name} garden`).waitFor();
}

async function dragLeft(page: Page, name: string) {
  await button(page, name).hover();
  const {x = 0, y = 0} = (await button(page, name).boundingBox()) ?? {};
  await page.mouse.move(x + 250, y + 30);
  await page.mouse.down();
  await page.mouse.move(x + 50, y + 30, {steps: 10});
  await page.mouse.up();
}

test('a second server is added and tells of its mentions, and signing out of one leaves the other alone', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice'});
  await button(page, 'North garden').click();
  await composerOf(page).waitFor();
  await page.keyboard.press('Escape');
  await addServer(page, south.server, 'South');

  north.mention();
  await button(page, 'Your servers, 1 new').click();
  await button(page, 'North, 1 new').click();
  // A narrow window shows no channel yet that would wait for letters, so the keys stay free.
  await page.keyboard.type('x');
  await button(page, 'North garden, 1 new').waitFor();
  await eventually(async () => {
    await page.keyboard.press('Tab');
    expect(await page.locator('[role="button"]:focus, button:focus').count()).toBe(1);
  }, SOON);

  south.mention();
  south.mention();
  await page.getByRole('tab', {name: 'Saved Messages'}).click();
  await page.getByTestId('tab_bar.home.badge').getByText('3').waitFor();
  await page.getByRole('tab', {name: 'Home'}).click();
  await button(page, 'North garden, 1 new').click();
  await page.getByTestId('other_mentions.badge').getByText('2').waitFor();
  await page.keyboard.press('Escape');

  await button(page, 'Your servers, 2 new').click();
  await dragLeft(page, 'South, 2 new');
  await button(page, 'Log out').click();
  await confirm(page, 'Log out');
  await button(page, 'South, logged out').waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Your servers').waitFor();
  expect([north.server.state.sessions.size, south.server.state.sessions.size]).toEqual([1, 0]);

  north.mention();
  await button(page, 'North garden, 1 new').waitFor();
});

test('what is typed right after another server was chosen waits for the channel that it shows', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice', size: TABLET});
  await button(page, 'North garden').click();
  await composerOf(page).waitFor();
  await addServer(page, south.server, 'South');
  await button(page, 'South garden').click();
  await composerOf(page).waitFor();

  await button(page, 'Your servers').click();
  await button(page, 'North').click();
  await page.keyboard.type('Hello to all', {delay: 30});
  await eventually(async () => expect(await page.getByPlaceholder('North garden').inputValue()).toBe('Hello to all'));
});

test('a window that grows shows a channel beside the list, also on a server that was only used in a narrow one', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  [north, south].forEach(({server}) => server.configure({CollapsedThreads: 'disabled'}));
  const page = await visit(north.server, {as: 'alice'});
  await addServer(page, south.server, 'South');
  await page.setViewportSize(TABLET);
  await composerOf(page).waitFor();
  await button(page, 'Your servers').click();
  await button(page, 'North').click();
  await button(page, 'North garden').waitFor();
  await composerOf(page).waitFor();
});

test('another server shows what was written in its open channel while the page was closed', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const bob = south.server.as('bob');
  const page = await visit(north.server, {as: 'alice', size: TABLET});
  await addServer(page, south.server, 'South');
  await button(page, 'South garden').click();
  await composerOf(page).waitFor();
  // A channel with fewer messages would fetch the newest ones anyway.
  for (let number = 1; number <= 60; number++) {
    bob.post(south.channelId, `Number ${number}`);
  }
  await page.getByText('Number 60').waitFor();
  await button(page, 'Your servers').click();
  await button(page, 'North').click();
  await button(page, 'North garden').waitFor();

  await page.goto('about:blank');
  bob.post(south.channelId, 'Gone by train');
  // The channel was read on another device. So the badge shows only the mention, and that the server has synchronised.
  south.server.as('alice').request('POST', '/api/v4/channels/members/me/view', {channel_id: south.channelId});
  bob.post('channel', 'Where are you, @alice?');
  await page.goto(north.server.url);
  await button(page, 'Your servers, 1 new').click();
  await button(page, 'South, 1 new').click();
  await page.getByText('Gone by train').waitFor();
});

test('a server whose stored data cannot be read says so, and can still be logged out of', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice'});
  await addServer(page, south.server, 'South');
  await callApp(page, 'raiseDataVersion');
  await page.reload();

  await button(page, 'North garden').waitFor();
  await button(page, 'Your servers').click();
  await page.getByText('This server cannot be opened').waitFor();
  await dragLeft(page, 'South');
  await button(page, 'Log out').click();
  await confirm(page, 'Log out');
  await button(page, 'South, logged out').waitFor();
  expect(south.server.state.sessions.size).toBe(0);
});

test('by keyboard the user leaves the shown server, comes back to it, and removes the other', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice'});
  await addServer(page, south.server, 'South');

  async function chooseAction(name: string, place: number) {
    await button(page, 'Your servers').press('Enter');
    await button(page, `Actions for ${name}`).press('Enter');
    for (let step = 0; step < place; step++) {
      await page.keyboard.press('Tab');
    }
    await page.keyboard.press('Enter');
  }

  await chooseAction('South', 3);
  await confirm(page, 'Log out');
  await button(page, 'North garden').waitFor();

  await chooseAction('South', 3);
  await logIn(page);
  await button(page, 'South garden').waitFor();

  await chooseAction('North', 2);
  await confirm(page, 'Remove');
  await eventually(() => expect(north.server.state.sessions.size).toBe(0));
  await button(page, 'Your servers').click();
  await button(page, 'South').waitFor();
  await button(page, 'Actions for North').waitFor({state: 'detached'});
});

test('somebody without a team finds one behind a page of archived ones, is refused once, and joins another', async () => {
  const server = await startServer();
  const open = {members: ['other']};
  server.addTeam({...open, name: 'annex', display_name: 'Annex'});
  for (let number = 0; number < 70; number++) {
    server.addTeam({...open, name: `archive${number}`, display_name: `Archive ${number}`, delete_at: 1});
  }
  server.addTeam({...open, name: 'yard', display_name: 'Yard'});
  server.addTeam({...open, name: 'zoo', display_name: 'Zoo'});
  server.addUser({username: 'carol', teamIds: []});
  const page = await visit(server, {as: 'carol'});
  const team = (name: string) => page.getByTestId('team_list.flat_list').getByText(name, {exact: true});
  const currentTeam = (name: string) => page.getByTestId('channel_list_header.team_menu').getByText(name);

  server.answerWith(403, /POST .*\/teams\/.*\/members/, {times: 1});
  await team('Yard').click();
  await page.getByText('Error joining a team').waitFor();
  await confirm(page, 'OK');
  await team('Yard').click();

  await currentTeam('Yard').click();
  await button(page, 'Join Another Team').click();
  await team('Zoo').waitFor();
  expect(await team('Yard').count()).toBe(0);
  await team('Zoo').click();
  await currentTeam('Zoo').waitFor();
});

test('what somebody types while their session ends reaches no other server', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice'});
  // Opening the channel here makes its composer show at once on the wide screen.
  await button(page, 'North garden').click();
  await composerOf(page).waitFor();
  await page.keyboard.press('Escape');
  await addServer(page, south.server, 'South');
  await page.setViewportSize(TABLET);
  await button(page, 'South garden').click();
  await composerOf(page).click();

  // The app asks for the user whom it does not know yet, and the refusal ends the session.
  south.server.answerWith(401);
  south.server.addUser({id: 'newcomer', username: 'newcomer'});
  south.server.as('newcomer').post('channel', 'Hello');
  await page.keyboard.type('This is only for the people in the south. ', {delay: 60});
  await page.getByRole('alertdialog').getByText('Session Expired').waitFor();
  await page.keyboard.type('And this too.', {delay: 60});
  await page.keyboard.press('Enter');
  await page.getByText('North garden').first().waitFor({state: 'attached'});
  await page.keyboard.type('Still the same.', {delay: 60});
  await page.keyboard.press('Enter');
  expect(await composerOf(page).inputValue()).toBe('');
  expect(north.server.requests.filter((request) => /POST .*\/posts$/.test(request))).toEqual([]);
});

test('accepted terms of service leave, though the list of servers was opened while the answer was late', async () => {
  const server = await startServer();
  server.state.termsOfService.save({id: 'terms', text: 'Be kind.'});
  Object.assign(server.state.config, {EnableCustomTermsOfService: 'true', CustomTermsOfServiceId: 'terms'});
  const page = await visit(server, {as: 'alice'});
  const release = server.stall(/^POST .*\/terms_of_service/);
  await button(page, 'Accept').click();
  await button(page, 'Your servers').click();
  await button(page, 'Add a server').waitFor();
  const answer = page.waitForResponse(/terms_of_service/);
  release();
  await answer;
  await page.waitForTimeout(500);
  await page.keyboard.press('Escape');
  await page.getByText('Terms of Service').waitFor({state: 'detached'});
});

test('a link to a message on another server shows that message', async () => {
  const north = await startNamed('North');
  const south = await startNamed('South');
  const page = await visit(north.server, {as: 'alice'});
  await addServer(page, south.server, 'South');
  const {id} = north.server.as('bob').post(north.channelId, 'Meet me here');
  south.server.as('bob').post(south.channelId, `${north.server.url}/team/pl/${id}`);
  await button(page, 'South garden, unread').click();
  await page.getByText(`/pl/${id}`).click();
  await page.getByRole('dialog', {name: 'North garden'}).getByText('Meet me here').waitFor();
});
