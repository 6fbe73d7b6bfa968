import type {ChatServer} from '@chat_server/server';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {HOUR} from '@/constants/durations';
import {PostTypes} from '@/constants/post';
import {getMyChannel} from '@/database/queries/channel';
import {getUnreportedReads} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {setCurrentThreadId} from '@/managers/reading';
import {WebsocketManager} from '@/managers/websocket/manager';
import * as slots from '@/managers/websocket/slots';
import {delay} from '@/utils/promises';

import {markChannelAsRead} from './channel_unread';
import {fetchPostsForChannel, fetchPostThread} from './post';
import {handleReconnect, handleResumption} from './sync/reconnect';
import {markThreadAsRead} from './thread';
import {syncTeamThreads} from './thread_sync';

test.each([
  {meanwhile: 'nothing happens', act: () => {}, counts: [0, 0]},
  {
    meanwhile: 'another message comes',
    act: (server: ChatServer) => server.as('bob').post('channel', '@alice'),
    counts: [1, 1],
  },
  {
    meanwhile: 'a message comes and is deleted',
    act: (server: ChatServer) => server.as('bob').delete(server.as('bob').post('channel', 'Oops').id),
    counts: [0, 0],
  },
  {
    meanwhile: 'another device marks it as unread',
    act: (server: ChatServer) => server.as('alice').request('POST', '/api/v4/users/me/posts/second/set_unread'),
    counts: [1, 1],
  },
  {
    meanwhile: 'another device mutes it',
    act: (server: ChatServer) =>
      server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'}),
    counts: [0, 0],
  },
  {
    meanwhile: 'the server begins to refuse the channel',
    act: (server: ChatServer) => server.answerWith(403, '/me/view'),
    counts: [2, 1],
  },
])('a channel is read without a network, and $meanwhile', async ({act, counts}) => {
  const {server, serverUrl, database} = await signedInServer({
    prepare(each) {
      each.as('bob').post('channel', 'Hello');
      each.as('bob').post('channel', '@alice', {id: 'second'});
    },
  });
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
  restore();
  act(server);
  expect(await handleResumption(serverUrl)).toBeInstanceOf(Error);

  expect(await handleReconnect(serverUrl)).toBeUndefined();
  const member = await getMyChannel(database, 'channel');
  expect([member?.isUnread ? member.messageCount : 0, member?.mentionsCount]).toEqual(counts);
  expect(await getUnreportedReads(database)).toEqual([]);
  expect(await handleResumption(serverUrl)).toBeUndefined();
});

test('below a message with a future time, what was read stays read, and mentions count', async () => {
  const time = Date.now() + HOUR;
  const {server, serverUrl, database, handled} = await connectedServer({
    prepare(each) {
      each.as('bob').post('channel', 'Hello');
      each.addPost(aPost({id: 'imported', user_id: 'other', create_at: time, update_at: time}));
    },
  });
  const mentions = async () => (await getMyChannel(database, 'channel'))?.mentionsCount;
  const readOffline = async () => {
    await fetchPostsForChannel(serverUrl, 'channel');
    const restore = server.drop();
    await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
    restore();
  };
  await readOffline();
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);

  server.as('bob').post('channel', '@alice now');
  await handled();
  expect(await mentions()).toBe(1);

  await readOffline();
  server.as('bob').post('channel', '@alice later');
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect(await mentions()).toBe(1);
});

test('a channel that is left before any message has come is unread again', async () => {
  const {server, serverUrl, database} = await signedInServer({prepare: (each) => each.as('bob').post('channel', 'Hi')});
  const restore = server.drop();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
  restore();
  expect(await handleResumption(serverUrl)).toBeInstanceOf(Error);
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(true);
});

test.each([
  {
    name: 'a channel',
    read: (serverUrl: string) => markChannelAsRead(serverUrl, 'channel', {updateLocal: true}),
    unreadFrom: '/api/v4/users/me/posts/root/set_unread',
    unreadHere: async (database: Database) => (await getMyChannel(database, 'channel'))?.messageCount,
  },
  {
    name: 'a thread',
    read: (serverUrl: string) => markThreadAsRead(serverUrl, 'team', 'root'),
    unreadFrom: '/api/v4/users/me/teams/team/threads/root/set_unread/reply',
    unreadHere: async (database: Database) => (await getThreadById(database, 'root'))?.unreadReplies,
  },
])('$name that another device marks as unread after a failed report stays so', async (place) => {
  const {server, serverUrl, database, handled} = await connectedServer({
    config: {CollapsedThreads: 'always_on'},
    prepare(each) {
      each.as('bob').post('channel', 'Lunch?', {id: 'root'});
      each.as('alice').reply('root', 'At noon');
      each.as('bob').post('channel', 'Or at one', {id: 'reply', root_id: 'root'});
    },
  });
  await syncTeamThreads(serverUrl, 'team');
  await fetchPostsForChannel(serverUrl, 'channel');
  await fetchPostThread(serverUrl, 'root');
  const restore = server.drop();
  await place.read(serverUrl);
  restore();
  server.as('alice').request('POST', place.unreadFrom);
  await handled();
  server.as('bob').post('channel', 'Who comes along?');
  await handled();
  const unread = await place.unreadHere(database);
  expect(unread).toBeGreaterThan(0);

  expect(await handleReconnect(serverUrl)).toBeUndefined();
  await server.waitForRequest('/users/user/groups');
  expect(await place.unreadHere(database)).toBe(unread);
});

