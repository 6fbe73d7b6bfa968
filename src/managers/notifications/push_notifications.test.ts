import {archiveChannel} from '@chat_server/state/channel';
import {answerAlert} from '@test/alerts';
import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {HOUR} from '@/constants/durations';
import {PUSH_PROXY_STATUS_VERIFIED} from '@/constants/push_proxy';
import {openDatabases} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import {getDeviceToken} from '@/database/queries/global';
import {getPostById} from '@/database/queries/post';
import {getActiveServerUrl} from '@/database/queries/servers';
import {getCurrentChannelId, getPushVerificationStatus} from '@/database/queries/system';
import {NavigationStore} from '@/managers/navigation/store';
import {beginReading, getCurrentThreadId, setCurrentThreadId} from '@/managers/reading';
import type {AppStateName} from '@/platform/app_state';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {describeNotices} from './appearance';
import {InAppNotificationStore} from './banner_store';
import {PushNotifications} from './push_notifications';
import {canReceiveNotifications, pushDisabledInServerAck} from './push_proxy';
import {convertToNotificationData} from './record';
import {processNotification} from './routing';
import {scheduleExpiredNotification} from './session_expiry';

function aNotice(serverUrl: string, fields: Record<string, unknown> = {}) {
  return {identifier: 'notice', payload: {type: 'message', server_url: serverUrl, channel_id: 'channel', ...fields}};
}

beforeEach(() => PushNotifications.init(false));

afterEach(() => {
  InAppNotificationStore.dismiss();
  NavigationStore.reset();
});

test('registering stores the token in the form that servers expect', async () => {
  await signedInServer();
  await PushNotifications.registerIfNeeded();
  await waitFor(async () => expect(await getDeviceToken()).toBe('android_rn-v2:simulated-device-token'));
});

test('the server hears of a token that comes late or changes, and of the permission, each once', async () => {
  const {server, database} = await signedInServer();
  const told = () =>
    server.received
      .filter(({path}) => path.endsWith('/sessions/device'))
      .map(({body}) => Object.values(body ?? {}).slice(0, 2));
  const becomes = (...expected: string[][]) => waitFor(() => expect(told()).toEqual(expected));
  const returnToApp = () => ['background', 'active'].forEach((state) => testDevice.appState.set(state as AppStateName));

  testDevice.notifications.permission = 'denied';
  await PushNotifications.registerIfNeeded();
  await becomes(['android_rn-v2:simulated-device-token', 'true']);
  // Until then the home shows a problem with notifications.
  await waitFor(async () => expect(await getPushVerificationStatus(database)).toBe(PUSH_PROXY_STATUS_VERIFIED));
  testDevice.notifications.permission = 'granted';
  returnToApp();
  await becomes(['android_rn-v2:simulated-device-token', 'true'], ['android_rn-v2:simulated-device-token', 'false']);
  returnToApp();
  testDevice.notifications.registration = 'new';
  await PushNotifications.registerIfNeeded();
  await becomes(
    ['android_rn-v2:simulated-device-token', 'true'],
    ['android_rn-v2:simulated-device-token', 'false'],
    ['android_rn-v2:new', 'false'],
  );

  // A browser has no token.
  testDevice.notifications.registration = '';
  await PushNotifications.registerIfNeeded();
  await waitFor(() => expect(told().at(-1)).toEqual(['', 'false']));
  expect(await getDeviceToken()).toBe('');
});

test('a server whose database did not open does not keep the notices of others from being described', async () => {
  const [readable, unreadable] = [await signedInServer(), await signedInServer()];
  await unreadable.database.close();
  openDatabases.serverDatabases.delete(unreadable.serverUrl);
  await describeNotices();
  const looks = testDevice.notifications.looks.map(({serverUrl, isOpen}) => [serverUrl, isOpen]);
  expect(Object.fromEntries(looks)).toEqual({[readable.serverUrl]: true, [unreadable.serverUrl]: false});
});

