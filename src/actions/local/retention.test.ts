import type {ChatServer} from '@chat_server/server';
import {aPost} from '@test/fixtures';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';
import {firstIdsOf} from '@test/streams';

import {fetchPinnedPosts, fetchPostsBefore, fetchPostsForChannel, fetchPostThread} from '@/actions/remote/post';
import {fetchDataRetentionPolicy} from '@/actions/remote/retention';
import {DAY} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {getDraft} from '@/database/queries/draft';
import {observeShownReplies, queryShownPosts} from '@/database/queries/shown_posts';
import {getGranularDataRetentionPolicies, getLastGlobalDataRetentionRun} from '@/database/queries/system';
import {queryThreadsInTeam} from '@/database/queries/thread';
import {NavigationStore} from '@/managers/navigation/store';
import {setCurrentThreadId} from '@/managers/reading';
import {files} from '@/platform/files';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {getLocalFilePathFromFile} from '@/utils/file/cache';

import {updateDraftMessage} from './draft';
import {dataRetentionCleanup, updateLastDataRetentionRun} from './retention';

const daysAgo = (days: number) => Date.now() - days * DAY;

afterEach(() => jest.restoreAllMocks());

test('without a policy two weeks are kept, with the copies of their files, and all that the user has not sent', async () => {
  const {serverUrl, database} = await signedInServer({
    posts: [
      aPost({id: 'old', create_at: daysAgo(16)}),
      aPost({id: 'user:1', pending_post_id: 'user:1', create_at: daysAgo(16)}),
      aPost({id: 'young', create_at: daysAgo(13)}),
    ],
  });
  await updateDraftMessage(serverUrl, 'channel', 'old', 'reply');
  const downloads = ['old', 'young'].map((postId) => ({id: `file${postId}`, postId, name: 'film.mp4'}));
  const stored = await storeRows(database.table('File'), ...downloads);
  const paths = stored.map((file) => getLocalFilePathFromFile(serverUrl, file));
  await Promise.all(paths.map((path) => files.writeText(path, 'Film')));
  await dataRetentionCleanup(serverUrl);
  expect((await database.table('Post').fetchIds()).sort()).toEqual(['user:1', 'young']);
  expect(paths.map((path) => files.exists(path))).toEqual([false, true]);
  expect(await getDraft(database, 'channel', 'old')).toBeDefined();
});

test('what was cleared leaves no holes: old posts that come back lie apart, and quiet channels are fetched anew', async () => {
  const {serverUrl, database} = await signedInServer({
    prepare: (server) => server.addChannel({id: 'quiet'}),
    posts: [
      aPost({id: 'pinned', create_at: daysAgo(30), is_pinned: true}),
      aPost({id: 'between', create_at: daysAgo(16)}),
      aPost({id: 'young', create_at: daysAgo(13)}),
      aPost({id: 'silence', channel_id: 'quiet', create_at: daysAgo(20)}),
    ],
  });
  const shown = (channelId: string) =>
    queryShownPosts(database, channelId, {anchor: Date.now(), depth: 100}).fetchIds();
  await fetchPostsForChannel(serverUrl, 'quiet');
  await dataRetentionCleanup(serverUrl);
  await fetchPinnedPosts(serverUrl, 'channel');
  expect(await shown('channel')).toEqual(['young']);
  await fetchPostsBefore(serverUrl, 'channel', 'young');
  expect(await shown('channel')).toEqual(['young', 'between', 'pinned']);
  await fetchPostsForChannel(serverUrl, 'quiet');
  expect(await shown('quiet')).toEqual(['silence']);
});

describe('what the user is reading', () => {
  const posts = [
    aPost({id: 'beginning', create_at: daysAgo(40)}),
    aPost({id: 'end', create_at: daysAgo(20)}),
    aPost({id: 'root', channel_id: 'quiet', create_at: daysAgo(40)}),
    aPost({id: 'reply', channel_id: 'quiet', root_id: 'root', create_at: daysAgo(30)}),
    aPost({id: 'beside', channel_id: 'quiet', create_at: daysAgo(20)}),
  ];
  const inQuietChannel = {prepare: (server: ChatServer) => server.addChannel({id: 'quiet'}), posts};

  afterEach(() => {
    setCurrentThreadId('');
    NavigationStore.reset();
  });

  test('stays without a policy, in the open channel and in a thread of another one', async () => {
    const {serverUrl, database} = await signedInServer({...inQuietChannel, currentChannelId: 'channel'});
    await fetchPostThread(serverUrl, 'root');
    setCurrentThreadId('root');
    await dataRetentionCleanup(serverUrl);
    const window = {anchor: Date.now(), depth: 100};
    expect(await queryShownPosts(database, 'channel', window).fetchIds()).toEqual(['end', 'beginning']);
    expect(await firstIdsOf(observeShownReplies(database, 'root'))).toEqual(['reply']);
    expect((await database.table('Post').fetchIds()).sort()).toEqual(['beginning', 'end', 'reply', 'root']);
  });

  test('stays without a policy in a list of posts, until a synchronisation after that was closed', async () => {
    const {serverUrl, database} = await signedInServer(inQuietChannel);
    NavigationStore.updateFromNavigationState({routes: [{name: Screens.PERMALINK}]});
    await dataRetentionCleanup(serverUrl);
    expect(await database.table('Post').fetchCount()).toBe(5);
    NavigationStore.reset();
    await dataRetentionCleanup(serverUrl);
    expect(await database.table('Post').fetchCount()).toBe(0);
  });

  test('goes all the same where a policy demands it', async () => {
    const config = {DataRetentionEnableMessageDeletion: 'true', DataRetentionMessageRetentionCutoff: `${daysAgo(25)}`};
    const {serverUrl, database} = await signedInServer({...inQuietChannel, config, currentChannelId: 'channel'});
    await fetchDataRetentionPolicy(serverUrl);
    setCurrentThreadId('root');
    NavigationStore.updateFromNavigationState({routes: [{name: Screens.PERMALINK}]});
    await dataRetentionCleanup(serverUrl);
    expect((await database.table('Post').fetchIds()).sort()).toEqual(['beside', 'end']);
  });
});

