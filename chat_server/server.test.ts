/*
 * Checks the practice server from outside, over HTTP and websockets, and looks into its state
 * where an answer alone would not prove enough. The first group covers the controls that make the
 * server or its network fail on purpose. The tests after it cover the seeded organisation, bulk
 * data and the simulated people. Each test starts its own server, so posts and controls do not
 * carry over.
 */
import {setTimeout as sleep} from 'node:timers/promises';

import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {PostList, RawPost} from '@/types/post';
import type {ThreadList} from '@/types/thread';

import {startLiveliness} from './lively';
import {joinCall, leaveCall} from './state/call';
import {clientOf, connect, send, start} from './test_client';

const HELLO = {channel_id: 'channel', message: 'hello'};

describe('the controls', () => {
  test('refuse only what matches, and only so often', async () => {
    const server = await start();
    const alice = clientOf(server, 'alice');
    // `times: 1` uses the refusal up on the first matching request. The GET does not match and
    // passes, the first POST gets 503, and the second gets 201.
    server.answerWith(503, 'POST /api/v4/posts', {id: 'busy', times: 1});

    expect((await alice('GET /users/me?x=1')).status).toBe(200);
    expect(await alice('POST /posts', HELLO)).toMatchObject({status: 503, body: {id: 'busy', status_code: 503}});
    expect((await alice('POST /posts', HELLO)).status).toBe(201);
    // `requests` holds method and path without the query, and lists the refused request too.
    // `received` keeps the query in `url`.
    expect(server.requests).toEqual(['GET /api/v4/users/me', 'POST /api/v4/posts', 'POST /api/v4/posts']);
    expect(server.received).toMatchObject([{url: '/api/v4/users/me?x=1'}, {body: HELLO}, {body: HELLO}]);
  });

  test('hold a stalled request until it is released', async () => {
    const server = await start();
    const release = server.stall('/posts');
    const answer = clientOf(server, 'alice')('POST /posts', HELLO);
    // Without this wait the check below could pass merely because the request had not arrived yet.
    // The ping shows that other requests are still answered meanwhile.
    await server.waitForRequest('/posts');
    await send(server, 'GET /api/v4/system/ping');
    expect(server.state.posts.all()).toHaveLength(0);

    release();
    expect((await answer).status).toBe(201);
  });

  // Both controls look the same to the client, a reset connection. With 'drop' the post was never
  // stored; with 'loseAnswer' it was stored and only the answer got lost.
  test.each([
    {control: 'drop', stored: 0},
    {control: 'loseAnswer', stored: 1},
  ] as const)(
    '$control breaks the line with $stored posts stored, and a retry leaves one',
    async ({control, stored}) => {
      const server = await start();
      // Both attempts send the same `pending_post_id`. That is how the retry after a lost answer
      // can leave one post instead of two.
      const post = () => clientOf(server, 'alice')('POST /posts', {...HELLO, pending_post_id: 'user:1'});
      server[control]('/posts', {times: 1});

      await expect(post()).rejects.toMatchObject({code: 'ECONNRESET'});
      expect(server.state.posts.all()).toHaveLength(stored);
      await post();
      expect(server.state.posts.all()).toHaveLength(1);
    },
  );

  test('let a proxy answer before the server, with or without its sockets', async () => {
    const server = await start();
    const alice = clientOf(server, 'alice');
    // The negative lookahead matches any text without "websocket", so the POST is redirected while
    // the socket still connects.
    const lift = server.answerByProxy(302, /^(?!.*websocket)/);
    expect((await alice('POST /posts', HELLO)).status).toBe(302);
    await connect(server, server.tokenFor('alice'));

    lift();
    // Without a pattern the websocket is refused as well: the server destroys the socket of an
    // upgrade whose fate is not 'handle'.
    server.answerByProxy(502);
    await expect(connect(server, server.tokenFor('alice'))).rejects.toThrow('hang up');
    expect(server.state.posts.all()).toHaveLength(0);
  });

  test('let reads lag behind events and changes', async () => {
    const server = await start();
    const alice = clientOf(server, 'alice');
    const {news} = await connect(server, server.tokenFor('alice'));
    // The event arrives at once, but reading or deleting the post gives 404 until the 400
    // milliseconds have passed. A client that reacts to the event by fetching the post meets this
    // gap.
    server.lag(400);
    const {body} = await alice<RawPost>('POST /posts', HELLO);
    expect((await news()).map(({event}) => event)).toContain('posted');
    expect((await alice(`DELETE /posts/${body.id}`)).status).toBe(404);
    expect((await alice(`GET /posts/${body.id}`)).status).toBe(404);

    await sleep(400);
    expect((await alice(`GET /posts/${body.id}`)).status).toBe(200);
    expect((await alice(`DELETE /posts/${body.id}`)).status).toBe(200);
  });

  test('stop and start the server on its port, with its sessions', async () => {
    const server = await start();
    const alice = clientOf(server, 'alice');
    await server.stop();
    // The listener is closed, so the connection itself is refused. After the restart the same
    // client gets through without signing in again.
    await expect(alice('GET /users/me')).rejects.toMatchObject({code: 'ECONNREFUSED'});
    await server.start();
    expect((await alice('GET /users/me')).status).toBe(200);
  });
});

