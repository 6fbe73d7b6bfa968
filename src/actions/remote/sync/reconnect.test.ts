import {setTimeout as pause} from 'node:timers/promises';

import {moveChannel} from '@chat_server/state/administration';
import {archiveChannel} from '@chat_server/state/channel';
import {removeFromChannel} from '@chat_server/state/member';
import {stopClock} from '@test/clock';
import {connectedServer, reconnect} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aChannel, aPost, aPreference, aPropertyValue} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {logged} from '@test/log';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';
import {waitFor} from '@testing-library/react-native';
import {firstValueFrom, map} from 'rxjs';

import {storeMyChannelsForTeam} from '@/actions/local/channel_store';
import {switchToChannel} from '@/actions/local/channel_switch';
import {updateDraftMessage} from '@/actions/local/draft';
import {setCurrentTeamAndChannelId} from '@/actions/local/system';
import {addTeamToTeamHistory} from '@/actions/local/team_history';
import {toggleFavoriteChannel} from '@/actions/remote/category';
import {loseChannel} from '@/actions/remote/channel_join';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {makeDirectChannel} from '@/actions/remote/direct_channel';
import {openNotification} from '@/actions/remote/notification';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {createScheduledPost} from '@/actions/remote/scheduled_post_create';
import {addCurrentUserToTeam} from '@/actions/remote/team_member';
import {handleTeamChange} from '@/actions/remote/team_switch';
import {LONGEST_LAG_MS} from '@/actions/until_copied';
import {handleWebSocketEvent} from '@/actions/websocket/dispatcher';
import {POSTS} from '@/constants/action_type';
import {DAY, MINUTE, SECOND} from '@/constants/durations';
import {Events} from '@/constants/events';
import {getChannelCategory} from '@/database/queries/category';
import {
  getChannelById,
  getMyChannel,
  isMuted,
  queryAllChannels,
  queryMyChannelSettingsByIds,
} from '@/database/queries/channel';
import {getConfig} from '@/database/queries/config';
import {getDraft} from '@/database/queries/draft';
import {getPostById, queryPostsById} from '@/database/queries/post';
import {queryRoles, queryRolesByNames} from '@/database/queries/role';
import {observeScheduledPostsForTeam, queryScheduledPost} from '@/database/queries/scheduled_post';
import {observeShownReplies} from '@/database/queries/shown_posts';
import {getCurrentTeamId, getLastFullSync, getLicense} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {getThreadById} from '@/database/queries/thread';
import {getUserById} from '@/database/queries/user';
import {NavigationStore} from '@/managers/navigation/store';
import {beginReading, enterThread} from '@/managers/reading';
import {setGateClosed} from '@/managers/security/cover';
import {noteEverythingStored, noteSyncBegins, synchroniseAgain} from '@/managers/websocket/resync';
import * as slots from '@/managers/websocket/slots';
import {testDevice} from '@/platform/testing';
import {preciseNow} from '@/platform/time';
import {delay} from '@/utils/promises';

import {getCurrentTeamAndChannel} from './landing';
import {handleReconnect} from './reconnect';
import {retryInitialChannel, retryInitialTeamAndChannel} from './retry';

const threadsPreference = (value: string) =>
  aPreference({user_id: 'user', category: 'display_settings', name: 'collapsed_reply_threads', value});

const withSecondTeam = (server: SignedInServer['server']) => {
  server.addTeam({id: 'second', name: 'second', display_name: 'Zebras'});
  server.addChannel({id: 'far', team_id: 'second', name: 'far'});
};

/** Also waits for the deferred work. Its last request is the one for the user's groups. */
async function synchronise({serverUrl, server}: Pick<SignedInServer, 'serverUrl' | 'server'>) {
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  await server.waitForRequest('/users/user/groups');
}

afterEach(() => {
  NavigationStore.reset();
  setGateClosed('device authentication', false);
});

test('brings in what happened meanwhile: the open channel at once, the other teams afterwards', async () => {
  const app = await signedInServer({currentChannelId: 'channel'});
  const {serverUrl, database, server} = app;
  NavigationStore.updateFromNavigationState({routes: [{name: 'channel'}]});
  const missed = server.as('bob').post('channel', 'missed');
  withSecondTeam(server);
  const unread = server.as('bob').post('far', 'unread');
  const later = {channel_id: 'far', message: 'later', scheduled_at: Date.now() + DAY};
  server.as('alice').request('POST', '/api/v4/posts/schedule', later);
  const release = server.stall('/teams/second/channels');

  const startedAt = Date.now();
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  expect(await getPostById(database, missed.id)).toBeDefined();
  expect(await getLastFullSync(database)).toBeGreaterThanOrEqual(startedAt);
  expect(await queryMyTeams(database).fetchIds()).toEqual(['team']);

  release();
  await waitFor(async () => expect(await getPostById(database, unread.id)).toBeDefined());
  expect(await queryMyTeams(database).fetchCount()).toBe(2);
  await waitFor(async () => expect(await queryScheduledPost(database, 'far').fetchCount()).toBe(1));
});

