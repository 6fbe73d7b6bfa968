/*
 * Plays through the account and profile screens in a real browser against a simulated server. Each
 * test starts its own server, signs alice in, and acts by clicks and keys; what the page shows and
 * what the server has stored are both checked. Whatever arrives late is awaited by a locator or by
 * repeated expectations.
 */
import {TABLET} from '@test/browser/browser';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {DOUBLE_TAP_DELAY} from '@/utils/functions';
import {delay} from '@/utils/promises';

import {composerOf, shown, startServer, topButton, visit} from './kit';

/**
 * Without `exact`, a name would also match as part of a longer one.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', {name, exact: true});

test('a profile opens from a name, and mentions or writes to that person', async () => {
  const server = await startServer();
  server.as('bob').post('channel', 'Good morning');
  const page = await visit(server, {as: 'alice', in: 'channel'});
  await topButton(page, 'Bob Baker').click();
  await topButton(page, 'Mention').click();
  const composer = composerOf(page);
  await eventually(async () => expect(await composer.inputValue()).toBe('@Bob Baker '));
  // Counting does not wait, so the suggestions get half a second in which they could wrongly open.
  await page.waitForTimeout(500);
  expect(await page.getByTestId('autocomplete').count()).toBe(0);
  await page.keyboard.press('Enter');
  // The composer shows the full name, but the server has to receive the username.
  await eventually(() => expect(server.state.posts.all().at(-1)?.message.trim()).toBe('@bob'));

  await page.getByRole('link', {name: '@Bob Baker'}).click();
  await topButton(page, 'Send a message').click();
  await page.getByPlaceholder('Write to Bob Baker').waitFor();
});

test('beside the account, a status is typed after the old one, and Escape leaves the editor before the account', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: TABLET, in: 'channel'});
  await page.getByRole('tab', {name: 'Account'}).click();
  const status = page.getByTestId('account.custom_status.option');
  await status.click();
  await page.keyboard.type('At lunch');
  await page.keyboard.press('Enter');
  await field(page, 'Set a custom status').waitFor({state: 'detached'});
  // A press right after the last one would count as the second half of a double tap.
  await delay(DOUBLE_TAP_DELAY);
  await status.getByText('At lunch').click();
  // Typed without moving the caret, so the text lands after "At lunch" only if the editor opens
  // with the caret at the end.
  await page.keyboard.type(' until one');
  await eventually(async () =>
    expect(await field(page, 'Set a custom status').inputValue()).toBe('At lunch until one'),
  );
  await page.keyboard.press('Escape');
  await field(page, 'Set a custom status').waitFor({state: 'detached'});
  // Typed after the editor has closed. These keys must reach neither the status, which is still
  // the old one, nor the composer, which is checked to be empty at the end.
  await page.keyboard.type("o'clock");
  await shown(page, 'At lunch').waitFor();
  await page.getByRole('tab', {name: 'Home'}).click();
  expect(await composerOf(page).inputValue()).toBe('');
});

test('by keys an editor of the account is entered as it opens, and its own option is returned to', async () => {
  const page = await visit(await startServer(), {as: 'alice', size: TABLET});
  await page.getByRole('tab', {name: 'Account'}).click();
  const option = page.getByTestId('account.custom_status.option');
  for (const leave of ['Escape', 'Enter']) {
    await option.press('Enter');
    await field(page, 'Set a custom status').waitFor();
    // Focus moves to another option first. That shows that closing the editor returns to the
    // option that opened it, and not to whatever had focus last.
    await page.getByTestId('account.logout.option').focus();
    await field(page, 'Set a custom status').press(leave);
    await field(page, 'Set a custom status').waitFor({state: 'detached'});
    await eventually(async () => expect(await option.evaluate((each) => each === document.activeElement)).toBe(true));
    // The next round presses the same option again, which would be taken for a double tap if it
    // came too soon.
    await delay(DOUBLE_TAP_DELAY);
  }
  await page.getByRole('button', {name: 'Your Profile'}).press('Enter');
  // Waits until the field itself has the focus, without a click that would give it.
  await field(page, 'First Name').and(page.locator(':focus')).waitFor();
});

test('the account sets presence, status and profile, loses nothing to a refusal, and signs out', async () => {
  const server = await startServer();
  const times = {create_at: 1, update_at: 1, delete_at: 0};
  // Saved before alice signs in. Its id is the key under which the server later keeps her value.
  server.state.profileFields.save({
    id: 'desk',
    name: 'Desk',
    type: 'text',
    group_id: '',
    target_id: '',
    target_type: 'user',
    ...times,
  });
  const page = await visit(server, {as: 'alice'});
  await page.getByRole('tab', {name: 'Account'}).click();
  await page.getByTestId('account.user_presence.option').click();
  await page.getByTestId('user_status.dnd.option').click();
  await page.getByTestId('account.user_presence.option').getByText('Do Not Disturb').waitFor();

  // Only the first attempt is refused. The notice of the failure leads back to the editor, where
  // the emoji and the text must still be there, since they are not entered again.
  server.answerWith(403, 'PUT /api/v4/users/me/status/custom', {times: 1});
  await page.getByTestId('account.custom_status.option').click();
  await field(page, 'Set a custom status').fill('Reading');
  await topButton(page, 'Choose an emoji').click();
  await topButton(page, 'grinning').click();
  await topButton(page, 'Done').click();
  // Here `delay` is the time between pressing and releasing, so the button is held for 800 ms.
  await page.getByText('Failed to update status. Try again').click({delay: 800});
  await page.getByText('Clear After').click();
  await page.getByRole('radio', {name: "Don't clear"}).click();
  await page.getByTestId('custom_status_clear_after.done.button').click();
  await page.getByTestId('custom_status.button').click();
  await page.getByTestId('account.custom_status.option').getByText('Reading').waitFor();
  // The status is kept as JSON text within the user's props, so it is parsed first. "Don't clear"
  // gives an empty duration.
  expect(JSON.parse(String(server.state.users.require('user').props?.customStatus))).toMatchObject({
    emoji: 'grinning',
    text: 'Reading',
    duration: '',
  });

  // Only the custom fields are refused, and only once. The form has to stay open with "4B" in it,
  // because Enter in that field then saves again without retyping.
  server.answerWith(403, 'PATCH /api/v4/custom_profile_attributes/values', {times: 1, message: 'Not now'});
  await page.getByTestId('account.your_profile.option').click();
  await field(page, 'Desk').fill('4B');
  await field(page, 'First Name').fill(' Alicia ');
  await topButton(page, 'Save').click();
  await page.getByText('Not now').waitFor();
  await field(page, 'Desk').press('Enter');
  // The name was typed as " Alicia " with spaces around it, and is shown without them.
  await page.getByRole('heading', {name: 'Alicia Archer'}).waitFor();
  await eventually(() => expect(server.state.profileValues.get('user')).toEqual({desk: '4B'}));

  await page.getByTestId('account.logout.option').click();
  await topButton(page, 'Log out').click();
  // The form for connecting to a server is back, so the session is gone.
  await topButton(page, 'Connect').waitFor();
});
