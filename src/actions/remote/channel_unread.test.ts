import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {switchToChannel} from '@/actions/local/channel_switch';
import {markChannelAsUnread} from '@/actions/local/channel_unread';
import {Events} from '@/constants/events';
import {getMyChannel} from '@/database/queries/channel';
import {beginReading} from '@/managers/reading';
import {delay} from '@/utils/promises';

import {markChannelAsRead, markPostAsUnread} from './channel_unread';

test.each([
  {status: 200, isUnread: false},
  {status: 403, isUnread: true},
])('markChannelAsRead answered with $status leaves isUnread $isUnread', async ({status, isUnread}) => {
  const {serverUrl, database, server} = await signedInServer();
  await markChannelAsUnread(serverUrl, 'channel', {messageCount: 1, mentionsCount: 1, from: 1000});
  server.answerWith(status);
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(isUnread);
});

test('a server that has failed hears once more that the open channel is read', async () => {
  const {serverUrl, server} = await signedInServer();
  const leave = beginReading(serverUrl, 'channel');
  server.answerWith(502, '/me/view', {times: 1});
  expect(await markChannelAsRead(serverUrl, 'channel')).toEqual({});
  expect(server.requests).toHaveLength(2);

  leave();
  server.answerWith(502, '/me/view', {times: 1});
  expect(await markChannelAsRead(serverUrl, 'channel')).toHaveProperty('error');
});

test.each([
  {marked: 'channel', reports: 1},
  {marked: 'town-square', reports: 2},
])('a failed report of reading a channel is made $reports times if $marked is marked as unread', async (row) => {
  const posts = [aPost({id: 'a', user_id: 'other', channel_id: row.marked})];
  const {serverUrl, server} = await signedInServer({posts});
  beginReading(serverUrl, 'channel');
  server.answerWith(502, '/me/view', {times: 1});
  const reading = markChannelAsRead(serverUrl, 'channel');
  await server.waitForRequest('/me/view');
  await markPostAsUnread(serverUrl, 'a');
  await reading;
  expect(server.requests.filter((request) => request.endsWith('/me/view'))).toHaveLength(row.reports);
});

test.each([
  {
    news: 'a mention that comes just after the user has left',
    happen: ({server}: SignedInServer) => server.as('bob').post('channel', '@alice'),
  },
  {
    news: 'a message that the user has just marked so',
    happen: ({serverUrl}: SignedInServer) => markPostAsUnread(serverUrl, 'a'),
  },
])('$news stays unread, however late the report of reading is answered', async ({happen}) => {
  const app = await connectedServer({posts: [aPost({id: 'a', user_id: 'other', message: '@alice'})]});
  const {serverUrl, server, database, handled} = app;
  const leave = beginReading(serverUrl, 'channel');
  const release = server.delayAnswer('/me/view');
  const reading = markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  await server.waitForRequest('/me/view');
  await handled();
  leave();
  await happen(app);
  await handled();
  release();
  await reading;
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: true});
});

test('a channel that is opened before the server has marked it as unread stays read', async () => {
  const posts = [aPost({id: 'a', user_id: 'other'})];
  const {serverUrl, server, database} = await signedInServer({posts});
  const release = server.delayAnswer('/set_unread');
  const marking = markPostAsUnread(serverUrl, 'a');
  await server.waitForRequest('/set_unread');
  await switchToChannel(serverUrl, 'channel');
  await markChannelAsRead(serverUrl, 'channel');
  release();
  await marking;
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
});

test('a channel becomes unread, though the copy lags from which the server reads', async () => {
  const {serverUrl, server, database} = await signedInServer({posts: [aPost({id: 'a', user_id: 'other'})]});
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  const body = structuredClone(server.as('alice').request('GET', '/api/v4/channels/channel/members/me'));
  server.answerWith(200, '/channels/channel/members/me', {body, times: 2});
  await markPostAsUnread(serverUrl, 'a');
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(true);
});

test('a newer mark holds up no message while the older one is looked for', async () => {
  const posts = ['a', 'b'].map((id, place) => aPost({id, user_id: 'other', create_at: 1000 * (place + 1)}));
  const {server, database, handled} = await connectedServer({posts});
  const mark = (id: string) => server.as('alice').request('POST', `/api/v4/users/me/posts/${id}/set_unread`);
  const release = server.stall('/channels/channel/members/me');
  mark('a');
  await server.waitForRequest('/channels/channel/members/me');
  mark('b');
  server.as('bob').post('channel', 'Lunch?');
  await delay(5);
  release();
  await handled();
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: true, messageCount: 2, viewedAt: 1999});
  // One for each mark, and the recount that nothing waits for. Any more would come after pauses.
  const asked = server.requests.filter((request) => request.endsWith('/channels/channel/members/me'));
  expect(asked.length).toBeLessThanOrEqual(3);
});

test.each([
  {place: 'in it', isOpen: true, told: {channel_id: 'channel'}},
  {place: 'elsewhere', isOpen: false, told: {channel_id: '', prev_channel_id: 'channel'}},
])('the server hears that a channel is read and the user is $place', async ({isOpen, told}) => {
  const {serverUrl, server} = await signedInServer();
  const leave = beginReading(serverUrl, 'channel');
  if (!isOpen) {
    leave();
  }
  await markChannelAsRead(serverUrl, 'channel');
  expect(JSON.parse(String(server.received.at(-1)?.bytes))).toEqual({...told, collapsed_threads_supported: true});
});

test.each([
  {threads: 'disabled', messageCount: 3},
  {threads: 'always_on', messageCount: 2},
])('with collapsed threads $threads, $messageCount posts become unread', async ({threads, messageCount}) => {
  const posts = [{id: 'a'}, {id: 'b'}, {id: 'c', root_id: 'b'}, {id: 'd'}].map((post, place) =>
    aPost({...post, user_id: 'other', create_at: 1000 * (place + 1)}),
  );
  const {serverUrl, database} = await signedInServer({posts, config: {CollapsedThreads: threads}});
  await markPostAsUnread(serverUrl, 'b');
  const member = await getMyChannel(database, 'channel');
  expect([member?.messageCount, member?.viewedAt, member?.manuallyUnread]).toEqual([messageCount, 1999, true]);
});

// When this request is refused, the other requests of an opening channel are cancelled. So it has to notice by itself.
test('markChannelAsRead notices that the session has ended', async () => {
  const {serverUrl, server} = await signedInServer();
  const ended = new Promise((resolve) => listenTo(Events.SERVER_LOGOUT, resolve));
  server.endSessions('alice');
  await markChannelAsRead(serverUrl, 'channel');
  expect(await ended).toMatchObject({serverUrl, isEndedByServer: true});
});
