import {listenTo} from '@test/listening';
import {signedInServer, unknownServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {sendAddToChannelEphemeralPost} from '@/actions/local/ephemeral_post';
import {
  storeLastViewedChannelIdAndServer,
  storeLastViewedTeamIdAndServer,
  storeOnboardingViewedValue,
} from '@/actions/local/global';
import {sendEphemeralPost} from '@/actions/remote/ephemeral_post';
import {removeServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getCurrentChannelId} from '@/database/queries/system';
import {terminateSession} from '@/managers/session/termination';
import {testDevice} from '@/platform/testing';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {delay} from '@/utils/promises';

import {determineInitialRoute} from './initial_route';
import {launchBeforeSignIn} from './route';

const HOME = '/(authenticated)/(home)/channel_list';
const SERVER = '/(unauthenticated)/server';
const TOKEN = 't'.repeat(64);

test('without a server the app introduces itself once, and then asks for one', async () => {
  await unknownServer();
  expect(await determineInitialRoute()).toMatchObject({route: '/(unauthenticated)/onboarding'});
  await storeOnboardingViewedValue();
  expect(await determineInitialRoute()).toMatchObject({route: SERVER});
});

test('a start after a sign-out offers the same server by its name', async () => {
  const {serverUrl} = await signedInServer();
  await terminateSession(serverUrl);
  expect(await determineInitialRoute()).toMatchObject({route: SERVER, params: {serverUrl, displayName: 'Practice'}});
});

test.each([
  {others: 0, route: SERVER},
  {others: 1, route: HOME},
])('a session that ends during the start leads to $route, with $others other servers', async ({others, route}) => {
  for (let count = 0; count < others; count++) {
    await signedInServer();
  }
  const {serverUrl} = await signedInServer();
  await storeLastViewedChannelIdAndServer('channel');
  const end = async () => {
    await DatabaseManager.updateServerIdentifier(serverUrl, '');
    await removeServerCredentials(serverUrl);
  };
  jest.spyOn(EphemeralStore, 'setTheme').mockImplementationOnce(() => startDetached(end(), 'The end'));
  expect(await determineInitialRoute()).toMatchObject({route});
});

test('a page that is loaded again before the sign-in still knows the link', async () => {
  const {serverUrl} = await signedInServer();
  await terminateSession(serverUrl);
  testDevice.links.setInitial(`${serverUrl}/team/channels/town-square`);
  const first = await determineInitialRoute();
  expect(first).toMatchObject({route: SERVER, params: {extra: {type: 'Channel'}}});
  testDevice.links.setInitial(undefined);
  expect(await determineInitialRoute()).toEqual(first);
  launchBeforeSignIn.set(undefined);
});

test('a cold start goes home and reopens the last channel while the server says nothing', async () => {
  const {database, server} = await signedInServer();
  await storeLastViewedChannelIdAndServer('channel');
  server.stall();
  expect(await determineInitialRoute()).toMatchObject({
    route: HOME,
    params: {launchType: 'normal', coldStart: true},
    above: {pathname: '/(authenticated)/channel'},
  });
  expect(await getCurrentChannelId(database)).toBe('channel');
});

test('a start that never got through the channel is not repeated by the next one', async () => {
  const {database} = await signedInServer();
  await storeLastViewedChannelIdAndServer('channel');
  const start = async () => {
    await determineInitialRoute();
    await delay(100);
    return getCurrentChannelId(database);
  };
  expect(await start()).toBe('channel');
  expect(await start()).toBe('');
  await storeLastViewedChannelIdAndServer('channel');
  expect(await start()).toBe('channel');
  testDevice.appState.set('background');
  expect(await start()).toBe('channel');
});

test('a start without the stored data waits at home for the teams of somebody who was in one', async () => {
  const {serverUrl} = await signedInServer();
  await storeLastViewedTeamIdAndServer('team');
  await DatabaseManager.wipeServerData(serverUrl);
  expect(await determineInitialRoute()).toMatchObject({route: HOME});
});

test('a wiped server comes before any link', async () => {
  const {serverUrl} = await signedInServer();
  await DatabaseManager.updatePersistenceFlag(serverUrl, 'wiped');
  testDevice.links.setInitial(`${serverUrl}/team/channels/town-square`);
  expect(await determineInitialRoute()).toEqual({
    route: '/(authenticated)/data_erased',
    params: {serverUrl, displayName: 'Practice'},
  });
});

test.each([
  {
    link: 'OWN/team/channels/town-square',
    params: {launchType: 'deeplink', launchError: false, extra: {type: 'Channel'}},
  },
  {link: 'OWN/login', params: {launchType: 'normal', coldStart: true}},
  {link: 'https://elsewhere.example/team/channels/x', params: {launchError: true, extra: {type: 'Channel'}}},
  {link: 'https://elsewhere.example', params: {launchError: false, extra: {type: 'Server'}}},
  {link: '%%% <script>', params: {launchError: true, extra: {type: 'Invalid'}}},
  {link: `OWN/login/one_time_link?t=${TOKEN}`, params: {launchType: 'normal'}},
])('a launch by $link goes home with what is left to do', async ({link, params}) => {
  const {serverUrl} = await signedInServer();
  testDevice.links.setInitial(link.replace('OWN', serverUrl));
  const route = await determineInitialRoute();
  expect(route).toMatchObject({route: HOME, params: {serverUrl, ...params}});
  expect(JSON.stringify(route)).not.toContain(TOKEN);
});

test('a launch by a notification opens its channel, also one that is not stored yet', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addChannel({id: 'fresh', name: 'fresh'});
  const payload = {type: 'message', server_url: serverUrl, channel_id: 'fresh', team_id: 'team'};
  testDevice.notifications.setInitial({identifier: 'tap', payload});
  expect(await determineInitialRoute()).toMatchObject({route: HOME});
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('fresh'));
});