test('what was written right before the line came back shows, though the server reads from a copy that lags', async () => {
  const app = await connectedServer({currentChannelId: 'channel'});
  const {server, database} = app;
  NavigationStore.updateFromNavigationState({routes: [{name: 'channel'}]});
  slots.handleReconnect.fill(handleReconnect);
  server.lag(1000);
  server.dropSockets({forget: true});
  const {id} = server.as('bob').post('channel', 'Lunch?');
  server.as('bob').post('town-square', '@alice look');
  await reconnect(app);
  await eventually(async () => {
    expect(await getPostById(database, id)).toBeDefined();
    expect(await getMyChannel(database, 'town-square')).toMatchObject({mentionsCount: 1});
  });
});

test.each([
  {name: 'one synchronisation', lag: 0, age: 0, each: 1},
  {name: 'two synchronisations where copies lag', lag: 1000, age: 0, each: 2},
  {name: 'two while no new message has shown whether copies lag', lag: 0, age: 1500, each: 2},
])('each gap in the events causes $name, whatever the clock says', async ({lag, age, each}) => {
  const {server, handled} = await connectedServer();
  server.lag(lag);
  const post = () => server.addPost({channel_id: 'channel', create_at: Date.now() - age});
  // A look that fails tells nothing.
  const lift = server.answerByProxy(404, 'posts?since=');
  post();
  await handled();
  lift();
  post();
  await handled();
  let runs = 0;
  slots.handleReconnect.fill((serverUrl) => {
    runs += 1;
    return handleReconnect(serverUrl);
  });
  stopClock();
  for (let gaps = 1; gaps <= 4; gaps++) {
    server.dropSockets({forget: true});
    for (let seconds = 0; seconds < 30; seconds++) {
      await jest.advanceTimersByTimeAsync(SECOND);
      await pause(10);
      jest.setSystemTime(Date.now() - MINUTE);
    }
    expect(runs).toBe(each * gaps);
  }
});

test('an open thread keeps its first replies, also if more than a page has come since it was fetched', async () => {
  const posts = [aPost({id: 'root'}), aPost({id: 'first', root_id: 'root', create_at: 2000})];
  const {serverUrl, server, database, handled} = await connectedServer({posts});
  Array.from({length: 70}, (_, number) => server.as('bob').reply('root', `number ${number}`));
  await handled();
  NavigationStore.updateFromNavigationState({routes: [{name: 'thread'}]});
  const leave = enterThread('root');
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  leave();
  expect((await firstValueFrom(observeShownReplies(database, 'root'))).at(-1)).toMatchObject({id: 'first'});
});

test('the open channel bears the classification that it was given meanwhile', async () => {
  const config = {FeatureFlagClassificationMarkings: 'true'};
  const {serverUrl, database, server} = await signedInServer({config, currentChannelId: 'channel'});
  NavigationStore.updateFromNavigationState({routes: [{name: 'channel'}]});
  const level = aPropertyValue({id: 'level', target_type: 'channel', target_id: 'channel', value: 'secret'});
  server.state.propertyValues.set('access_control', level.id, level);
  await handleReconnect(serverUrl);
  await waitFor(async () => expect(await database.table('PropertyValue').fetchIds()).toEqual(['level']));
});

test('the first one stores the conversations with their names, and what the user may do', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const {id} = server.addConversation('alice', 'bob');
  await Promise.all((await queryRoles(database).fetch()).map((role) => role.destroyPermanently()));
  withSecondTeam(server);
  server.stall('/teams/second/channels');

  await handleReconnect(serverUrl);

  expect((await getChannelById(database, id))?.displayName).toMatch(/bob/i);
  expect(await queryRolesByNames(database, ['team_user', 'channel_user']).fetchCount()).toBe(2);
});

test('a conversation that begins while the other teams are asked for has a name', async () => {
  const {serverUrl, database, server} = await signedInServer({prepare: withSecondTeam});
  const release = server.stall('/teams/second/channels');
  await handleReconnect(serverUrl);
  await server.waitForRequest('/teams/second/channels');
  const {id} = server.addConversation('bob', 'alice');
  release();
  await waitFor(async () => expect((await getChannelById(database, id))?.displayName).toMatch(/bob/i));
});

test('a mention that comes between its answer and its write stays unread, and its channel a favourite', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  await toggleFavoriteChannel(serverUrl, 'channel');
  server.reset();
  const release = server.stall('/categories');
  const synchronising = handleReconnect(serverUrl);
  await Promise.all([/team\/channels(\?|$)/, '/channels/members'].map(server.waitForRequest));
  server.as('bob').post('channel', '@alice look');
  await handled();
  release();
  await synchronising;

  await waitFor(async () => expect((await getMyChannel(database, 'channel'))?.mentionsCount).toBe(1));
  expect((await getChannelCategory(database, 'team', 'channel'))?.type).toBe('favorites');
});

