import {hearEvents} from '@test/events';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';
import {act, renderHook} from '@testing-library/react-native';

import {orThrow} from '@/actions/frame';
import {prepareNewPosts} from '@/actions/local/channel_posts';
import {HOUR, SECOND} from '@/constants/durations';
import {getMyChannel} from '@/database/queries/channel';
import {
  getPostById,
  getRecentPostsInChannel,
  queryPostReplies,
  queryPostsById,
  queryPostsInChannel,
} from '@/database/queries/post';
import {getThreadById} from '@/database/queries/thread';
import {queryUsersByUsername} from '@/database/queries/user';
import {enterThread} from '@/managers/reading';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {useFetchingThreadState} from '@/utils/fetching_threads';
import {delay} from '@/utils/promises';
import {forgetServer} from '@/utils/server_memory';

import {joinChannel, leaveChannel} from './channel_join';
import {
  fetchPinnedPosts,
  fetchPosts,
  fetchPostsAround,
  fetchPostsBefore,
  fetchPostsForChannel,
  fetchPostThread,
  fetchSavedPosts,
  refreshPostsForChannel,
} from './post';
import {fetchPostAuthors} from './post_authors';
import {createPost} from './post_create';
import {fetchPostsForUnreadChannels} from './posts_of_channels';
import {handleReconnect} from './sync/reconnect';

const numbered = (count: number) =>
  Array.from({length: count}, (_, n) => aPost({id: `p${n}`, message: `p${n}`, user_id: 'other', create_at: 1000 + n}));

const withHistory = (count: number) =>
  signedInServer({prepare: (server) => numbered(count).forEach((post) => server.addPost(post))});

async function shown({database}: SignedInServer, channelId = 'channel') {
  return (await getRecentPostsInChannel(database, channelId)).map((post) => post.message);
}

