import '@chat_server/calls/media';
import {addCaption, joinCall, shareScreen} from '@chat_server/state/call';
import {callApp, signIn} from '@test/browser/app';
import {PHONE} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {DOUBLE_TAP_DELAY} from '@/utils/functions';
import {delay} from '@/utils/promises';

import {composerOf, shown, startServer, topButton, visit, write} from './kit';

/** Presses the topmost bar, since the screens beneath have one too. */
const openCall = (page: Page) => page.getByTestId('calls.current_call_bar.open').last().click();

test('a host sees and steers all that happens in a call, closes its screen, comes back and ends it', async () => {
  const server = await startServer();
  const {state} = server;
  const sessions = () => Object.values(state.calls.get('channel')?.sessions ?? {});
  const [alice, bob] = [await visit(server, {as: 'alice'}), await visit(server, {as: 'bob'})];
  for (const [index, page] of [alice, bob].entries()) {
    await callApp(page, 'openChannel', 'channel');
    await write(page, index ? '/call join' : '/call start');
    await eventually(() => expect(sessions()).toHaveLength(index + 1));
    await openCall(page);
  }

  await topButton(bob, 'React').click();
  await topButton(bob, 'Raise hand').click();
  await topButton(bob, 'joy').click();
  await topButton(bob, 'Unmute').click();
  await alice.getByTestId('call.screen').getByText('raised a hand').waitFor();
  await alice.getByTestId('call.reaction_stream').waitFor();
  await topButton(alice, 'People').click();
  const row = alice.getByTestId('call_participants.screen').getByTestId('users-list').first();
  await row.getByLabel('Not muted').waitFor();
  await row.click();
  await shown(alice, 'Mute participant').click();
  await topButton(bob, 'Unmute').waitFor();
  await bob.setViewportSize({width: PHONE.height, height: PHONE.width});
  await topButton(bob, 'Unmute').click();
  await topButton(bob, 'Mute').click();
  await topButton(bob, 'Unmute').waitFor();

  const seat = joinCall(state, {channelId: 'channel', userId: 'other', sessionId: 'played'});
  shareScreen(state, seat, true);
  addCaption(state, seat, 'Here is the plan');
  const video = alice.getByTestId('screen-share-container').locator('video');
  await eventually(async () =>
    expect(await video.evaluate((element) => Object(element).videoWidth)).toBeGreaterThan(0),
  );
  await topButton(alice, 'More').click();
  await shown(alice, 'Show live captions').click();
  addCaption(state, seat, 'It is short');
  await alice.getByText('It is short').waitFor();

  // A press right after the last one would count as the second half of a double tap.
  await delay(DOUBLE_TAP_DELAY);
  await topButton(alice, 'More').click();
  await shown(alice, 'Call Thread').click();
  await composerOf(alice, 'thread').waitFor();
  await alice.goBack();
  await topButton(alice, 'Close the call screen').click();
  await composerOf(alice).waitFor();
  expect(sessions()).toHaveLength(3);
  await openCall(alice);
  await topButton(alice, 'Leave').click();
  await shown(alice, 'End call for everyone').click();
  await Promise.all([alice, bob].map((page) => page.getByTestId('call.screen').waitFor({state: 'detached'})));
  await Promise.all([alice, bob].map((page) => composerOf(page).waitFor()));
  expect(state.calls.size).toBe(0);
});

test('a call goes on while another server is on screen, and knows its people there', async () => {
  const [server, other] = [await startServer(), await startServer()];
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await write(page, '/call start');
  await eventually(() => expect(server.state.calls.size).toBe(1));
  server.state.users.get('other')!.first_name = 'Barnaby';
  joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'played'});

  await signIn(page, other.url, 'alice');
  await callApp(page, 'openChannel', 'town-square');
  await composerOf(page).waitFor();
  await openCall(page);
  await page.getByTestId('call.participant.played').click();
  await shown(page, 'View profile').click();
  await page.getByTestId('user_profile.screen').getByText('Barnaby').first().waitFor();
  await page.getByTestId('user_profile_options.send_message.option').click();
  await page.getByPlaceholder('Write to Barnaby').waitFor();
  await page.getByTestId('calls.current_call_bar.leave').last().waitFor();
  expect(Object.keys(server.state.calls.get('channel')?.sessions ?? {})).toHaveLength(2);
});