test.each(['/teams/second/channels', '/teams/team/threads', '/teams/second/threads'])(
  'what a failure of %s has left out comes with another synchronisation',
  async (route) => {
    const config = {CollapsedThreads: 'always_on'};
    const {serverUrl, database, server, handled} = await connectedServer({config, prepare: withSecondTeam});
    slots.handleReconnect.fill(handleReconnect);
    const channelId = route.includes('second') ? 'far' : 'channel';
    const {id} = server.as('alice').post(channelId, 'question');
    await handled();
    await synchronise({serverUrl, server});
    server.dropSockets({forget: true});
    server.as('bob').reply(id, '@alice answer');
    server.as('bob').post(channelId, '@alice look');
    server.answerWith(200, (request) => request.url.includes(route), {
      body: '<html>Welcome to the hotel</html>',
      times: 1,
    });

    await waitFor(async () => expect((await getMyChannel(database, channelId))?.mentionsCount).toBe(1));
    await waitFor(async () => expect((await getThreadById(database, id))?.unreadMentions).toBe(1));
  },
);

test('a conversation whose members could not be fetched gets its name by another synchronisation', async () => {
  const {serverUrl, database, server} = await connectedServer();
  slots.handleReconnect.fill(handleReconnect);
  slots.handleWebSocketEvent.fill(() => {});
  server.addUser({id: 'carol', username: 'carol'});
  const {id} = server.addConversation('carol', 'alice');
  server.answerByProxy(404, 'in_channel', {times: 3});
  stopClock();
  await handleReconnect(serverUrl);
  await eventually(async () => {
    jest.advanceTimersByTime(100);
    expect((await getChannelById(database, id))?.displayName).toMatch(/carol/i);
  });
});

test('a message comes by a synchronisation if its channel is new here and cannot be fetched', async () => {
  const {database, server} = await connectedServer();
  slots.handleReconnect.fill(handleReconnect);
  slots.handleWebSocketEvent.fill(handleWebSocketEvent);
  server.addChannel({id: 'new', name: 'new'});
  server.answerByProxy(404, '/channels/new/members/me', {times: 3});
  stopClock();
  server.as('bob').post('new', '@alice look');
  await eventually(async () => {
    jest.advanceTimersByTime(100);
    expect(await getMyChannel(database, 'new')).toMatchObject({mentionsCount: 1});
  });
});

test('a colleague who was renamed meanwhile gets the new name, if need be one synchronisation later', async () => {
  const app = await signedInServer();
  const {database, server} = app;
  await synchronise(app);
  server.as('bob').request('PUT', '/api/v4/users/me/patch', {first_name: 'Robert'});
  server.answerByProxy(404, '/users/ids?since', {times: 1});
  await synchronise(app);
  await server.waitForRequest('/users/ids?since');

  await synchronise(app);
  await waitFor(async () => expect((await getUserById(database, 'other'))?.firstName).toBe('Robert'));
});

test.each([
  {name: 'the server refuses does not have everything repeated', fault: 'answerWith', isRepeated: false},
  {name: 'a proxy keeps back is fetched later', fault: 'answerByProxy', isRepeated: true},
] as const)('a list that $name', async ({fault, isRepeated}) => {
  const app = await connectedServer({prepare: withSecondTeam});
  slots.handleReconnect.fill(handleReconnect);
  app.server[fault](400, /second\/channels(\?|$)/);
  // One that follows a gap at once is repeated in any case.
  await delay(LONGEST_LAG_MS);
  await synchronise(app);
  stopClock();
  await app.server.waitForRequest('/posts/scheduled/team/second');
  await app.handled();
  app.server.reset();
  jest.advanceTimersByTime(10 * MINUTE);
  await app.handled();
  expect(app.server.requests.includes('GET /api/v4/config/client')).toBe(isRepeated);
});

test('what only events need and a proxy refuses for good repeats synchronisations more and more rarely', async () => {
  const {serverUrl} = await connectedServer();
  stopClock();
  let runs = 0;
  slots.handleReconnect.fill(async () => {
    runs += 1;
    noteSyncBegins(serverUrl);
    noteEverythingStored(serverUrl, preciseNow());
  });
  const runsWithin = (minutes: number, failure = () => {}) => {
    const before = runs;
    for (let second = 0; second < minutes * 60; second++) {
      failure();
      jest.advanceTimersByTime(1000);
    }
    return runs - before;
  };

  expect(runsWithin(5, () => synchroniseAgain(serverUrl))).toBe(6);
  expect(runsWithin(10)).toBe(1);
  synchroniseAgain(serverUrl);
  expect(runsWithin(0.1)).toBe(1);
});