describe('fetchPostsForChannel', () => {
  test('takes the newest page first and later what has changed; scrolling continues it', async () => {
    const app = await withHistory(70);
    const {server, serverUrl, database} = app;
    expect(await fetchPostsForChannel(serverUrl, 'channel')).toMatchObject({actionType: 'RECEIVED_IN_CHANNEL'});
    expect(await shown(app)).toHaveLength(60);

    server.as('bob').edit('p68', 'edited');
    server.as('bob').delete('p69');
    const {create_at} = server.as('bob').post('channel', 'new');
    expect(await fetchPostsForChannel(serverUrl, 'channel')).toMatchObject({actionType: 'RECEIVED_SINCE'});
    expect((await shown(app)).slice(0, 3)).toEqual(['new', 'edited', 'p67']);
    expect(await getMyChannel(database, 'channel')).toMatchObject({lastFetchedAt: create_at, lastPostAt: create_at});

    await fetchPostsBefore(serverUrl, 'channel', 'p10');
    expect(await shown(app)).toHaveLength(70);
  });

  test('brings the root of a reply, also where the root is the first message of the next page', async () => {
    const posts = numbered(61).map((post) => ({...post, root_id: post.id === 'p60' ? 'p0' : ''}));
    const {serverUrl, database} = await signedInServer({
      config: {CollapsedThreads: 'disabled'},
      prepare: (server) => posts.forEach((post) => server.addPost(post)),
    });
    await fetchPostsForChannel(serverUrl, 'channel');
    expect(await getPostById(database, 'p0')).toBeDefined();
  });

  test('keeps the order of the server among messages of the same time', async () => {
    const app = await signedInServer({
      prepare: (server) => numbered(5).forEach((post) => server.addPost({...post, create_at: 1000})),
    });
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p4', 'p3', 'p2', 'p1', 'p0']);
  });

  test('brings an edit that comes to light after a newer message', async () => {
    const app = await withHistory(1);
    const {server, serverUrl} = app;
    const {create_at} = server.as('bob').post('channel', 'new');
    await fetchPostsForChannel(serverUrl, 'channel');
    server.state.clock.at(create_at - 1000, () => server.as('bob').edit('p0', 'edited'));
    await fetchPostsForChannel(serverUrl, 'channel');
    expect(await shown(app)).toEqual(['new', 'edited']);
  });

  test.each([0, 1])(
    'brings what is written before the time of an imported message has come, after %i',
    async (count) => {
      const app = await withHistory(count);
      const {server, serverUrl} = app;
      const time = Date.now() + HOUR;
      server.addPost(aPost({id: 'imported', message: 'imported', create_at: time, update_at: time}));
      await fetchPostsForChannel(serverUrl, 'channel');
      server.as('bob').post('channel', 'new');
      await fetchPostsForChannel(serverUrl, 'channel');
      expect(await shown(app)).toEqual(['imported', 'new', ...(count ? ['p0'] : [])]);
    },
  );

  test.each([
    {
      page: 'page of older posts',
      bring: ({serverUrl}: SignedInServer) => fetchPostsBefore(serverUrl, 'channel', 'p10'),
    },
    {page: 'thread', bring: ({serverUrl}: SignedInServer) => fetchPostThread(serverUrl, 'p0')},
    {page: 'changed post', bring: ({serverUrl}: SignedInServer) => fetchPostsForChannel(serverUrl, 'channel')},
  ])('tells that a $page could not be stored, and brings it the next time', async ({bring}) => {
    const app = await withHistory(70);
    await fetchPostsForChannel(app.serverUrl, 'channel');
    app.server.as('bob').edit('p0', 'edited');
    disk.failNextWrite();
    expect(await bring(app)).toHaveProperty('error');
    expect(await getPostById(app.database, 'p0')).toBeUndefined();
    expect(await bring(app)).not.toHaveProperty('error');
    expect(await getPostById(app.database, 'p0')).toMatchObject({message: 'edited'});
  });

  test('misses nothing that is older than a reply that came with its opened thread', async () => {
    const app = await withHistory(2);
    const {server, serverUrl} = app;
    await fetchPostsForChannel(serverUrl, 'channel');
    server.addPost(aPost({id: 'missed', message: 'missed', create_at: 2000, update_at: 2000}));
    server.as('bob').reply('p0', 'later');
    await fetchPostThread(serverUrl, 'p0');

    await fetchPostsForChannel(serverUrl, 'channel');
    expect(await shown(app)).toContain('missed');
  });

  test('fetches the page again when all that was loaded has been deleted, also after a failure', async () => {
    const app = await withHistory(62);
    await fetchPostsForChannel(app.serverUrl, 'channel');
    numbered(62)
      .slice(2)
      .forEach(({id}) => app.server.as('bob').delete(id));
    app.server.answerWith(400, 'page=0', {times: 1});
    expect(await fetchPostsForChannel(app.serverUrl, 'channel')).toHaveProperty('error');
    expect(await fetchPostsForChannel(app.serverUrl, 'channel')).toMatchObject({actionType: 'RECEIVED_IN_CHANNEL'});
    expect(await shown(app)).toEqual(['p1', 'p0']);
  });

  test('leaves no gap when the user leaves and joins again while the changes are on their way', async () => {
    const app = await withHistory(3);
    const {server, serverUrl} = app;
    await fetchPostsForChannel(serverUrl, 'channel');
    server.as('bob').edit('p0', 'edited');
    const release = server.delayAnswer('since=', {times: 1});
    const fetching = fetchPostsForChannel(serverUrl, 'channel');
    await server.waitForRequest('since=');
    await leaveChannel(serverUrl, 'channel');
    await joinChannel(serverUrl, 'team', 'channel');
    release();
    await fetching;
    expect(await shown(app)).toEqual([expect.any(String), expect.any(String), 'p2', 'p1', 'edited']);
  });

  test('leaves no gap when more has changed than one answer tells', async () => {
    const app = await withHistory(1);
    await fetchPostsForChannel(app.serverUrl, 'channel');
    numbered(1010).forEach((post) => app.server.addPost(post));
    await fetchPostsForChannel(app.serverUrl, 'channel');
    const newest = numbered(1010).slice(-60).reverse();
    expect(await shown(app)).toEqual(newest.map(({message}) => message));
  });

  test('keeps an open thread when more has changed than one answer tells', async () => {
    const {server, serverUrl, database} = await withHistory(1);
    server.addPost(aPost({id: 'reply', root_id: 'p0', create_at: 1001}));
    await fetchPostsForChannel(serverUrl, 'channel');
    await fetchPostThread(serverUrl, 'p0');
    const leave = enterThread('p0');
    numbered(1010)
      .slice(2)
      .forEach((post) => server.addPost(post));
    await fetchPostsForChannel(serverUrl, 'channel');
    leave();
    expect(await queryPostsById(database, ['p0', 'reply']).fetchCount()).toBe(2);
  });

  test('keeps a message that arrives while the page that replaces too many changes is on its way', async () => {
    const app = await withHistory(1);
    const {server, serverUrl, database, operator} = app;
    await fetchPostsForChannel(serverUrl, 'channel');
    numbered(1010).forEach((post) => server.addPost(post));
    server.reset();
    const release = server.delayAnswer('page=0');
    const fetching = fetchPostsForChannel(serverUrl, 'channel');
    await server.waitForRequest('page=0');
    await delay(0);
    await database.write(await prepareNewPosts(operator, [server.as('alice').post('channel', 'mine')]));
    release();
    await fetching;
    expect((await shown(app)).slice(0, 2)).toEqual(['mine', 'p1009']);
    expect(await shown(app)).toHaveLength(61);
  });

  test('keeps what is stored while changes that are too long for one answer cannot be replaced', async () => {
    const app = await withHistory(1);
    await fetchPostsForChannel(app.serverUrl, 'channel');
    const props = {data: 'x'.repeat(700_000)};
    numbered(31).forEach((post) => app.server.addPost({...post, id: `long_${post.id}`, props}));
    const recover = app.server.answerWith(500, 'page=');
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p0']);
    recover();
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p30', 'p29', 'p28', 'p27', 'p26', 'p25']);
  });

  test('fills the gap between posts that came by events before the first fetch', async () => {
    const app = await withHistory(3);
    const [first, , last] = numbered(3);
    await app.database.write(await prepareNewPosts(app.operator, [first, last]));
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p2', 'p1', 'p0']);
  });

  test('a message that failed before the first fetch neither hides the history nor is lost', async () => {
    const app = await withHistory(2);
    app.server.drop('POST', {times: 1});
    await createPost(app.serverUrl, {channel_id: 'channel', root_id: '', message: 'hi', pending_post_id: 'user:1'});
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p1', 'p0']);
    expect(await getPostById(app.database, 'user:1')).toBeDefined();
  });

  test("one's own reply before the first fetch does not hide the history", async () => {
    const app = await signedInServer({config: {CollapsedThreads: 'always_on'}});
    numbered(2).forEach((post) => app.server.addPost(post));
    await fetchPostThread(app.serverUrl, 'p0');
    await createPost(app.serverUrl, {channel_id: 'channel', root_id: 'p0', message: 'reply'});
    await fetchPostsForChannel(app.serverUrl, 'channel');
    expect(await shown(app)).toEqual(['p1', 'p0']);
  });

  test('marks the channel as loading until it has ended, also in failure', async () => {
    const {server, serverUrl} = await withHistory(1);
    server.answerWith(403);
    const fetching = fetchPostsForChannel(serverUrl, 'channel');
    expect(EphemeralStore.isLoadingMessagesForChannel(serverUrl, 'channel')).toBe(true);
    expect(await fetching).toHaveProperty('error');
    expect(EphemeralStore.isLoadingMessagesForChannel(serverUrl, 'channel')).toBe(false);
  });

  test('stores the posts although their authors cannot be fetched, and asks for these again the next time', async () => {
    const app = await withHistory(1);
    const {server, serverUrl, database} = app;
    const carol = server.addUser({username: 'carol'});
    server.addPost(aPost({id: 'early', user_id: carol.id, message: 'hi'}));
    server.as('bob').post('channel', 'late');
    const relent = server.answerWith(403, '/users/');
    await fetchPostsForChannel(serverUrl, 'channel');
    expect(new Set(await shown(app))).toEqual(new Set(['late', 'hi', 'p0']));

    relent();
    await fetchPostsForChannel(serverUrl, 'channel');
    await eventually(async () => expect(await queryUsersByUsername(database, ['carol']).fetchCount()).toBe(1));
  });

  test('asks for people whose profiles had not come when the app was closed, and once for names of nobody', async () => {
    const {server, serverUrl, database} = await withHistory(1);
    server.addUser({username: 'carol'});
    server.as('bob').post('channel', 'Ask @carol or @nobody');
    const relent = server.answerWith(403, '/users/usernames');
    await fetchPostsForChannel(serverUrl, 'channel');
    await server.waitForRequest('/users/usernames');
    // As after a restart.
    forgetServer(serverUrl);
    relent();
    await fetchPostsForChannel(serverUrl, 'channel');
    await eventually(async () => expect(await queryUsersByUsername(database, ['carol']).fetchCount()).toBe(1));
    server.reset();
    await fetchPostsForChannel(serverUrl, 'channel');
    await delay(50);
    expect(server.requests).not.toContain('POST /api/v4/users/usernames');
  });

  test('asks only once more for an author whose account was deleted', async () => {
    const {server, serverUrl} = await withHistory(1);
    server.addPost(aPost({id: 'old', user_id: 'deleted'}));
    server.as('bob').post('channel', 'new');
    for (let opening = 0; opening < 4; opening++) {
      await fetchPostsForChannel(serverUrl, 'channel');
      await delay(50);
    }
    expect(server.requests.filter((request) => request.endsWith('/users/ids'))).toHaveLength(2);
  });
});

