import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';
import {waitFor} from '@testing-library/react-native';

import {markChannelAsUnread} from '@/actions/local/channel_unread';
import {Events} from '@/constants/events';
import {Navigation} from '@/constants/navigation';
import {Screens} from '@/constants/screens';
import {getChannelInfo, getCurrentChannel, getMyChannel} from '@/database/queries/channel';
import {
  getCommonSystemValues,
  getCurrentChannelId,
  getTeamHistory,
  observeCurrentChannelId,
} from '@/database/queries/system';
import {getTeamChannelHistory} from '@/database/queries/team_history';
import {beginChoice} from '@/managers/choice';
import {connectRouter} from '@/managers/navigation/root';
import {getCurrentThreadId, isReadingChannel} from '@/managers/reading';
import {control} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';

import {fetchMyChannel} from './channel';
import {
  fillChannelPane,
  switchToChannelById,
  switchToChannelByName,
  switchToPenultimateChannel,
} from './channel_switch';
import {handleKickFromTeam} from './team_switch';
import {fetchAndSwitchToThread} from './thread';

test('a channel of another team opens before the server has answered anything', async () => {
  const {serverUrl, database, server} = await signedInServer({
    prepare: (server) => server.addChannel({id: 'far', name: 'far', team_id: server.addTeam({id: 'second'}).id}),
  });
  const connection = connectRouter(testDevice.router.port);
  server.as('bob').post('far', 'Hello');
  await markChannelAsUnread(serverUrl, 'far', {messageCount: 1, mentionsCount: 1, from: 1000});
  const release = server.stall();

  await switchToChannelById(serverUrl, 'far');
  connection.remove();

  expect(testDevice.router.moves().at(-1)).toMatchObject({kind: 'push', pathname: '/(authenticated)/channel'});
  expect(await getCommonSystemValues(database)).toMatchObject({
    currentTeamId: 'second',
    currentChannelId: 'far',
    lastUnreadChannelId: 'far',
  });
  expect(await getTeamHistory(database)).toEqual(['second']);
  expect((await getMyChannel(database, 'far'))?.isUnread).toBe(false);

  release();
  expect((await server.waitForRequest('/me/view')).body).toMatchObject({channel_id: 'far'});
  await waitFor(async () => {
    expect(await database.table('Post').where({message: 'Hello'}).fetchCount()).toBe(1);
    expect((await getChannelInfo(database, 'far'))?.memberCount).toBe(2);
  });
});

test.each(['channel', Screens.GLOBAL_THREADS, Screens.GLOBAL_DRAFTS, Screens.PARTICIPANT_TACTORAS])(
  'when "%s" opens by itself, what the user has pressed before still counts',
  async (entry) => {
    const {serverUrl} = await signedInServer();
    const isNewest = beginChoice();
    await switchToChannelById(serverUrl, entry, {unasked: true});
    expect(isNewest()).toBe(true);
  },
);

test('what a link opens stays, though an empty place beside the list is being filled', async () => {
  const {serverUrl, database} = await signedInServer({config: {CollapsedThreads: 'disabled'}});
  testDevice.facts.setTablet(true);
  const filling = fillChannelPane(serverUrl);
  await switchToChannelById(serverUrl, 'channel');
  await filling;
  expect(await getCurrentChannelId(database)).toBe('channel');
});

test.each([
  {opens: 'after the open one is lost', unasked: true},
  {opens: 'with the page', unasked: false},
])('a channel that opens $opens behind other tabs of the browser stays unread', async ({unasked}) => {
  const {serverUrl, database, server} = await signedInServer();
  testDevice.appState.set('background');
  await markChannelAsUnread(serverUrl, 'channel', {messageCount: 1, mentionsCount: 1, from: 1000});
  await switchToChannelById(serverUrl, 'channel', {unasked});
  await server.waitForRequest('/channels/channel/stats');
  expect((await getMyChannel(database, 'channel'))?.mentionsCount).toBe(1);
  expect(server.requests.filter((request) => request.endsWith('/view'))).toEqual([]);
});