test('a policy leaves what the user has not sent, also to a thread that it deletes', async () => {
  const unsent = (id: string, root_id = '') => aPost({id, pending_post_id: id, root_id, create_at: daysAgo(3)});
  const {serverUrl, database} = await signedInServer({
    config: {DataRetentionEnableMessageDeletion: 'true', DataRetentionMessageRetentionCutoff: `${daysAgo(2)}`},
    posts: [aPost({id: 'root', create_at: daysAgo(4)}), unsent('user:1'), unsent('user:2', 'root')],
  });
  await fetchDataRetentionPolicy(serverUrl);
  await dataRetentionCleanup(serverUrl);
  expect(await database.table('Post').fetchIds()).toEqual(['user:1']);
  expect(await getDraft(database, 'channel', 'root')).toBeDefined();
});

test('a followed thread stays in the list, however old its first message', async () => {
  const {serverUrl, database, operator} = await signedInServer({
    posts: [aPost({id: 'root', create_at: daysAgo(30)}), aPost({id: 'reply', root_id: 'root', create_at: daysAgo(1)})],
  });
  const thread = {id: 'root', is_following: true, reply_count: 1, last_reply_at: daysAgo(1), participants: []};
  await operator.handleThreads({threads: [thread], teamId: 'team', prepareRecordsOnly: false});
  await dataRetentionCleanup(serverUrl);
  expect(await queryThreadsInTeam(database, 'team', {isFollowing: true}).fetchIds()).toEqual(['root']);
});

test('a channel’s policy holds before its team’s, and that before the global one', async () => {
  const channelIds = ['channel', 'longer', 'for-ever', 'direct'];
  const {serverUrl, database} = await signedInServer({
    config: {DataRetentionEnableMessageDeletion: 'true', DataRetentionMessageRetentionCutoff: `${daysAgo(2)}`},
    prepare(server) {
      channelIds.slice(1).forEach((id) => server.addChannel({id, type: id === 'direct' ? 'D' : 'O'}));
      const days = {team: 10, longer: 30, 'for-ever': -1};
      Object.entries(days).forEach(([id, post_duration]) => server.state.retentionPolicies.set(id, {post_duration}));
    },
    posts: channelIds.flatMap((channel_id) =>
      [1, 5, 20, 40].map((age) => aPost({id: `${channel_id} ${age}`, channel_id, create_at: daysAgo(age)})),
    ),
  });
  await fetchDataRetentionPolicy(serverUrl);
  await dataRetentionCleanup(serverUrl);
  const kept = channelIds.map((channelId) => database.table('Post').where({channelId}).fetchCount());
  expect(await Promise.all(kept)).toEqual([2, 3, 4, 1]);
});

test('policies are fetched page by page, and stored only when all have come', async () => {
  const {serverUrl, database, server} = await signedInServer();
  for (let number = 0; number < 130; number++) {
    server.state.retentionPolicies.set(server.addChannel().id, {post_duration: 5});
  }
  server.answerWith(403, 'page=2', {times: 1});
  expect(await fetchDataRetentionPolicy(serverUrl)).toHaveProperty('error');
  expect(await getGranularDataRetentionPolicies(database)).toBeUndefined();
  await fetchDataRetentionPolicy(serverUrl);
  expect((await getGranularDataRetentionPolicies(database))?.channel).toHaveLength(130);
});

test('the clean-up runs once a day, and again after a failure', async () => {
  const posts = Array.from({length: 2500}, (_, number) => aPost({id: `p${number}`, create_at: number + 1}));
  const {serverUrl, database} = await signedInServer({posts});
  const left = () => database.table('Post').fetchCount();
  await updateLastDataRetentionRun(serverUrl);
  await dataRetentionCleanup(serverUrl);
  expect(await left()).toBe(2500);

  const lastNight = new Date().setHours(0, -1);
  await updateLastDataRetentionRun(serverUrl, lastNight);
  disk.failNextWrite();
  expect(await dataRetentionCleanup(serverUrl)).toHaveProperty('error');
  expect([await left(), await getLastGlobalDataRetentionRun(database)]).toEqual([2500, lastNight]);
  await dataRetentionCleanup(serverUrl);
  expect(await left()).toBe(0);
});