test('a burst of events that would take long to store is soon replaced by a synchronisation', async () => {
  const {serverUrl, database, server} = await connectedServer({currentChannelId: 'channel'});
  for (let failures = 0; failures < 8; failures++) {
    noteSyncBegins(serverUrl);
    synchroniseAgain(serverUrl);
  }
  testDevice.facts.setTablet(true);
  slots.handleReconnect.fill(handleReconnect);
  slots.handleWebSocketEvent.fill(handleWebSocketEvent);
  const release = server.stall('/users/ids');
  server.addUser({id: 'new', username: 'carol'});
  server.addChannel({id: 'channel', members: ['carol']});
  const posts = Array.from({length: 400}, (_, place) => server.as('carol').post('channel', `number ${place}`));
  await waitFor(() => expect(logged()).toContain('piled up'));
  release();

  await waitFor(async () => expect(await getPostById(database, posts[399].id)).toBeDefined());
  expect(await getPostById(database, posts[200].id)).toBeDefined();
  // From now on only an event can bring a message.
  server.answerWith(400, '/channels/channel/posts');
  const {id} = server.as('bob').post('channel', 'afterwards');
  await waitFor(async () => expect(await getPostById(database, id)).toBeDefined());
});

test.each([
  {teamId: 'team', channelId: 'channel'},
  {teamId: 'second', channelId: 'far'},
])('a late answer for $teamId undoes nothing that a newer synchronisation has stored', async ({teamId, channelId}) => {
  const app = await signedInServer({prepare: withSecondTeam});
  const {serverUrl, database, server} = app;
  const route = (name: string) => new RegExp(`/teams/${teamId}/channels${name}(\\?|$)`);
  const release = server.stall(route('/categories'), {times: 1});
  const older = handleReconnect(serverUrl);
  await Promise.all(['', '/members', '/categories'].map((name) => server.waitForRequest(route(name))));
  server.as('bob').post(channelId, '@alice look');
  await synchronise(app);
  expect((await getMyChannel(database, channelId))?.mentionsCount).toBe(1);

  release();
  await older;
  await delay(200);
  expect((await getMyChannel(database, channelId))?.mentionsCount).toBe(1);
});

test('a late answer is stored if the newer synchronisation could not fetch the channels', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const release = server.stall('/channels/categories', {times: 1});
  const older = handleReconnect(serverUrl);
  await server.waitForRequest('/channels/categories');
  server.answerWith(400, /teams\/team\/channels\?/);
  expect(await handleReconnect(serverUrl)).toBeInstanceOf(Error);
  release();
  expect(await older).toBeUndefined();
  expect(await getLastFullSync(database)).toBeGreaterThan(0);
});

test('channels stay on the device when two synchronisations find that threads are no longer collapsed', async () => {
  const app = await signedInServer({config: {CollapsedThreads: 'always_on'}});
  const {serverUrl, database, server} = app;
  server.state.config.CollapsedThreads = 'disabled';
  const release = server.stall('/users/me/preferences', {times: 1});
  const older = handleReconnect(serverUrl);
  await server.waitForRequest('/users/me/preferences');
  await synchronise(app);
  release();
  await older;
  expect(await getMyChannel(database, 'channel')).toBeDefined();
});

test('a clock that is set back brings no old settings back', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', {mark_unread: 'mention'});
  await handled();
  const isChannelMuted = async () =>
    isMuted((await queryMyChannelSettingsByIds(database, ['channel']).fetchFirst())?.notifyProps);
  expect(await isChannelMuted()).toBe(true);
  await delay(LONGEST_LAG_MS);
  const now = Date.now();
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now - DAY);
  Object.assign(server.state.channelMembers.get('channel', 'user')!.notify_props, {mark_unread: 'all'});
  await synchronise({serverUrl, server});
  await delay(200);
  clock.mockRestore();
  expect(await isChannelMuted()).toBe(false);
});

test("a channel that opens while its team's answer is on its way stays read", async () => {
  const app = await signedInServer({prepare: withSecondTeam});
  const {serverUrl, database, server} = app;
  server.as('bob').post('far', 'unread');
  const release = server.stall('/teams/second/channels/members');
  const synchronising = synchronise(app);
  await server.waitForRequest('/teams/second/channels/members');
  await switchToChannel(serverUrl, 'far');
  release();
  await synchronising;
  expect((await getMyChannel(database, 'far'))?.isUnread).toBe(false);
});

test('a channel that a tap on a notice opens while the answer is on its way stays read', async () => {
  const app = await signedInServer();
  const {serverUrl, database, server} = app;
  const {id} = server.as('bob').post('channel', 'unread');
  const release = server.delayAnswer('/teams/team/channels/members', {times: 1});
  const synchronising = synchronise(app);
  await server.waitForRequest('/teams/team/channels/members');
  const payload = {type: 'message', channel_id: 'channel', team_id: 'team', post_id: id};
  await openNotification(serverUrl, {identifier: '', payload, userInteraction: true, foreground: false});
  NavigationStore.updateFromNavigationState({routes: [{name: '(home)'}, {name: 'channel'}]});
  release();
  await synchronising;
  expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(false);
});

