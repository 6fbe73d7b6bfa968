import {eventually} from '@test/eventually';

import {button, startServer, visit} from './kit';

test('a bookmark that somebody adds appears, and is deleted at the second attempt', async () => {
  const server = await startServer();
  const alice = await visit(server, {as: 'alice', in: 'channel'});
  const link = {type: 'link', display_name: 'Roadmap', link_url: 'https://example.com'};
  server.as('bob').request('POST', '/api/v4/channels/channel/bookmarks', link);

  await button(alice, 'Roadmap').click({button: 'right'});
  server.answerWith(403, /^DELETE/, {times: 1, message: 'Not today.'});
  await button(alice, 'Delete').click();
  await button(alice, 'Yes').click();
  await alice.getByText(/Not today/).waitFor();
  await button(alice, 'OK').click();
  await button(alice, 'Delete').click();
  await button(alice, 'Yes').click();
  await alice.getByTestId('channel_bookmarks').waitFor({state: 'detached'});
});

test('the channel info keeps only the settings that the server took, and lets the user leave', async () => {
  const server = await startServer();
  const membership = () => server.state.channelMembers.get('channel', 'user');
  const alice = await visit(server, {as: 'alice', in: 'channel'});
  const openInfo = async () => {
    await button(alice, 'Channel actions').click();
    await button(alice, 'View info').last().click();
  };
  await openInfo();

  const ignore = alice.getByRole('switch', {name: /^Ignore/});
  server.answerWith(403, /notify_props/, {times: 1, message: 'Not today.'});
  await ignore.click();
  await button(alice, 'OK').click();
  expect(await ignore.isChecked()).toBe(false);
  const release = server.stall('notify_props');
  await ignore.click();
  await alice.goBack();
  await openInfo();
  await alice.getByRole('switch', {name: /^Ignore/, checked: true}).waitFor();
  release();
  await eventually(() => expect(membership()?.notify_props.ignore_channel_mentions).toBe('on'));

  await button(alice, 'Leave channel').click();
  await Promise.all([alice.waitForResponse(/members\/user$/), button(alice, 'Leave').click()]);
  await alice.getByTestId('channel.screen').waitFor({state: 'detached'});
  expect(membership()).toBeUndefined();
});
