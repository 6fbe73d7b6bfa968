import {setTimeout as pause} from 'node:timers/promises';

import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';

import {storeCategories} from '@/actions/local/category';
import {switchToChannel} from '@/actions/local/channel_switch';
import {withManagedChannel} from '@/actions/local/managed_category';
import {setSystemValue} from '@/actions/local/system';
import {savePost} from '@/actions/remote/preference';
import {inTurnOf} from '@/actions/turns';
import {LONGEST_LAG_MS} from '@/actions/until_copied';
import {repeatSettingsSince} from '@/actions/websocket/handler';
import {socketClients} from '@/client/websocket/registry';
import {SECOND} from '@/constants/durations';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {queryCategoriesById} from '@/database/queries/category';
import {getMyChannel, isMuted, queryMyChannelSettingsByIds} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {querySavedPostsPreferences} from '@/database/queries/preference';
import {getCurrentChannelId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {NavigationStore} from '@/managers/navigation/store';
import * as slots from '@/managers/websocket/slots';
import {preciseNow} from '@/platform/time';

import {refetchCrossedChannels, refetchInTurn} from './crossed_events';
import {handleReconnect} from './reconnect';

test('a channel that opens while it is fetched once more stays read', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const startedAt = preciseNow();
  server.as('bob').post('channel', '@alice look');
  await handled();
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: true, mentionsCount: 1});

  const release = server.stall('/channels/channel/members/me');
  const refetching = refetchCrossedChannels(serverUrl, startedAt);
  await server.waitForRequest('/channels/channel/members/me');
  await switchToChannel(serverUrl, 'channel');
  release();
  await refetching;

  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: false, mentionsCount: 0});
});

test('a channel that cannot be fetched once more comes with another synchronisation', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const startedAt = preciseNow();
  server.as('bob').post('channel', 'Lunch?');
  await handled();
  slots.handleWebSocketEvent.fill(() => {});
  slots.handleReconnect.fill(handleReconnect);
  server.as('alice').view('channel');
  server.answerByProxy(404, '/channels/channel/members/me', {times: 1});
  stopClock();
  const refetching = refetchCrossedChannels(serverUrl, startedAt);
  await jest.advanceTimersByTimeAsync(SECOND);
  await refetching;

  await eventually(async () => {
    jest.advanceTimersByTime(SECOND);
    expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: false});
  });
});

test.each([
  {fault: 'answerWith', most: 1, isSlow: false},
  {fault: 'answerByProxy', most: 15, isSlow: false},
  {fault: 'answerByProxy', most: 15, isSlow: true},
] as const)('a server that always refuses a recount is asked for everything only now and then: %j', async (row) => {
  const {serverUrl, server} = await connectedServer();
  let answer = () => {};
  function synchronise() {
    // The last answer comes when the next synchronisation has begun.
    answer();
    answer = row.isSlow ? server.delayAnswer('/users/user/groups') : answer;
    // The event of this makes the synchronisation recount the channel. The app causes the same by reading the open one.
    server.as('alice').view('channel');
    return handleReconnect(serverUrl);
  }
  slots.handleReconnect.fill(synchronise);
  server[row.fault](400, '/channels/channel/members/me');
  stopClock();
  // A synchronisation that follows a gap at once is repeated in any case.
  Object.assign(socketClients.get(serverUrl) ?? {}, {gapEndedAt: -Infinity});
  await synchronise();
  for (let seconds = 0; seconds < 600; seconds += 10) {
    await jest.advanceTimersByTimeAsync(10 * SECOND);
    await pause(30);
  }
  expect(server.requests).toContain('GET /api/v4/channels/channel/members/me');
  expect(server.requests.filter((request) => request === 'GET /api/v4/config/client').length).toBeLessThanOrEqual(
    row.most,
  );
});

test('a channel that is read elsewhere stays read, however late it is fetched once more', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const startedAt = preciseNow();
  server.as('bob').post('channel', 'Lunch?');
  await handled();
  const release = server.stall(/channels\/channel$/);
  stopClock();
  const refetching = refetchCrossedChannels(serverUrl, startedAt);
  await jest.advanceTimersByTimeAsync(SECOND);
  await server.waitForRequest(/channels\/channel$/);
  server.as('alice').view('channel');
  for (let seconds = 0; seconds < 20; seconds++) {
    await jest.advanceTimersByTimeAsync(SECOND);
  }
  release();
  await refetching;
  await handled();
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: false});
});