test('counts as done up to its start, so that the next one asks for what changed while it ran', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const release = server.stall('/preferences');
  const synchronising = handleReconnect(serverUrl);
  await server.waitForRequest('/preferences');
  const meanwhile = Date.now();
  await delay(5);
  release();
  expect(await synchronising).toBeUndefined();
  expect(await getLastFullSync(database)).toBeLessThanOrEqual(meanwhile);
});

test.each([
  {name: 'is read', isLocked: false, state: 'active', isUnread: false},
  {name: 'stays unread while a lock covers the app', isLocked: true, state: 'active', isUnread: true},
  {name: 'stays unread behind another tab of the browser', isLocked: false, state: 'background', isUnread: true},
] as const)('the open channel $name', async ({isLocked, state, isUnread}) => {
  const app = await signedInServer({currentChannelId: 'channel'});
  testDevice.facts.setTablet(true);
  beginReading(app.serverUrl, 'channel');
  setGateClosed('device authentication', isLocked);
  testDevice.appState.set(state);
  app.server.as('bob').post('channel', 'missed');
  await synchronise(app);
  expect((await getMyChannel(app.database, 'channel'))?.isUnread).toBe(isUnread);
});

test.each([
  {change: 'was archived', told: [Events.CHANNEL_ARCHIVED], teamId: 'team'},
  {change: 'was left', told: [Events.LEAVE_CHANNEL], teamId: 'team'},
  {change: 'was left, then archived', told: [Events.LEAVE_CHANNEL], teamId: 'team'},
  {change: 'was moved to another team', told: [], teamId: 'second'},
  {change: 'was moved to a team joined meanwhile', told: [], teamId: 'new'},
])('tells the truth of the open channel that $change', async ({change, told, teamId}) => {
  const config = {ExperimentalViewArchivedChannels: 'false'};
  const app = await signedInServer({currentChannelId: 'channel', config, prepare: withSecondTeam});
  const {state, user} = app.server;
  testDevice.facts.setTablet(true);
  const heard: string[] = [];
  [Events.CHANNEL_ARCHIVED, Events.LEAVE_CHANNEL].forEach((event) => listenTo(event, () => heard.push(event)));
  const channel = state.channels.require('channel');
  if (change.includes('left')) {
    removeFromChannel(state, channel, user('alice'), user('bob'));
  }
  if (change.includes('archived')) {
    archiveChannel(state, channel, user('bob'));
  }
  if (change.includes('moved')) {
    app.server.addTeam({id: 'new', display_name: 'New'});
    moveChannel(state, channel, state.teams.require(teamId), user('bob'));
  }
  await synchronise(app);
  expect([heard, await getCurrentTeamId(app.database)]).toEqual([told, teamId]);
});

test('the loss of a channel whose thread is open is told once, though its event comes, too', async () => {
  const {serverUrl, server} = await signedInServer({currentChannelId: 'channel', prepare: withSecondTeam});
  testDevice.facts.setTablet(true);
  server.addPost(aPost({id: 'root'}));
  await fetchPostsForChannel(serverUrl, 'channel');
  enterThread('root');
  const told = listenTo(Events.LEAVE_CHANNEL);
  server.as('alice').leave('channel');
  const release = server.stall('/teams/second/channels');
  await handleReconnect(serverUrl);
  await loseChannel(serverUrl, 'channel');
  release();
  expect(told).toHaveBeenCalledTimes(1);
});

test.each([
  {answer: 'tells of it', status: undefined},
  {answer: 'cannot be had', status: 502},
])(
  'a conversation that is begun during the run stays open, with its draft, if the answer $answer',
  async ({status}) => {
    const app = await signedInServer({currentChannelId: 'channel'});
    const {serverUrl, server, database} = app;
    testDevice.facts.setTablet(true);
    const release = server.delayAnswer('/teams/team/channels');
    const synchronising = synchronise(app);
    await Promise.all([/team\/channels(\?|$)/, '/channels/members'].map(server.waitForRequest));
    await makeDirectChannel(serverUrl, server.user('bob').id);
    const place = await getCurrentTeamAndChannel(database);
    expect(place.channelId).not.toBe('channel');
    await updateDraftMessage(serverUrl, place.channelId, '', 'Half a thought');
    if (status) {
      server.answerWith(status, `/channels/${place.channelId}/members/me`);
    }
    release();
    await synchronising;
    expect(await getCurrentTeamAndChannel(database)).toEqual(place);
    expect(await database.table('Draft').fetchCount()).toBe(1);
  },
);

test('a late answer about a channel that was moved leads nobody away who has opened another one', async () => {
  const app = await signedInServer({currentChannelId: 'channel', prepare: withSecondTeam});
  const {serverUrl, server, database} = app;
  testDevice.facts.setTablet(true);
  moveChannel(
    server.state,
    server.state.channels.require('channel'),
    server.state.teams.require('second'),
    server.user('bob'),
  );
  const release = server.stall('/channels/channel/members/me');
  const synchronising = synchronise(app);
  await server.waitForRequest('/channels/channel/members/me');
  await switchToChannel(serverUrl, 'town-square');
  release();
  await synchronising;
  expect(await getCurrentTeamAndChannel(database)).toEqual({teamId: 'team', channelId: 'town-square'});
});