test.each([
  {meanwhile: 'thread', moves: ['/(authenticated)/(home)/channel_list']},
  {meanwhile: 'find_channels', moves: []},
])('on a tablet a channel closes the thread above it, and leaves what was opened since: $moves', async (test) => {
  const {serverUrl} = await signedInServer();
  const connection = connectRouter(testDevice.router.port);
  testDevice.facts.setTablet(true);
  const open = (screen: string) => testDevice.router.setStack('(home)', 'channel_list', screen);
  open('thread');
  const shown = listenTo(Navigation.NAVIGATION_HOME);
  listenTo(Events.CHANNEL_SWITCH, (isSwitching) => isSwitching && queueMicrotask(() => open(test.meanwhile)));

  await switchToChannelById(serverUrl, 'channel');
  connection.remove();

  expect(testDevice.router.moves().map(({pathname}) => pathname)).toEqual(test.moves);
  expect(shown).toHaveBeenCalledWith('channel', undefined);
});

test('the history leads back, also to the drafts', async () => {
  const {serverUrl, database} = await signedInServer();
  testDevice.facts.setTablet(true);
  await switchToChannelById(serverUrl, 'global_drafts');
  await switchToChannelByName(serverUrl, 'channel', 'no such team');
  expect(await getCurrentChannelId(database)).toBe('channel');

  await switchToPenultimateChannel(serverUrl);
  expect(await getTeamChannelHistory(database, 'team')).toEqual(['global_drafts', 'channel']);
});

test.each<[string, (serverUrl: string) => Promise<object>, string]>([
  ['the loss of its team', (serverUrl) => handleKickFromTeam(serverUrl, 'team'), 'town-square'],
  ['a late answer', (serverUrl) => switchToChannelById(serverUrl, 'far'), 'far'],
  ['a late thread', (serverUrl) => fetchAndSwitchToThread(serverUrl, 'post'), 'channel'],
])('%s leaves the screen to the server that is shown', async (_name, happen, waiting) => {
  const behind = await signedInServer({
    currentChannelId: 'channel',
    posts: [aPost()],
    prepare(server) {
      server.addTeam({id: 'second'});
      server.addChannel({id: 'far', name: 'far', team_id: 'second'});
      server.as('bob').post('far', 'Hello');
    },
  });
  const shown = await signedInServer({currentChannelId: 'channel'});
  testDevice.facts.setTablet(true);
  await switchToChannelById(shown.serverUrl, 'channel');
  const move = jest.fn();
  [Navigation.NAVIGATION_HOME, Events.CHANNEL_SWITCH, Events.TEAM_SWITCH].forEach((event) => listenTo(event, move));

  await happen(behind.serverUrl);

  expect(move).not.toHaveBeenCalled();
  expect([isReadingChannel(shown.serverUrl, 'channel'), getCurrentThreadId()]).toEqual([true, '']);
  expect((await getMyChannel(behind.database, 'far'))?.isUnread).toBe(true);
  expect((await getCurrentChannel(behind.database))?.name).toBe(waiting);
});

test('of two choices at one instant the last one stays, however long the first one reads', async () => {
  const {serverUrl, database, server} = await signedInServer({currentChannelId: 'channel'});
  const {id} = server.addConversation('alice', 'bob');
  await fetchMyChannel(serverUrl, id);
  for (const [first, last, current] of [
    ['town-square', 'channel', 'channel'],
    [id, 'global_threads', ''],
  ]) {
    await Promise.all([first, last].map((place) => switchToChannelById(serverUrl, place, {teamId: 'team'})));
    expect([await getCurrentChannelId(database), await getTeamChannelHistory(database, 'team')]).toEqual([
      current,
      expect.objectContaining({0: last}),
    ]);
  }
});

test('a full device still opens the channels and threads that it has stored', async () => {
  const {serverUrl, database} = await signedInServer({
    currentChannelId: 'channel',
    posts: [aPost({id: 'root', channel_id: 'far'})],
    prepare: (server) => server.addChannel({id: 'far', name: 'far', team_id: server.addTeam({id: 'second'}).id}),
  });
  const current = await emissionsOf(observeCurrentChannelId(database));
  control.setFull(true);
  expect(await switchToChannelById(serverUrl, 'town-square')).toEqual({});
  expect(await switchToChannelById(serverUrl, 'channel')).toEqual({});
  expect(await fetchAndSwitchToThread(serverUrl, 'root', {isFromNotification: true})).toEqual({});
  expect(current).toEqual(['channel', 'town-square', 'channel', 'far']);
  control.setFull(false);
});

test('a channel that the user is not in does not open', async () => {
  const {serverUrl, database, server} = await signedInServer({currentChannelId: 'channel'});
  server.addChannel({id: 'foreign', name: 'foreign', members: ['bob']});
  await switchToChannelByName(serverUrl, 'foreign');
  expect(await getCurrentChannelId(database)).toBe('channel');
});