test('the newcomer meets unread channels, mentions and an unread thread', async () => {
  const server = await start({seed: 'organisation'});
  const mai = clientOf(server, 'mai');
  const {body: channels} = await mai<RawChannel[]>('GET /users/me/channels');
  const {body: members} = await mai<RawChannelMembership[]>('GET /users/me/channel_members');
  // Each unread channel yields a pair inside an array, because `flatMap` removes one level; a read
  // channel yields nothing. A channel without a display name goes by its type, hence the key 'D'
  // below. A second unread channel of that kind would overwrite the first in the object.
  const mentionsWhereUnread = channels.flatMap((channel) => {
    const member = members.find(({channel_id}) => channel_id === channel.id);
    const isUnread = channel.total_msg_count_root !== member?.msg_count_root;
    return isUnread ? [[channel.display_name || channel.type, member?.mention_count_root]] : [];
  });
  // A count of 0 still means unread, only without a mention. Channels that are fully read must be
  // absent.
  expect(Object.fromEntries(mentionsWhereUnread)).toEqual({
    'Town Square': 0,
    'Mobile App': 1,
    Releases: 0,
    'Customer Questions': 1,
    D: 1,
  });

  const {body: threads} = await mai<ThreadList>(`GET /users/me/teams/${server.state.teams.all()[0].id}/threads`);
  expect(threads).toMatchObject({total_unread_threads: 1, total_unread_mentions: 1});
});

test('large amounts come in order and count as read', async () => {
  const server = await start();
  const [, channel] = server.addMany({users: 20, channels: 2, postsPerChannel: 100});
  const alice = clientOf(server, 'alice');
  const {body} = await alice<PostList>(`GET /channels/${channel.id}/posts?per_page=200`);
  // `order` runs from the newest to the oldest. The number at the end of each message has to fall
  // from 100 to 1, which the expected array builds as 100 - index.
  expect(body.order.map((id) => Number(body.posts[id].message.split(' ').at(-1)))).toEqual(
    Array.from({length: 100}, (_, index) => 100 - index),
  );
  expect((await alice(`GET /channels/${channel.id}/members/me`)).body).toMatchObject({msg_count: 100});
});

test('lively people type and answer, but nobody speaks for a person who has signed in', async () => {
  const server = await start({seed: 'organisation'});
  const stop = startLiveliness(server.state, () => false, {pause: 60_000, typing: 2});
  const socket = await connect(server, server.tokenFor('mai'));
  // A token counts as signing in, so from here on nobody may answer in Tom's name. Huy gets none
  // and stays a simulated person.
  server.tokenFor('tom');
  // Takes the events so far off the socket, so that the later check sees only what follows.
  await socket.news();

  server.as('mai').post(server.addConversation('mai', 'tom').id, 'Hello Tom');
  const withHuy = server.addConversation('mai', 'huy');
  server.as('mai').post(withHuy.id, 'Hello Huy');
  // Polls until Huy's answer has replaced the greeting as the last post.
  while (server.state.postsInChannel.of(withHuy.id).at(-1)?.message === 'Hello Huy') {
    await sleep(5);
  }
  stop();
  // The first two events are skipped. The rest must be exactly these two in this order, since
  // `toMatchObject` also compares the length of arrays; an answer from Tom would not fit.
  expect((await socket.news()).slice(2)).toMatchObject([
    {event: 'typing', data: {user_id: server.user('huy').id}},
    {event: 'posted', data: {sender_name: '@huy'}},
  ]);
});

test('lively people call whoever asks for it, join the calls of others, and hang up when they are left alone', async () => {
  const server = await start({seed: 'organisation'});
  const stop = startLiveliness(server.state, () => false, {pause: 60_000, typing: 2});
  const {id: channelId} = server.addConversation('mai', 'huy');
  const mai = {channelId, userId: server.user('mai').id, sessionId: 'mai'};
  // Counts the sessions in the call, and gives 0 when the channel has no call.
  const inCall = () => Object.values(server.state.calls.get(channelId)?.sessions ?? {}).length;
  const until = async (count: number) => {
    while (inCall() !== count) {
      await sleep(1);
    }
  };
  server.tokenFor('mai');

  // Asking makes Huy start a call and wait in it alone. When Mai joins, he remains its owner, and
  // once she leaves he hangs up, which brings the count back to 0.
  server.as('mai').post(channelId, 'Please call me');
  await until(1);
  const answered = joinCall(server.state, mai);
  expect(answered.call.owner_id).toBe(server.user('huy').id);
  leaveCall(server.state, answered);
  await until(0);

  // The other direction: Mai starts the call and Huy joins by himself, which makes two. The wait
  // for 0 before it keeps this call apart from the first one.
  const own = joinCall(server.state, mai);
  await until(2);
  leaveCall(server.state, own);
  await until(0);
  stop();
});