test('refreshing a list that shows nothing starts the channel anew', async () => {
  const app = await withHistory(2);
  await fetchPostsForChannel(app.serverUrl, 'channel');
  expect(await refreshPostsForChannel(app.serverUrl, 'channel')).toMatchObject({actionType: 'RECEIVED_SINCE'});
  expect(await refreshPostsForChannel(app.serverUrl, 'channel', true)).toMatchObject({order: ['p1', 'p0']});
  expect(await shown(app)).toEqual(['p1', 'p0']);
});

test('fetchPostAuthors asks only for the people who are not stored', async () => {
  const {server, serverUrl, database} = await signedInServer();
  const carol = server.addUser({username: 'carol'});
  server.addUser({username: 'dave'});
  await fetchPostAuthors(serverUrl, [aPost({user_id: carol.id}), aPost({message: '@here @alice @bob @Dave hi'})]);
  expect(new Set(server.received.map(({body}) => body))).toEqual(new Set([[carol.id], ['dave']]));
  expect(await queryUsersByUsername(database, ['carol', 'dave']).fetchCount()).toBe(2);
});

test('a person whose name was written before they had an account is fetched after the next synchronisation', async () => {
  const {server, serverUrl, database} = await signedInServer();
  await fetchPostAuthors(serverUrl, [aPost({message: '@dave joins on Monday'})]);
  server.addUser({username: 'dave'});
  await handleReconnect(serverUrl);
  await fetchPostAuthors(serverUrl, [aPost({message: 'Hello @dave'})]);
  expect(await queryUsersByUsername(database, ['dave']).fetchCount()).toBe(1);
});

