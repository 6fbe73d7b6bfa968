import type {ChatServer} from '@chat_server/server';
import {presentThread} from '@chat_server/state/thread';
import {aPost} from '@test/fixtures';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {markThreadAsViewed} from '@/actions/local/thread';
import {getCommonSystemValues} from '@/database/queries/system';
import {getTeamThreadsSyncData, getThreadById, queryThreadsInTeam} from '@/database/queries/thread';
import {connectRouter} from '@/managers/navigation/root';
import {getCurrentThreadId, setCurrentThreadId} from '@/managers/reading';
import {SnackBarStore} from '@/managers/snack_bar';
import {testDevice} from '@/platform/testing';

import {fetchPostThread} from './post';
import {
  fetchAndSwitchToThread,
  markThreadAsRead,
  markThreadAsUnread,
  updateTeamThreadsAsRead,
  updateThreadFollowing,
} from './thread';
import {batchTeamThreadSync, fetchThreads, loadEarlierThreads, syncTeamThreads, fetchTeamsThreads} from './thread_sync';

const config = {CollapsedThreads: 'always_on'};

/** Begun by alice and answered by `replier`: bob's answer is unread. */
function addThread(server: ChatServer, id: string, {channelId = 'channel', replier = 'bob'} = {}) {
  server.as('alice').post(channelId, id, {id});
  server.as(replier).reply(id, 'answer');
}

function addSecondTeam(server: ChatServer) {
  server.addTeam({id: 'second'});
  server.addChannel({id: 'far', team_id: 'second'});
  addThread(server, 'far-thread', {channelId: 'far'});
}

async function listed({database}: SignedInServer, teamId = 'team') {
  const {earliest} = (await getTeamThreadsSyncData(database, teamId)) ?? {};
  return queryThreadsInTeam(database, teamId, {isFollowing: true, sort: true, earliest}).fetchIds();
}

