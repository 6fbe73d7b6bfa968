import {button, startServer, topButton, visit} from './kit';

test('a channel is created from the browsing list, gets members and a header, and is archived', async () => {
  const server = await startServer();
  server.addUser({username: 'carol', first_name: 'Carol'});
  const stored = () => server.state.channels.all().find(({name}) => name === 'plans');
  const alice = await visit(server, {as: 'alice'});
  await alice.getByTestId('channel_list_header.plus.button').click();
  await topButton(alice, 'Browse Channels').click();
  await alice.getByText('No more channels to join').waitFor();
  await topButton(alice, 'Create').click();
  await alice.getByLabel('Name', {exact: true}).fill('Plans');
  await alice.getByTestId('create_or_edit_channel.create.button').click();

  await topButton(alice, 'Add members').click();
  for (const name of ['Bob', 'Carol']) {
    await alice.locator('[data-testid="add_members.search_bar.search.input"]:focus').waitFor();
    await alice.keyboard.type(name);
    expect(await alice.getByTestId('add_members.search_bar.search.input').inputValue()).toBe(name);
    await alice.getByTestId('add_members.screen').getByText(name).first().click();
  }
  await topButton(alice, 'Add Members').click();
  await alice.getByTestId('toast').getByText('2 members added').waitFor();
  const id = stored()?.id ?? '';
  expect(server.state.channelMembers.get(id, 'other')).toBeDefined();

  await topButton(alice, 'Set Header').click();
  await alice.getByLabel('Header (optional)').fill('Due in May');
  server.as('bob').request('PUT', `/api/v4/channels/${id}/patch`, {display_name: 'Big plans'});
  await alice.getByText('Big plans').first().waitFor({state: 'attached'});
  await Promise.all([alice.waitForResponse(/patch$/), topButton(alice, 'Save').click()]);
  expect(stored()).toMatchObject({display_name: 'Big plans', header: 'Due in May'});

  await topButton(alice, 'Channel actions').click();
  await topButton(alice, 'View info').click();
  await topButton(alice, 'Start call').waitFor();
  await topButton(alice, 'Channel Settings').click();
  // Only the channel's admin is offered this, and alice has just become one.
  await topButton(alice, 'Convert to private channel').waitFor();
  await topButton(alice, 'Archive Channel').click();
  await topButton(alice, 'Yes').click();
  await alice.getByTestId('channel_settings.screen').waitFor({state: 'detached'});
  expect(stored()?.delete_at).toBeGreaterThan(0);
  await button(alice, 'Start call').waitFor({state: 'detached'});
});
