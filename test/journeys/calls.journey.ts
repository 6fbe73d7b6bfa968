import '@chat_server/calls/media';
import {changeRecording, joinCall} from '@chat_server/state/call';
import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {button, composerOf, shown, startServer, topButton, visit, write} from './kit';

// Records the sounds that play, since only a real browser can tell whether it can read them.
const WATCH_SOUNDS = `
  const play = HTMLMediaElement.prototype.play;
  var sounds = [];
  HTMLMediaElement.prototype.play = function () {
    sounds.push(this);
    return play.call(this);
  };
  1`;

const RINGING = `sounds
  .filter(({src, paused, currentTime}) => /calls_\\w+/.test(src) && !paused && currentTime > 0)
  .map(({src}) => /calls_\\w+/.exec(src)[0])`;

const ringing = (page: Page, sounds: string[]) =>
  eventually(async () => expect(await page.evaluate(RINGING)).toEqual(sounds));

const openSearch = (page: Page) => page.getByTestId('tab_bar.search.tab').click();

test('whoever is called hears it, joins from the conversation, and both hang up', async () => {
  const server = await startServer();
  const {id} = server.addConversation('alice', 'bob');
  const [alice, bob] = [await visit(server, {as: 'alice'}), await visit(server, {as: 'bob'})];
  await bob.evaluate(WATCH_SOUNDS);
  // The browser plays nothing on a page that nobody has touched.
  await bob.mouse.click(195, 600);
  await openSearch(bob);
  const barOf = (page: Page) => page.getByTestId('calls.current_call_bar').filter({visible: true});

  await callApp(alice, 'openChannel', id);
  await button(alice, 'Channel actions').click();
  await button(alice, 'Start call').click();
  await ringing(bob, ['calls_calm']);
  await bob.getByRole('alert').getByRole('button', {name: 'is inviting you to a call'}).click();
  await bob.getByTestId('calls.join_call_banner.open').click();
  await barOf(bob).getByText('~alice').waitFor();
  await ringing(bob, []);

  // The call can still be muted and left from other screens.
  await topButton(bob, 'Back').click();
  await openSearch(bob);
  await topButton(bob, 'Mute').click();
  await topButton(bob, 'Unmute').click();
  await callApp(bob, 'openChannel', id);

  await topButton(bob, 'Mute').click();
  await topButton(bob, 'Unmute').waitFor();
  await barOf(bob).getByRole('button', {name: 'Leave call'}).click();
  await topButton(bob, 'Leave call').click();
  await button(bob, 'Join').waitFor();
  expect(await barOf(bob).count()).toBe(0);

  await button(alice, 'Leave').click();
  await topButton(alice, 'Leave call').click();
  await Promise.all(
    [alice, bob].map((page) => page.getByRole('article', {name: 'Call ended'}).getByText('Call ended').waitFor()),
  );
  expect(server.state.calls.size).toBe(0);
});

test('an alert about a call waits until all sentences are written', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice', in: 'channel'});
  const {call} = joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'played'});
  await button(page, 'Join').click();
  await button(page, 'Unmute').waitFor();

  await composerOf(page).pressSequentially('We begin ');
  changeRecording(server.state, call, {init_at: 1, start_at: 1});
  await page.waitForTimeout(1000);
  await write(page, 'with the plan');
  await page.keyboard.type('and end with a song', {delay: 50});
  await page.keyboard.press('Enter');
  await shown(page, 'We begin with the plan').waitFor();
  await shown(page, 'and end with a song').waitFor();
  await topButton(page, 'Okay').click();
});