test('a launch by a notification of a direct message, which names no team, opens it also without the stored data', async () => {
  const {serverUrl, server} = await signedInServer();
  server.addChannel({id: 'direct', name: 'other__user', type: 'D', team_id: ''});
  await storeLastViewedTeamIdAndServer('team');
  await DatabaseManager.wipeServerData(serverUrl);
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const payload = {type: 'message', server_url: serverUrl, channel_id: 'direct'};
  testDevice.notifications.setInitial({identifier: 'tap', payload});
  expect(await determineInitialRoute()).toMatchObject({route: HOME});
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('direct'));
});

test.each([
  {name: 'ends a session that the server has ended', verified: 'true', isOver: true, expirations: 1},
  {name: 'ends no living session', verified: 'true', isOver: false, expirations: 0},
  {name: 'that is not verified ends nothing', verified: 'false', isOver: true, expirations: 0},
])('a launch by a session notification $name', async ({verified, isOver, expirations}) => {
  const {serverUrl, server} = await signedInServer();
  if (isOver) {
    server.state.sessions.clear();
  }
  const expired = listenTo('SESSION_EXPIRED');
  testDevice.notifications.setInitial({identifier: 'tap', payload: {type: 'session', server_url: serverUrl, verified}});
  expect(await determineInitialRoute()).toMatchObject({route: HOME});
  await delay(100);
  await waitFor(() => expect(expired).toHaveBeenCalledTimes(expirations));
});

test('posts that only this user has seen go at the next launch', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await sendEphemeralPost(serverUrl, 'for you', 'channel');
  await sendAddToChannelEphemeralPost(serverUrl, {id: 'user', username: 'alice'}, ['bob'], ['added'], 'channel');
  expect(await database.table('Post').fetchCount()).toBe(2);
  server.stall();
  await determineInitialRoute();
  await waitFor(async () => expect(await database.table('Post').fetchCount()).toBe(0));
});
