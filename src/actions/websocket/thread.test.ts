import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';

import {fetchTeamsThreads, syncTeamThreads} from '@/actions/remote/thread_sync';
import {getPostById} from '@/database/queries/post';
import {getThreadById} from '@/database/queries/thread';
import {setCurrentThreadId} from '@/managers/reading';
import {delay} from '@/utils/promises';

test('a mention that makes the user follow a thread stays unread, until they follow by choice or no longer', async () => {
  const {server, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('bob').post('channel', 'Lunch?');
  const route = `/api/v4/users/me/teams/team/threads/${id}/following`;
  const becomes = async (thread: object) => {
    await handled();
    expect(await getThreadById(database, id)).toMatchObject(thread);
  };
  server.as('bob').reply(id, '@alice At noon?');
  server.emit('thread_follow_changed', {thread_id: id, state: true, reply_count: 1});
  await becomes({isFollowing: true, unreadMentions: 1, unreadReplies: 1});

  server.as('alice').request('PUT', route);
  await becomes({isFollowing: true, unreadMentions: 0, unreadReplies: 0});
  server.as('bob').reply(id, 'Or at one?');
  await handled();
  server.as('alice').request('DELETE', route);
  await becomes({isFollowing: false, unreadMentions: 0, unreadReplies: 0});
});

test('a message that is followed on another device is followed here, even if the server has no thread of it yet', async () => {
  const {server, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('bob').post('channel', 'Lunch?');
  await handled();
  server.answerWith(404, `/threads/${id}?`);
  server.emit('thread_follow_changed', {thread_id: id, state: true, reply_count: 0});
  await expect(handled()).rejects.toThrow('Not Found');
  expect(await getThreadById(database, id)).toMatchObject({isFollowing: true});
});

test('a reply that is deleted while events of threads wait is not unread', async () => {
  const {server, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('alice').post('channel', 'Lunch?');
  await handled();
  const release = server.stall(`/threads/${id}`, {times: 1});
  server.emit('thread_follow_changed', {thread_id: id, state: true, reply_count: 0});
  await server.waitForRequest(`/threads/${id}`);
  server.as('bob').delete(server.as('bob').reply(id, '@alice').id);
  await delay(200);
  release();
  await handled();
  await eventually(async () =>
    expect(await getThreadById(database, id)).toMatchObject({replyCount: 0, unreadReplies: 0, unreadMentions: 0}),
  );
});

test('a reply is unread unless its thread is open', async () => {
  const {server, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('alice').post('channel', 'Lunch?');
  for (const [open, unreadReplies] of [
    [id, 0],
    ['', 2],
  ] as const) {
    setCurrentThreadId(open);
    server.as('bob').reply(id, 'At noon');
    await handled();
    expect(await getThreadById(database, id)).toMatchObject({replyCount: unreadReplies || 1, unreadReplies});
  }
});

test.each([
  ['of one team', (serverUrl: string) => syncTeamThreads(serverUrl, 'team')],
  ['of several teams', (serverUrl: string) => fetchTeamsThreads(serverUrl, [{id: 'team'}])],
])('a thread that is read elsewhere while the threads %s are fetched stays read', async (_, fetch) => {
  const {server, serverUrl, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('alice').post('channel', 'Lunch?');
  server.as('bob').reply(id, 'At noon');
  await handled();
  const release = server.delayAnswer('/threads?');
  const fetching = fetch(serverUrl);
  await server.waitForRequest('/threads?');
  await delay(50);
  server.as('alice').request('PUT', `/api/v4/users/me/teams/team/threads/${id}/read/${server.state.clock.now()}`);
  const handling = handled();
  await delay(50);
  release();
  await Promise.all([fetching, handling]);
  expect(await getThreadById(database, id)).toMatchObject({unreadReplies: 0});
});

test('new messages show in the channel of a thread that was read while threads are being fetched', async () => {
  const {server, serverUrl, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('alice').post('channel', 'Lunch?');
  server.as('bob').reply(id, 'At noon');
  await handled();
  const release = server.delayAnswer('/threads?');
  const fetching = fetchTeamsThreads(serverUrl, [{id: 'team'}]);
  await server.waitForRequest('/threads?');
  server.as('alice').request('PUT', `/api/v4/users/me/teams/team/threads/${id}/read/${server.state.clock.now()}`);
  const next = server.as('bob').post('channel', 'Who else?');
  await eventually(async () => expect(await getPostById(database, next.id)).toBeDefined());
  release();
  await fetching;
});