test('a channel that another device marks as unread before it is read here stays read', async () => {
  const {server, serverUrl, database, handled} = await connectedServer({
    prepare: (each) => each.as('bob').post('channel', 'Hello', {id: 'post'}),
  });
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop('/me/view');
  const release = server.stall('/api/v4/channels/channel');
  server.as('alice').request('POST', '/api/v4/users/me/posts/post/set_unread');
  // Both times have whole milliseconds, and the app's is an estimate.
  await delay(10);
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  release();
  await handled();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
  restore();
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
});

test('the server hears what was read while a proxy answered in its place, also if the websocket stays open', async () => {
  const {server, serverUrl} = await connectedServer({prepare: (each) => each.as('bob').post('channel', 'Hello')});
  slots.handleReconnect.fill(handleReconnect);
  await fetchPostsForChannel(serverUrl, 'channel');
  server.answerByProxy(404, '/me/view', {times: 1});
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  await eventually(() => expect(server.state.channelMembers.get('channel', 'user')?.msg_count).toBe(1));
});

test('a mention from a gap in the network stays unread if its channel is left before it shows', async () => {
  const {server, serverUrl, database} = await connectedServer({
    prepare: (each) => each.as('bob').post('channel', 'Hello'),
  });
  await fetchPostsForChannel(serverUrl, 'channel');
  const client = WebsocketManager.getClient(serverUrl);
  client?.close();
  await eventually(() => expect(WebsocketManager.isConnected(serverUrl)).toBe(false));
  // A synchronisation that fails meanwhile makes the client forget where to resume.
  client?.noteGap();
  server.as('bob').post('channel', '@alice');
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: true, mentionsCount: 1});
});

test('many channels that were read without a network cost few requests', async () => {
  const ids = Array.from({length: 20}, (_, number) => `channel-${number}`);
  const {server, serverUrl} = await connectedServer({
    prepare(each) {
      ids.forEach((id) => each.addChannel({id, name: id}));
      ids.forEach((id) => each.as('bob').post(id, 'Hello'));
    },
  });
  await Promise.all(ids.map((id) => fetchPostsForChannel(serverUrl, id)));
  const restore = server.drop();
  await Promise.all(ids.map((id) => markChannelAsRead(serverUrl, id, {updateLocal: true})));
  restore();
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  await server.waitForRequest('/users/user/groups');
  await delay(500);
  const fetchedAgain = server.requests.filter((line) => /^GET .*\/channels\/channel-\d+$/.test(line));
  expect(fetchedAgain.length).toBeLessThan(ids.length / 2);
});

test('a channel that somebody has joined is read without a network, and holds up no synchronisation', async () => {
  const {server, serverUrl} = await signedInServer();
  server.as('bob').post('channel', 'bob joined', {type: PostTypes.JOIN_CHANNEL});
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  restore();
  server.reset();
  // Nothing counts as new, so this server leaves the time of the last view as it was.
  server.answerWith(200, '/me/view', {body: {status: 'OK'}});
  await handleReconnect(serverUrl);
  expect(server.requests.filter((request) => request.endsWith('/me/view'))).toHaveLength(1);
  expect(server.requests.filter((request) => request.endsWith('/teams/team/channels'))).toHaveLength(2);
});

test('a line that breaks while the server is told makes nothing unread, and holds nothing else up', async () => {
  const {server, serverUrl, database} = await signedInServer({
    config: {CollapsedThreads: 'always_on'},
    prepare: (each) => each.as('bob').post('channel', 'Hi', {id: 'root'}),
  });
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop('/me/view');
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  server.as('bob').reply('root', 'Is anybody there?');
  server.as('bob').post('town-square', 'News');
  expect(await handleReconnect(serverUrl)).toHaveProperty('url');
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
  expect((await getMyChannel(database, 'town-square'))?.isUnread).toBe(true);
  restore();
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
});

test('more news than one answer can hold stops no synchronisation', async () => {
  const {server, serverUrl, database} = await signedInServer({prepare: (each) => each.as('bob').post('channel', 'Hi')});
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  restore();
  const props = {data: 'x'.repeat(6_000_000)};
  ['a', 'b', 'c'].forEach((id) => server.as('bob').post('channel', 'Long', {id, props}));
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(true);
  expect(await getUnreportedReads(database)).toEqual([]);
});

test('a server that fails while it is told hears it once more', async () => {
  const {server, serverUrl, database} = await signedInServer({prepare: (each) => each.as('bob').post('channel', 'Hi')});
  await fetchPostsForChannel(serverUrl, 'channel');
  const restore = server.drop();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  restore();
  server.answerWith(500, '/me/view', {times: 1});
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect(await getUnreportedReads(database)).toEqual([]);
});

test('a thread is read at once without a network, and afterwards only what has come since is unread', async () => {
  const {server, serverUrl, database} = await signedInServer({
    config: {CollapsedThreads: 'always_on'},
    prepare(each) {
      each.as('alice').post('channel', 'Lunch?', {id: 'root'});
      each.as('bob').reply('root', 'At noon');
    },
  });
  await syncTeamThreads(serverUrl, 'team');
  await fetchPostThread(serverUrl, 'root');
  setCurrentThreadId('root');
  const restore = server.drop();
  expect(await markThreadAsRead(serverUrl, 'team', 'root')).toEqual({});
  expect((await getThreadById(database, 'root'))?.unreadReplies).toBe(0);
  server.as('bob').reply('root', 'Or at one');
  restore();

  await syncTeamThreads(serverUrl, 'team');
  expect((await getThreadById(database, 'root'))?.unreadReplies).toBe(1);
  expect(await getUnreportedReads(database)).toEqual([]);
});