test('counts the members of the channel that a tablet starts in', async () => {
  const app = await signedInServer({currentChannelId: 'channel'});
  testDevice.facts.setTablet(true);
  await synchronise(app);
  await waitFor(() => expect(app.server.requests).toContain('GET /api/v4/channels/channel/stats'));
});

test.each(['/config/client', '/preferences', /users\/me\/teams$/, /users\/me$/, '/channels/channel/posts'])(
  'does not count as done when %s fails',
  async (route) => {
    const {serverUrl, database, server} = await signedInServer({currentChannelId: 'channel'});
    testDevice.facts.setTablet(true);
    server.answerWith(400, route);
    expect(await handleReconnect(serverUrl)).toMatchObject({status_code: 400});
    expect(await getLastFullSync(database)).toBe(0);
  },
);

test.each([
  {route: '/config/client', body: '<html>Welcome to the hotel</html>'},
  {route: '/config/client', body: {}},
  {route: '/license/client', body: '<html>Welcome to the hotel</html>'},
  {route: '/teams/members', body: [null]},
])('$body as the answer of $route is dropped with a word in the log', async ({route, body}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(200, route, {body});
  expect(await handleReconnect(serverUrl)).toBeInstanceOf(Error);
  expect([await getConfig(database), await getLicense(database)]).toEqual([server.state.config, server.state.license]);
  expect(JSON.stringify(testDevice.logs.lines())).toMatch(new RegExp(`wrong shape.*${route}`));
});

test('a failed request for the channels is a failure, which neither takes the user out of theirs nor deletes any', async () => {
  const app = await signedInServer({currentChannelId: 'channel', prepare: withSecondTeam});
  testDevice.facts.setTablet(true);
  app.server.answerWith(400, /teams\/team\/channels\?/);
  expect(await handleReconnect(app.serverUrl)).toBeInstanceOf(Error);
  await app.server.waitForRequest('/users/user/groups');
  expect(await getCurrentTeamAndChannel(app.database)).toEqual({teamId: 'team', channelId: 'channel'});
  expect(await getMyChannel(app.database, 'channel')).toBeDefined();
});

test('deletes the channels and teams that the user has lost, but none joined during the run', async () => {
  const app = await signedInServer({
    currentChannelId: 'channel',
    prepare(server) {
      withSecondTeam(server);
      server.addTeam({id: 'lost', name: 'lost', display_name: 'Zulus'});
    },
  });
  const {serverUrl, database, server, client} = app;
  server.as('alice').leave('channel');
  server.as('alice').request('DELETE', '/api/v4/teams/lost/members/user');
  const release = server.stall('/teams/second/channels');
  await handleReconnect(serverUrl);
  const joined = server.addChannel({id: 'joined', name: 'joined'});
  await storeMyChannelsForTeam(serverUrl, [joined], [await client.getChannelMember('joined', 'me')], {
    prepareRecordsOnly: false,
  });
  release();
  await server.waitForRequest('/users/user/groups');

  const channelIds = await queryAllChannels(database).fetchIds();
  expect(channelIds).toEqual(expect.arrayContaining(['far', 'joined', 'town-square']));
  expect(channelIds).not.toContain('channel');
  expect((await queryMyTeams(database).fetchIds()).sort()).toEqual(['second', 'team']);
  expect(await getCurrentTeamAndChannel(database)).toEqual({teamId: 'team', channelId: 'town-square'});
});

test.each([
  {name: 'have just joined', teamId: 'second', told: 0},
  {name: 'lost in the gap', teamId: 'team', told: 1},
])('whoever opens, during the run, a team that they $name ends in $teamId', async ({name, teamId, told}) => {
  const isNew = name.includes('joined');
  const app = await signedInServer({prepare: isNew ? undefined : withSecondTeam});
  const {serverUrl, server, database} = app;
  const notice = listenTo(Events.LEAVE_TEAM);
  if (isNew) {
    withSecondTeam(server);
  }
  server.as('alice').request('DELETE', '/api/v4/teams/second/members/user');
  const release = server.delayAnswer('/teams/team/channels');
  const synchronising = synchronise(app);
  await server.waitForRequest('/teams/team/channels');
  if (isNew) {
    await addCurrentUserToTeam(serverUrl, 'second');
  }
  await handleTeamChange(serverUrl, 'second');
  release();
  await synchronising;
  await waitFor(async () => expect(await getCurrentTeamId(database)).toBe(teamId));
  expect(notice).toHaveBeenCalledTimes(told);
});