describe('synchronising', () => {
  test('the first sync brings the newest page and all that is unread; scrolling brings the rest', async () => {
    const app = await signedInServer({config});
    addThread(app.server, 'unread');
    for (let number = 0; number < 62; number++) {
      addThread(app.server, `t${number}`, {replier: 'alice'});
    }
    await syncTeamThreads(app.serverUrl, 'team');
    expect(await listed(app)).toHaveLength(60);
    expect((await getThreadById(app.database, 'unread'))?.unreadReplies).toBe(1);
    await loadEarlierThreads(app.serverUrl, 'team', 't2');
    expect((await listed(app)).slice(-4)).toEqual(['t2', 't1', 't0', 'unread']);
  });

  test('a later sync asks for what has changed, and can do without the unread list', async () => {
    const prepare = (server: ChatServer) => ['old', 'a', 'b'].forEach((id) => addThread(server, id));
    const app = await signedInServer({config, prepare});
    const {server, serverUrl, database} = app;
    await syncTeamThreads(serverUrl, 'team');
    const known = (await getTeamThreadsSyncData(database, 'team'))?.latest ?? 0;
    server.as('alice').delete('a');
    addThread(server, 'c');
    server.answerWith(403, 'unread=true');
    await syncTeamThreads(serverUrl, 'team');
    await server.waitForRequest(`since=${known + 1}&`);
    expect(await listed(app)).toEqual(['c', 'b', 'old']);
    expect((await getThreadById(database, 'old'))?.unreadReplies).toBe(1);
  });

  test.each([
    {name: 'among the newest', id: 't61', refresh: false},
    {name: 'beyond the first page, at a refresh', id: 't1', refresh: true},
  ])('a read thread that was unfollowed elsewhere leaves the list: $name', async ({id, refresh}) => {
    const app = await signedInServer({config});
    for (let number = 0; number < 63; number++) {
      addThread(app.server, `t${number}`, {replier: 'alice'});
    }
    await syncTeamThreads(app.serverUrl, 'team');
    await loadEarlierThreads(app.serverUrl, 'team', 't3');
    const before = await listed(app);
    app.server.as('alice').request('DELETE', `/api/v4/users/me/teams/team/threads/${id}/following`);
    await syncTeamThreads(app.serverUrl, 'team', {refresh});
    expect(before).toContain(id);
    expect(await listed(app)).toEqual(before.filter((each) => each !== id));
  });

  test('a first sync that lacks a part does not count', async () => {
    const app = await signedInServer({config, prepare: (server) => addThread(server, 'a')});
    app.server.answerWith(403, 'unread=true');
    expect(await syncTeamThreads(app.serverUrl, 'team')).toHaveProperty('error');
    expect(await getTeamThreadsSyncData(app.database, 'team')).toBeUndefined();
  });

  test('a team that fails costs the others nothing', async () => {
    const app = await signedInServer({config, prepare: addSecondTeam});
    app.server.answerWith(403, '/teams/team/');
    await fetchTeamsThreads(app.serverUrl, [{id: 'team'}, {id: 'second'}]);
    expect(await listed(app, 'second')).toEqual(['far-thread']);
  });

  test('the thread of a conversation is listed in every team, though it comes with one alone', async () => {
    const prepare = (server: ChatServer) => {
      addSecondTeam(server);
      addThread(server, 'direct', {channelId: server.addConversation('alice', 'bob').id});
    };
    const app = await signedInServer({config, prepare});
    await syncTeamThreads(app.serverUrl, 'team');
    await fetchTeamsThreads(app.serverUrl, [{id: 'second'}]);
    expect(await listed(app, 'second')).toEqual(['direct', 'far-thread']);
  });

  test('paging ends when a server repeats its page', async () => {
    const {server, serverUrl} = await signedInServer({config});
    server.answerWith(200, 'threads', {body: {threads: [{id: 'same'}]}});
    const {threads} = orThrow(await fetchThreads(serverUrl, 'team', {perPage: 1}));
    expect([threads, server.requests.length]).toEqual([[{id: 'same', is_following: true}], 2]);
  });

  test.each([
    {name: 'each team once, and conversations with the first', burst: ['team', '', 'second', 'team']},
    {name: 'conversations with the current team when that was not asked for', burst: ['', 'second']},
  ])('a burst of requests syncs $name', async ({burst}) => {
    const {server, serverUrl} = await signedInServer({config, prepare: addSecondTeam});
    for (const teamId of burst) {
      await batchTeamThreadSync(serverUrl, teamId);
    }
    await server.waitForRequest(() => server.requests.length === 4);
    const asked = server.received.map(({url}) => /teams\/(\w+).*excludeDirect=(\w+)/.exec(url)?.slice(1).join() ?? url);
    expect(asked.sort()).toEqual(['second,true', 'second,true', 'team,false', 'team,false']);
  });
});

test('a thread is marked read, unread and unfollowed, here and on the server', async () => {
  const {server, serverUrl, database} = await signedInServer({config, prepare: (each) => addThread(each, 'root')});
  await syncTeamThreads(serverUrl, 'team');
  const thread = await getThreadById(database, 'root');
  const createAt = server.state.posts.require('root').create_at;

  await markThreadAsRead(serverUrl, '', 'root');
  expect(thread?.unreadReplies).toBe(0);
  await markThreadAsUnread(serverUrl, '', 'root', 'root');
  expect([thread?.unreadReplies, thread?.viewedAt, thread?.lastViewedAt]).toEqual([1, createAt - 1, createAt - 1]);
  await updateTeamThreadsAsRead(serverUrl, 'team');
  expect(thread?.unreadReplies).toBe(0);
  await updateThreadFollowing(serverUrl, '', 'root', false);
  expect([thread?.isFollowing, thread?.replyCount]).toEqual([false, 1]);
});