test('whoever has lost the open channel by the time it is fetched once more is told, and led out of it', async () => {
  const config = {EnableManagedChannelCategories: 'true'};
  const {serverUrl, database, server, handled} = await connectedServer({currentChannelId: 'channel', config});
  const managed = await withManagedChannel(database, 'team', 'Sales', 'channel');
  await storeCategories(serverUrl, managed, {prepareRecordsOnly: false});
  NavigationStore.updateFromNavigationState({routes: [{name: Screens.CHANNEL}]});
  const alert = listenTo(Events.LEAVE_CHANNEL);
  const startedAt = preciseNow();
  server.as('bob').post('channel', 'Bye');
  await handled();
  // The event of the loss is still on its way.
  server.state.channelMembers.delete('channel', 'user');
  await refetchCrossedChannels(serverUrl, startedAt);

  expect(alert.mock.calls).toEqual([['Channel']]);
  expect(await getCurrentChannelId(database)).toBe('');
  expect(await getMyChannel(database, 'channel')).toBeUndefined();
  expect(await queryCategoriesById(database, [managed[0].id]).fetchCount()).toBe(0);
});

test("a proxy's error page takes nobody out of the open channel", async () => {
  const {serverUrl, database, server, handled} = await connectedServer({currentChannelId: 'channel'});
  const startedAt = preciseNow();
  server.as('bob').post('channel', 'Lunch?');
  await handled();
  server.answerWith(403, '/channels/channel/members/me', {body: '<html>Blocked</html>'});
  await refetchCrossedChannels(serverUrl, startedAt);

  expect(await getCurrentChannelId(database)).toBe('channel');
  expect(await getMyChannel(database, 'channel')).toBeDefined();
});

test('a channel that is muted while it is fetched once more stays muted', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const release = server.stall(/channels\/channel$/);
  const refetching = refetchInTurn(serverUrl, 'channel');
  await server.waitForRequest(/channels\/channel$/);
  server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'});
  await handled();
  release();
  await refetching;
  await eventually(async () => expect(await isMutedHere(database)).toBe(true));
});

test('a channel that is muted while a synchronisation waits stays muted, also when another one overtakes it', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const alice = server.as('alice');
  const olderAnswer = structuredClone(alice.request('GET', '/api/v4/users/user/teams/team/channels/members'));
  server.answerWith(200, '/team/channels/members', {body: olderAnswer, times: 1});
  const release = server.stall('/channels/categories', {times: 1});
  const synchronising = handleReconnect(serverUrl);
  await server.waitForRequest('/channels/categories');
  alice.request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'});
  await handled();
  await handleReconnect(serverUrl);
  await server.waitForRequest('/users/user/groups');
  release();
  await synchronising;

  await eventually(async () => expect(await isMutedHere(database)).toBe(true));
});

test('a message that is saved while a synchronisation waits seems unsaved for a moment at most', async () => {
  const {serverUrl, server, database, handled} = await connectedServer({posts: [aPost({id: 'now'})]});
  const release = server.stall('/channels/members');
  const synchronising = handleReconnect(serverUrl);
  await Promise.all(['/preferences', '/channels/members'].map(server.waitForRequest));
  await savePost(serverUrl, 'now', true);
  await handled();
  release();
  await synchronising;
  await pause(SECOND);
  expect(await querySavedPostsPreferences(database).fetchCount()).toBe(1);
});

test('a channel that was muted right before a synchronisation stays muted, though the server reads from a copy that lags', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  await setSystemValue(serverUrl, 'COPIES_SEEN_AT', Date.now());
  server.lag(500);
  server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'});
  await handled();
  await handleReconnect(serverUrl);
  await handled();
  expect(await isMutedHere(database)).toBe(true);
});

