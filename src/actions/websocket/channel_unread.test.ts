import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';

import {switchToChannel} from '@/actions/local/channel_switch';
import {backgroundNotification} from '@/actions/remote/notification';
import {createPost} from '@/actions/remote/post_create';
import {getMyChannel} from '@/database/queries/channel';
import {NavigationStore} from '@/managers/navigation/store';
import {beginReading} from '@/managers/reading';

afterEach(() => NavigationStore.reset());

const showing = (name: string) => NavigationStore.updateFromNavigationState({routes: [{name}]});

test.each([
  {
    name: 'in the open channel is read at once, and leaves the line of new messages',
    screen: 'channel',
    isUnread: false,
  },
  {name: 'in a channel that was left for the list is unread', screen: 'channel_list', isUnread: true},
])('a message $name', async ({screen, isUnread}) => {
  const {serverUrl, server, database, handled} = await connectedServer({currentChannelId: 'channel'});
  showing('channel');
  beginReading(serverUrl, 'channel');
  showing(screen);
  const {create_at: postedAt} = server.as('bob').post('channel', '@alice hello');
  await handled();
  const member = await getMyChannel(database, 'channel');
  // The time changes also without an unread message, since lists of recent channels are sorted by it.
  expect(member).toMatchObject({isUnread, mentionsCount: isUnread ? 1 : 0, lastPostAt: postedAt});

  const line = member?.viewedAt;
  server.emit('multiple_channels_viewed', {channel_times: {channel: 1, unknown: 1}});
  await handled();
  expect([member?.isUnread, member?.viewedAt]).toEqual([false, line]);
});

test.each([
  {clock: 'slow', aheadMs: 2000},
  {clock: 'fast', aheadMs: -2000},
])('the line of new messages stands above the first one also by a clock that is $clock', async ({aheadMs}) => {
  const {serverUrl, server, database, handled} = await connectedServer();
  const post = (text: string) =>
    server.state.clock.at(Date.now() + aheadMs, () => server.as('bob').post('channel', text));
  const seen = post('seen');
  await handled();
  await switchToChannel(serverUrl, 'channel');
  showing('channel_list');
  const unseen = post('unseen');
  await handled();

  const viewedAt = (await getMyChannel(database, 'channel'))?.viewedAt;
  expect(viewedAt).toBeGreaterThanOrEqual(seen.create_at);
  expect(viewedAt).toBeLessThan(unseen.create_at);
});

test('an own message from outside the channel makes it read, as on the server', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  server.as('bob').post('channel', '@alice Lunch?');
  await handled();
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'At noon'});
  await handled();
  await eventually(async () => expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false));
});

test('a mention of which a push and the event tell at once counts once', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  server.addUser({id: 'new', username: 'carol'});
  server.addChannel({id: 'channel', members: ['carol']});
  const release = server.stall('/users/ids');
  server.as('carol').post('channel', '@alice hello');
  await server.waitForRequest('/users/ids');
  const fetching = backgroundNotification(serverUrl, {payload: {channel_id: 'channel'}});
  await eventually(async () => expect((await getMyChannel(database, 'channel'))?.mentionsCount).toBe(1));
  release();
  await Promise.all([fetching, handled()]);
  expect(await getMyChannel(database, 'channel')).toMatchObject({messageCount: 1, mentionsCount: 1});
});

test('an own message that the server sends later adds nothing to what is unread', async () => {
  const {server, database, handled} = await connectedServer();
  server.as('bob').post('channel', '@alice hello');
  server.as('alice').post('channel', 'scheduled');
  await handled();
  expect(await getMyChannel(database, 'channel')).toMatchObject({messageCount: 1, mentionsCount: 1});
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