test.each([
  {name: 'the open channel', screen: 'channel', fields: {}, shows: false},
  {name: 'the channel beside the list', screen: 'channel_list', isTablet: true, fields: {}, shows: false},
  {name: 'a channel that was left for the list', screen: 'channel_list', fields: {}, shows: true},
  {name: 'another channel', screen: 'channel', fields: {channel_id: 'town-square'}, shows: true},
  {name: 'a collapsed thread of the open channel', screen: 'channel', fields: {root_id: 'root'}, shows: true},
  {name: 'the open thread', screen: 'thread', fields: {root_id: 'root'}, shows: false},
  {name: 'a call', screen: 'channel_list', fields: {sub_type: 'calls'}, shows: false},
  {name: 'an unknown server', screen: 'channel_list', fields: {server_url: '', server_id: 'x'}, shows: false},
])('a message for $name shows a banner: $shows', async ({screen, isTablet = false, fields, shows}) => {
  const {serverUrl} = await signedInServer();
  testDevice.facts.setTablet(isTablet);
  beginReading(serverUrl, 'channel');
  NavigationStore.updateFromNavigationState({routes: [{name: screen}]});
  setCurrentThreadId('root');
  await processNotification({
    ...convertToNotificationData(aNotice(serverUrl, fields), {userInteraction: false}),
    foreground: true,
  });
  expect(InAppNotificationStore.getState() !== undefined).toBe(shows);
});

test.each([
  {name: 'the active server', isActive: true, message: 'The code is 1234'},
  {name: 'another', isActive: false, message: 'New message'},
])('behind a fingerprint, the banner of $name says "$message"', async ({isActive, message}) => {
  const {serverUrl} = await signedInServer({config: {MobileEnableBiometrics: 'true'}});
  if (!isActive) {
    await signedInServer();
  }
  const notice = aNotice(serverUrl, {message: 'The code is 1234', channel_name: 'Secrets', sender_name: 'bob'});
  await processNotification({...convertToNotificationData(notice, {userInteraction: false}), foreground: true});
  const {payload} = InAppNotificationStore.getState()?.notification ?? {};
  expect([payload?.message, payload?.channel_name]).toEqual([message, isActive ? 'Secrets' : undefined]);
});

test('a tap on a notice says so if the stored data of its server cannot be read', async () => {
  const {serverUrl} = await signedInServer();
  openDatabases.serverDatabases.delete(serverUrl);
  await processNotification(convertToNotificationData(aNotice(serverUrl)));
  expect(testDevice.alerts.current()?.title).toBe('This server cannot be opened');
});

test.each([
  {verified: 'true', answer: 'newData'},
  {verified: 'false', answer: 'noData'},
])('in the background a message with verified=$verified is answered by $answer', async ({verified, answer}) => {
  const {serverUrl} = await signedInServer();
  testDevice.notifications.receive(aNotice(serverUrl, {verified}), 'background');
  await waitFor(() => expect(testDevice.notifications.answers).toEqual([answer]));
});

test('what a push brings along is not stored, since anybody may have sent it', async () => {
  const {serverUrl, database} = await signedInServer();
  const data = {posts: {order: ['carried'], posts: {carried: aPost({id: 'carried'})}}};
  // Without `foreground`, as when the app is in the background or a share lies above it.
  await processNotification(convertToNotificationData(aNotice(serverUrl, {data}), {userInteraction: false}));
  expect(await getPostById(database, 'carried')).toBeUndefined();
});

test.each([
  {name: 'a message', fields: {}, sound: true},
  {name: 'a call, which rings by itself,', fields: {sub_type: 'calls'}, sound: false},
  {name: 'that something was read elsewhere', fields: {type: 'clear'}, sound: false},
])('while the app is open, the notice of $name sounds: $sound', async ({fields, sound}) => {
  const {serverUrl} = await signedInServer();
  testDevice.notifications.receive(aNotice(serverUrl, fields), 'foreground');
  await waitFor(() => expect(testDevice.notifications.answers).toEqual([{alert: false, badge: true, sound}]));
});

test('a channel that was read elsewhere is no longer unread here', async () => {
  const {serverUrl, database} = await signedInServer({prepare: (server) => server.as('bob').post('channel', '@alice')});
  expect((await getMyChannel(database, 'channel'))?.mentionsCount).toBe(1);
  await processNotification(convertToNotificationData(aNotice(serverUrl, {type: 'clear'}), {userInteraction: false}));
  expect((await getMyChannel(database, 'channel'))?.mentionsCount).toBe(0);
});