test('the posts around a link and the pinned ones are stored outside the chunks of their channel', async () => {
  const {server, serverUrl, database} = await withHistory(9);
  server.addPost({id: 'p8', channel_id: 'channel', is_pinned: true});
  const {posts} = orThrow(await fetchPostsAround(serverUrl, 'channel', 'p4', 2));
  expect(posts.map(({id}) => id)).toEqual(['p6', 'p5', 'p4', 'p3', 'p2']);
  expect(await fetchPinnedPosts(serverUrl, 'channel')).toMatchObject({order: ['p8']});
  expect(await database.table('Post').fetchCount()).toBe(6);
  expect(await queryPostsInChannel(database, 'channel').fetchCount()).toBe(0);
});

test('a saved post that was deleted while the device was offline goes, unless it is so new that a copy may lack it', async () => {
  const ids = ['kept', 'deleted', 'new'];
  const saved = ids.map((name) => ({user_id: 'user', category: 'flagged_post', name, value: 'true'}));
  const {server, serverUrl, database, operator} = await signedInServer({
    posts: ids.map((id) => aPost({id, create_at: id === 'new' ? Date.now() : 1})),
  });
  await operator.handlePreferences({preferences: saved, prepareRecordsOnly: false});
  server.as('alice').request('PUT', '/api/v4/users/user/preferences', saved);
  ['deleted', 'new'].forEach((id) => server.as('alice').delete(id));

  await fetchSavedPosts(serverUrl);
  await eventually(async () => expect((await database.table('Post').fetchIds()).sort()).toEqual(['kept', 'new']));
});

test('fetchPostThread stores root, replies and thread, and tells while it runs', async () => {
  const {server, serverUrl, database} = await signedInServer({config: {CollapsedThreads: 'always_on'}});
  server.addPost(aPost({id: 'root'}));
  const reply = server.as('bob').reply('root', 'answer');
  const told: boolean[] = [];
  renderHook(() => told.push(useFetchingThreadState(serverUrl, 'root')));
  await act(() => fetchPostThread(serverUrl, 'root'));
  expect(told).toEqual([false, true, false]);
  expect(await (await getPostById(database, reply.id))?.hasReplies()).toBe(true);
  expect((await getThreadById(database, 'root'))?.replyCount).toBe(1);
});