test('what is repeated after a failure does not undo what was marked since', async () => {
  const {server, serverUrl} = await signedInServer({config, prepare: (each) => addThread(each, 'root')});
  await syncTeamThreads(serverUrl, 'team');
  server.drop('/read/', {times: 1});
  const reading = markThreadAsRead(serverUrl, '', 'root');
  await server.waitForRequest('/read/');
  await Promise.all([reading, markThreadAsUnread(serverUrl, '', 'root', 'root')]);
  expect(presentThread(server.state, server.state.posts.require('root'), 'user').unread_replies).toBe(1);
});

test('a reply that has not reached the open thread stays as it was, read or unread', async () => {
  const {server, serverUrl} = await signedInServer({config, prepare: (each) => addThread(each, 'root')});
  const unreadReplies = () => presentThread(server.state, server.state.posts.require('root'), 'user').unread_replies;
  await syncTeamThreads(serverUrl, 'team');
  await markThreadAsRead(serverUrl, '', 'root');
  setCurrentThreadId('root');
  await markThreadAsRead(serverUrl, '', 'root');
  expect(unreadReplies()).toBe(0);

  await fetchPostThread(serverUrl, 'root');
  server.as('bob').reply('root', 'Are you coming?');
  await markThreadAsViewed(serverUrl, 'root');
  await markThreadAsRead(serverUrl, '', 'root');
  expect(unreadReplies()).toBe(1);
});

describe('fetchAndSwitchToThread', () => {
  function atHome() {
    connectRouter(testDevice.router.port);
    testDevice.router.setStack('(home)', 'channel_list');
  }

  test('opens a stored thread before the server has answered', async () => {
    const {server, serverUrl} = await signedInServer({posts: [aPost()]});
    atHome();
    server.stall();
    expect(await fetchAndSwitchToThread(serverUrl, 'post')).toEqual({});
    expect(JSON.stringify(testDevice.router.moves())).toContain('/thread');
    expect(getCurrentThreadId()).toBe('post');
  });

  test.each([
    {isFromNotification: true, above: ['permalink'], moves: [{kind: 'dismissTo', pathname: '/(authenticated)/thread'}]},
    {isFromNotification: true, above: [], moves: []},
    {isFromNotification: false, above: [], moves: []},
  ])('of the open thread, closes only what lies above that: %j', async ({isFromNotification, above, moves}) => {
    const {serverUrl} = await signedInServer({posts: [aPost()]});
    connectRouter(testDevice.router.port);
    testDevice.router.setStack('(home)', 'channel', 'thread', ...above);
    setCurrentThreadId('post');
    await fetchAndSwitchToThread(serverUrl, 'post', {isFromNotification});
    expect(testDevice.router.moves()).toMatchObject(moves);
  });

  test('fetches a root that is not stored, and goes to its team only from a notice, which closes what lies beneath', async () => {
    const {serverUrl, database} = await signedInServer({prepare: addSecondTeam});
    const getTeam = async () => (await getCommonSystemValues(database)).currentTeamId;
    atHome();
    await fetchAndSwitchToThread(serverUrl, 'far-thread');
    expect([await getTeam(), getCurrentThreadId()]).toEqual(['team', 'far-thread']);
    setCurrentThreadId('');
    await fetchAndSwitchToThread(serverUrl, 'far-thread', {isFromNotification: true});
    expect(await getCommonSystemValues(database)).toMatchObject({currentTeamId: 'second', currentChannelId: 'far'});
  });

  test('goes nowhere when there is no such post, and gives the reason', async () => {
    const {serverUrl} = await signedInServer();
    atHome();
    const earlier = getCurrentThreadId();
    expect(await fetchAndSwitchToThread(serverUrl, 'nothing')).toMatchObject({error: {status_code: 404}});
    expect([testDevice.router.moves(), getCurrentThreadId()]).toEqual([[], earlier]);
    expect(SnackBarStore.get()).toMatchObject({barType: 'ACTION_FAILED'});
  });
});