test('a channel that was muted, and no longer is since a gap, stays so when an older synchronisation ends', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const startedAt = preciseNow();
  const member = server.state.channelMembers.get('channel', 'user');
  server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'});
  await handled();
  Object.assign(member?.notify_props ?? {}, {mark_unread: 'all'});
  await pause(LONGEST_LAG_MS);
  await handleReconnect(serverUrl);
  await repeatSettingsSince(serverUrl, startedAt);
  expect(await isMutedHere(database)).toBe(false);
});

test('whoever is added to a group while their groups are fetched stays in it', async () => {
  const {serverUrl, database, server, handled} = await connectedServer({
    prepare: (practice) => practice.addGroup({id: 'old', name: 'old', members: ['alice']}),
  });
  const release = server.delayAnswer('/users/user/groups');
  await handleReconnect(serverUrl);
  await server.waitForRequest('/users/user/groups');
  await pause(50);
  server.addGroup({id: 'new', name: 'new', members: ['alice']});
  await pause(50);
  release();
  await handled();
  await eventually(async () =>
    expect((await database.table('GroupMembership').fetchIds()).sort()).toEqual(['new-user', 'old-user']),
  );
});

async function isMutedHere(database: Database) {
  return isMuted((await queryMyChannelSettingsByIds(database, ['channel']).fetchFirst())?.notifyProps);
}

test.each(['/teams/team/threads', '/channels/channel/members/me'])(
  'new messages wait only for a while when a synchronisation gets no answer to %s',
  async (route) => {
    const root = aPost({id: 'root', create_at: Date.now()});
    const app = await connectedServer({config: {CollapsedThreads: 'always_on'}, posts: [root]});
    const {serverUrl, database, server} = app;
    const alice = server.as('alice');
    server.as('bob').reply('root', 'answer');
    alice.request('PUT', '/api/v4/users/user/teams/team/threads/root/following');
    await app.handled();
    server.stall(route);
    // Only an event brings a message then.
    server.answerWith(400, '/channels/channel/posts');
    stopClock();
    const synchronising = handleReconnect(serverUrl);
    server.as('bob').post('channel', 'meanwhile');
    await synchronising;
    await eventually(() => {
      jest.advanceTimersByTime(1);
      expect(server.received.some(({url}) => url.includes(route))).toBe(true);
    });
    alice.request('PUT', `/api/v4/users/user/teams/team/threads/root/read/${Date.now()}`);
    const {id} = server.as('bob').post('channel', 'afterwards');

    for (let seconds = 0; seconds < 20; seconds++) {
      await jest.advanceTimersByTimeAsync(SECOND);
      await pause(20);
    }
    expect(await getPostById(database, id)).toBeDefined();
  },
);

test('an event that waits for its turn is not lost, though a lagging synchronisation overtakes it', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  let release = () => {};
  const earlier = inTurnOf(serverUrl, ['channel'], () => new Promise<void>((resolve) => (release = resolve)));
  await setSystemValue(serverUrl, 'COPIES_SEEN_AT', Date.now());
  server.lag(500);
  const {id} = server.as('bob').post('channel', 'Lunch?');
  await pause(50);
  await handleReconnect(serverUrl);
  release();
  await earlier;
  await handled();
  expect(await getPostById(database, id)).toBeDefined();
});

test('what only an event tells is kept when a synchronisation overtakes it', async () => {
  const secrets = ['burned', 'revealed'].map((id) =>
    aPost({id, type: 'burn_on_read', message: 'secret', user_id: 'other', create_at: Date.now()}),
  );
  const {serverUrl, database, server, handled} = await connectedServer({posts: secrets});
  const release = server.stall('/users/ids', {times: 1});
  const answer = aPost({id: 'answer', type: 'system_ephemeral', user_id: 'bot'});
  server.emit('ephemeral_message', {post: JSON.stringify(answer)}, {channel_id: 'channel'});
  server.as('alice').request('DELETE', '/api/v4/posts/burned/burn');
  server.as('alice').request('GET', '/api/v4/posts/revealed/reveal');
  await server.waitForRequest('/users/ids');
  await handleReconnect(serverUrl);
  release();
  await handled();

  expect(await getPostById(database, 'answer')).toBeDefined();
  expect(await getPostById(database, 'burned')).toBeUndefined();
  expect(await getPostById(database, 'revealed')).toMatchObject({metadata: {recipients: ['user']}});
});