test('a page written before a reply leaves the count of its thread alone, and a later one corrects it', async () => {
  const {server, serverUrl, database, client} = await signedInServer({
    config: {CollapsedThreads: 'always_on'},
    posts: [aPost({id: 'root'})],
  });
  const askServer = client.getPosts.bind(client);
  const asking = jest.spyOn(client, 'getPosts').mockImplementation(async (...options) => {
    const answer = await askServer(...options);
    await createPost(serverUrl, {channel_id: 'channel', root_id: 'root', message: 'answer'});
    return answer;
  });
  await fetchPosts(serverUrl, 'channel');
  expect(await getThreadById(database, 'root')).toMatchObject({replyCount: 1, isFollowing: true});

  asking.mockRestore();
  const [reply] = await queryPostReplies(database, 'root').fetch();
  server.as('alice').delete(reply.id);
  // The device has put its clock right meanwhile.
  const frozen = jest.spyOn(Date, 'now').mockReturnValue(Date.now() - HOUR);
  await fetchPosts(serverUrl, 'channel');
  frozen.mockRestore();
  expect((await getThreadById(database, 'root'))?.replyCount).toBe(0);
});

test('replies that were deleted meanwhile go with the next look into their thread, and no others', async () => {
  const replies = Array.from({length: 70}, (_, n) => aPost({id: `r${n}`, root_id: 'root', create_at: 2000 + n}));
  const unsent = aPost({id: 'user:1', pending_post_id: 'user:1', root_id: 'root', create_at: 3000});
  const {server, serverUrl, database} = await signedInServer({posts: [aPost({id: 'root'}), ...replies, unsent]});
  const gone = async () => {
    const stored = new Set(await database.table('Post').fetchIds());
    return [...replies, unsent].map(({id}) => id).filter((id) => !stored.has(id));
  };
  server.state.posts.delete('user:1');
  ['r3', 'r40', 'r69'].forEach((id) => (server.state.posts.require(id).delete_at = 5000));

  await fetchPostThread(serverUrl, 'root');
  expect(await gone()).toEqual(['r40', 'r69']);
  await fetchPostThread(serverUrl, 'root', {fromPost: 'r8', fromCreateAt: 2008});
  expect(await gone()).toEqual(['r3', 'r40', 'r69']);
});

test('replies stay that bear the same time as the last one of a page', async () => {
  const posts = numbered(102).map((post, n) => ({
    ...post,
    root_id: n ? 'p0' : '',
    create_at: 1000 + Math.floor(n / 4),
  }));
  const {serverUrl, database} = await signedInServer({posts});
  await fetchPostThread(serverUrl, 'p0');
  expect(await queryPostReplies(database, 'p0').fetchCount()).toBe(101);
});

test('a reply that has just come stays, though a lagging copy lacks it, but not one that was deleted soon', async () => {
  const deleted = aPost({id: 'deleted', root_id: 'root', create_at: Date.now() - 20 * SECOND});
  const {server, serverUrl, database} = await signedInServer({posts: [aPost({id: 'root'}), deleted]});
  server.state.posts.require('deleted').delete_at = Date.now();
  const body = structuredClone(server.as('alice').request('GET', '/api/v4/posts/root/thread'));
  await hearEvents(server, () => server.as('bob').post('channel', 'Just now', {id: 'reply', root_id: 'root'}));
  server.answerWith(200, '/posts/root/thread', {body});
  await fetchPostThread(serverUrl, 'root');
  expect(await queryPostReplies(database, 'root').fetchIds()).toEqual(['reply']);
});

test('unread channels are fetched ahead: conversations, then teams in order; one that fails is left out', async () => {
  const app = await signedInServer({
    prepare(server) {
      server.addTeam({id: 'second'});
      server.addChannel({id: 'of-second', team_id: 'second'});
      server.addChannel({id: 'direct', type: 'D'});
      ['archived', 'refused'].forEach((id) => server.addChannel({id}));
      for (const id of ['channel', 'of-second', 'direct', 'archived', 'refused']) {
        server.as('bob').post(id, `in ${id}`);
      }
    },
  });
  const {server, serverUrl, client} = app;
  const all = await client.getAllChannelsFromAllTeams(0, false);
  const channels = all.map((channel) => (channel.id === 'archived' ? {...channel, delete_at: 1} : channel));
  const members = await client.getAllMyChannelMembersFromAllTeams(0, 200);
  server.reset();
  server.answerWith(403, '/refused/');

  await fetchPostsForUnreadChannels(serverUrl, [{id: 'second'}, {id: 'team'}], channels, members);
  const asked = server.requests.map((line) => line.split('/')[4]);
  expect([...asked.slice(0, 2), ...asked.slice(2).sort()]).toEqual(['direct', 'of-second', 'channel', 'refused']);
  expect([await shown(app, 'direct'), await shown(app)]).toEqual([['in direct'], ['in channel']]);
});
