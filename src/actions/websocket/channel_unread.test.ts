import {connectedServer} from '@test/connected_server';

import {switchToChannel} from '@/actions/local/channel';
import {getMyChannel} from '@/database/queries/channel';
import {NavigationStore} from '@/managers/navigation/store';

afterEach(() => NavigationStore.reset());

test.each([
  {name: 'except the one that is open here', screen: 'channel', isUnread: true},
  {name: 'also the one that was open last on a phone', screen: 'home', isUnread: false},
])('viewing elsewhere marks channels as read, $name', async ({screen, isUnread}) => {
  const {server, database, handled} = await connectedServer({currentChannelId: 'channel'});
  NavigationStore.updateFromNavigationState({routes: [{name: screen}]});
  const ids = ['channel', 'town-square'];
  ids.forEach((id) => server.as('bob').post(id, 'hello'));
  server.emit('multiple_channels_viewed', {channel_times: {channel: 1, 'town-square': 1, unknown: 1}});
  await handled();

  const members = await Promise.all(ids.map((id) => getMyChannel(database, id)));
  expect(members.map((member) => member?.isUnread)).toEqual([isUnread, false]);
});

test('a message that comes while a channel opens leaves the line above those that were unread', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  server.as('bob').post('channel', 'unread');
  await handled();
  const member = await getMyChannel(database, 'channel');
  const readUntil = member?.lastViewedAt;

  await switchToChannel(serverUrl, 'channel');
  server.as('bob').post('channel', 'late');
  await handled();

  expect(member?.viewedAt).toBe(readUntil);
});