test.each([false, true])(
  'whoever has lost the open team and the one before it lands in the one that is left (tablet: %s)',
  async (isTablet) => {
    const app = await signedInServer({
      currentChannelId: 'channel',
      prepare(server) {
        withSecondTeam(server);
        server.addTeam({id: 'lost', name: 'lost', display_name: 'Alphas'});
      },
    });
    testDevice.facts.setTablet(isTablet);
    await addTeamToTeamHistory(app.operator, 'lost', {prepareRecordsOnly: false});
    await addTeamToTeamHistory(app.operator, 'team', {prepareRecordsOnly: false});
    ['team', 'lost'].forEach((id) => app.server.as('alice').request('DELETE', `/api/v4/teams/${id}/members/user`));

    await synchronise(app);

    const {teamId, channelId} = await getCurrentTeamAndChannel(app.database);
    expect(teamId).toBe('second');
    expect((await getChannelById(app.database, channelId))?.teamId).toBe(isTablet ? 'second' : undefined);
  },
);

test('whoever opens two lost channels before they are deleted lands in one that is left', async () => {
  const app = await signedInServer({
    currentChannelId: 'channel',
    prepare(server) {
      withSecondTeam(server);
      ['first', 'last'].forEach((id) => server.addChannel({id, name: id, team_id: 'team'}));
    },
  });
  testDevice.facts.setTablet(true);
  ['first', 'last'].forEach((id) => app.server.as('alice').leave(id));
  const release = app.server.stall('/teams/second/channels');
  await handleReconnect(app.serverUrl);
  await switchToChannelById(app.serverUrl, 'last');
  await switchToChannelById(app.serverUrl, 'first');
  const told = listenTo(Events.LEAVE_CHANNEL);
  release();
  await app.server.waitForRequest('/users/user/groups');
  await waitFor(async () => expect((await getCurrentTeamAndChannel(app.database)).channelId).toBe('town-square'));
  expect(told.mock.calls).toEqual([['first']]);
});

test.each([
  {reason: 'the user was removed', teams: []},
  {reason: 'of a mistake', teams: ['team']},
])('an empty list of teams, because $reason, leaves $teams', async ({reason, teams}) => {
  const {serverUrl, server, database} = await signedInServer({currentChannelId: 'channel'});
  const notice = listenTo(Events.LEAVE_TEAM);
  if (reason === 'of a mistake') {
    server.answerWith(200, /users\/me\/teams$/, {body: []});
  } else {
    server.as('alice').request('DELETE', '/api/v4/teams/team/members/user');
  }
  expect(Boolean(await handleReconnect(serverUrl))).toBe(teams.length > 0);
  await waitFor(async () => expect(await queryMyTeams(database).fetchIds()).toEqual(teams));
  expect(notice).toHaveBeenCalledTimes(1 - teams.length);
});

test('whoever has lost the open team sees a stored channel of the next one, whose channels cannot be fetched', async () => {
  const app = await signedInServer({currentChannelId: 'channel', prepare: withSecondTeam});
  testDevice.facts.setTablet(true);
  await synchronise(app);
  app.server.as('alice').request('DELETE', '/api/v4/teams/team/members/user');
  app.server.answerWith(400, '/teams/second/channels');

  expect(await handleReconnect(app.serverUrl)).toBeDefined();

  expect(await getCurrentTeamAndChannel(app.database)).toMatchObject({
    teamId: 'second',
    channelId: expect.stringMatching(/./),
  });
});

test('the archived channel that the user is reading stays open and stored', async () => {
  const app = await signedInServer({currentChannelId: 'channel'});
  app.server.addChannel({id: 'channel', delete_at: 5});
  await app.operator.handleChannel({channels: [aChannel({delete_at: 5})], prepareRecordsOnly: false});
  await synchronise(app);
  expect((await getCurrentTeamAndChannel(app.database)).channelId).toBe('channel');
  expect(await getChannelById(app.database, 'channel')).toBeDefined();
});

test('a thread of an archived channel stays open, whichever channel was opened last', async () => {
  const app = await signedInServer({posts: [aPost({id: 'root'})]});
  app.server.addChannel({id: 'channel', delete_at: 5});
  await app.operator.handleChannel({channels: [aChannel({delete_at: 5})], prepareRecordsOnly: false});
  const alert = listenTo(Events.LEAVE_CHANNEL);
  const leave = enterThread('root');
  await synchronise(app);
  leave();
  expect(await getPostById(app.database, 'root')).toBeDefined();
  expect(alert).not.toHaveBeenCalled();
});

test('what is unsent in a channel that was archived meanwhile waits there for its return', async () => {
  const app = await signedInServer({posts: [aPost({id: 'unsent', pending_post_id: 'unsent'})]});
  await updateDraftMessage(app.serverUrl, 'channel', '', 'half a thought');
  app.server.addChannel({id: 'channel', delete_at: 5});
  await synchronise(app);
  expect(await getChannelById(app.database, 'channel')).toBeUndefined();
  expect(await getPostById(app.database, 'unsent')).toBeDefined();
  expect(await getDraft(app.database, 'channel')).toMatchObject({message: 'half a thought'});
});