test('a tap opens the channel, also an archived one, and tells when the user is no member of it or the server cannot be asked', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addChannel({id: 'fresh', name: 'fresh'});
  server.addChannel({id: 'secret', name: 'secret', type: 'P', members: ['bob']});
  archiveChannel(server.state, server.addChannel({id: 'old', name: 'old'}), server.state.users.require('other'));
  const failed = listenTo('NOTIFICATION_ERROR');

  for (const id of ['old', 'fresh']) {
    testDevice.notifications.tap(aNotice(serverUrl, {channel_id: id}));
    await waitFor(async () => expect(await getCurrentChannelId(database)).toBe(id));
  }
  testDevice.notifications.tap(aNotice(serverUrl, {channel_id: 'secret'}));
  await waitFor(() => expect(failed.mock.calls).toEqual([['Channel']]));
  expect(server.requests.filter((request) => request.includes('/channels/secret/'))).toHaveLength(1);
  server.answerWith(502);
  testDevice.notifications.tap(aNotice(serverUrl, {channel_id: 'far'}));
  await waitFor(() => expect(failed.mock.calls).toEqual([['Channel'], ['Connection']]));
  expect(await getCurrentChannelId(database)).toBe('fresh');
});

test.each([
  {name: 'a tapped notification ends a session that the server has ended', expected: ['SESSION_EXPIRED']},
  {name: 'so does one that only arrives', isTapped: false, expected: ['SERVER_LOGOUT']},
  {name: 'one that is not verified does not', verified: 'false', expected: []},
  {name: 'none ends a living session', isOver: false, expected: []},
])('$name', async ({isTapped = true, verified = 'true', isOver = true, expected}) => {
  const {serverUrl, server} = await signedInServer();
  if (isOver) {
    server.state.sessions.clear();
  }
  NavigationStore.updateFromNavigationState({routes: [{name: 'channel_list'}]});
  const heard: string[] = [];
  for (const name of ['SESSION_EXPIRED', 'SERVER_LOGOUT'] as const) {
    listenTo(name, () => heard.push(name));
  }
  const notice = aNotice(serverUrl, {type: 'session', verified});
  if (isTapped) {
    testDevice.notifications.tap(notice);
  } else {
    testDevice.notifications.receive(notice, 'background');
  }
  await delay(200);
  await waitFor(() => expect(heard).toEqual(expected));
});

test.each([
  {hours: 720, lifetime: 'every 30 days.'},
  {hours: 25, lifetime: 'every 1 day and 1 hour.'},
  {hours: 1 / 3, lifetime: 'every 1 hour.'},
])('the notice of a session that ends in $hours hours says "$lifetime"', ({hours, lifetime}) => {
  scheduleExpiredNotification('https://chat.example', {expires_at: Date.now() + hours * HOUR}, 'Chat');
  expect(testDevice.notifications.posted[0].body).toContain(lifetime);
});

test('a server that cannot send notifications says so until the user has acknowledged it', async () => {
  const {serverUrl} = await signedInServer();
  await canReceiveNotifications(serverUrl, 'false', getIntlShape());
  await answerAlert('Okay');
  await waitFor(async () => expect(await pushDisabledInServerAck(serverUrl)).toBe(true));
  stopClock();
  await canReceiveNotifications(serverUrl, 'false', getIntlShape());
  jest.advanceTimersByTime(5000);
  expect(testDevice.alerts.current()).toBeUndefined();
});

test('a tap on a reply opens its thread, on a server that was not the active one', async () => {
  const {serverUrl, server} = await signedInServer();
  const root = server.as('bob').post('channel', 'question');
  await signedInServer({config: {DiagnosticId: 'second'}});
  await processNotification(convertToNotificationData(aNotice(serverUrl, {root_id: root.id})));
  expect(await getActiveServerUrl()).toBe(serverUrl);
  expect(getCurrentThreadId()).toBe(root.id);
});

test('"Message not sent" goes when a late reply has arrived after all', async () => {
  const {serverUrl, server} = await signedInServer();
  const arrive = server.stall('POST /api/v4/posts');
  stopClock();
  const replied = testDevice.notifications.reply(aNotice(serverUrl), 'On my way');
  await server.waitForRequest('POST /api/v4/posts');
  jest.advanceTimersByTime(15_000);
  await replied;
  expect(testDevice.notifications.posted[0].body).toBe('Message not sent: On my way');
  arrive();
  await eventually(() => expect(testDevice.notifications.cancelled).toEqual([testDevice.notifications.posted[0].id]));
});