test('what is scheduled in an archived channel stays on the list throughout', async () => {
  const app = await signedInServer();
  await createScheduledPost(app.serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
  app.server.addChannel({id: 'channel', delete_at: 5});
  await app.operator.handleChannel({channels: [aChannel({delete_at: 5})], prepareRecordsOnly: false});
  const lists = await emissionsOf(
    observeScheduledPostsForTeam(app.database, 'team').pipe(map((posts) => posts.length)),
  );
  await synchronise(app);
  expect(lists).toEqual([1]);
});

test.each([
  {name: 'drops the sent posts when threads are turned off', mode: 'default_on', kept: ['unsent']},
  {name: 'keeps all posts when the server overrules that wish', mode: 'always_on', kept: ['sent', 'unsent']},
])('$name', async ({mode, kept}) => {
  const app = await signedInServer({
    config: {CollapsedThreads: mode},
    posts: [aPost({id: 'sent', create_at: Date.now()})],
  });
  const posts = [aPost({id: 'unsent', pending_post_id: 'unsent'})];
  await app.operator.handlePosts({
    actionType: POSTS.RECEIVED_NEW,
    order: ['unsent'],
    posts,
    prepareRecordsOnly: false,
  });
  app.server.as('alice').request('PUT', '/api/v4/users/user/preferences', [threadsPreference('off')]);
  await synchronise(app);
  expect((await queryPostsById(app.database, ['sent', 'unsent']).fetchIds()).sort()).toEqual(kept);
  expect(await getMyChannel(app.database, 'channel')).toBeDefined();
});

test('replies come into their channels once nobody has collapsed threads any more', async () => {
  const app = await signedInServer({config: {CollapsedThreads: 'always_on'}, currentChannelId: 'channel'});
  const {serverUrl, database, server} = app;
  const {id} = server.as('alice').post('channel', 'question');
  const reply = server.as('bob').reply(id, 'answer');
  await fetchPostsForChannel(serverUrl, 'channel');
  expect(await getPostById(database, reply.id)).toBeUndefined();

  server.state.config.CollapsedThreads = 'disabled';
  server.answerWith(400, /GET .*preferences/, {times: 1});
  expect(await handleReconnect(serverUrl)).toBeDefined();
  await synchronise(app);
  await fetchPostsForChannel(serverUrl, 'channel');
  expect(await getPostById(database, reply.id)).toBeDefined();
});

test.each([
  {name: 'the team and its channel', retry: retryInitialTeamAndChannel},
  {name: 'the channel', retry: (serverUrl: string) => retryInitialChannel(serverUrl, 'team')},
])('a retry of $name lands in the default channel once the server answers', async ({retry}) => {
  const {serverUrl, database, server} = await signedInServer();
  const lift = server.answerWith(400, /teams\/team\/channels\?/);
  expect(await retry(serverUrl)).toHaveProperty('error');
  expect((await getCurrentTeamAndChannel(database)).channelId).toBe('');
  lift();
  expect(await retry(serverUrl)).toEqual({});
  expect(await getCurrentTeamAndChannel(database)).toEqual({teamId: 'team', channelId: 'town-square'});
});

test('follows the open group conversation into the team whose channel it has become', async () => {
  let id = '';
  const app = await signedInServer({
    prepare(server) {
      server.addUser({id: 'carol', username: 'carol'});
      withSecondTeam(server);
      ({id} = server.addConversation('alice', 'bob', 'carol'));
    },
  });
  testDevice.facts.setTablet(true);
  await setCurrentTeamAndChannelId(app.operator, 'team', id);
  const channel = {team_id: 'second', name: 'plans', display_name: 'Plans'};
  app.server.as('bob').request('POST', `/api/v4/channels/${id}/convert_to_channel`, channel);
  await synchronise(app);

  expect(await getCurrentTeamAndChannel(app.database)).toEqual({teamId: 'second', channelId: id});
  expect(await app.database.table('CategoryChannel').where({channelId: id}).fetchIds()).toEqual([`second_${id}`]);
});

test.each([
  {name: 'its translation was switched off', change: {autotranslation: false}, locale: 'en', isKept: false},
  {name: 'the user has another language', change: {}, locale: 'vi', isKept: false},
  {name: 'neither has changed', change: {}, locale: 'en', isKept: true},
])('a translated channel keeps its posts when $name: $isKept', async ({change, locale, isKept}) => {
  const app = await signedInServer({
    config: {EnableAutoTranslation: 'true'},
    prepare: (server) => server.addChannel({id: 'channel', autotranslation: true}),
    posts: [aPost({user_id: 'user', create_at: Date.now()})],
  });
  Object.assign(app.server.state.channels.require('channel'), change);
  app.server.user('alice').locale = locale;
  app.server.stall('/channels/channel/posts');
  await synchronise(app);
  expect((await getPostById(app.database, 'post')) !== undefined).toBe(isKept);
});
