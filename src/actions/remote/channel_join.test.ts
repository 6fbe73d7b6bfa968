import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {sidebarOf} from '@test/sidebar';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {DAY} from '@/constants/durations';
import {Events} from '@/constants/events';
import {getMyChannel, queryAllMyChannel} from '@/database/queries/channel';
import {queryScheduledPostsForTeam} from '@/database/queries/scheduled_post';
import {getCurrentChannelId} from '@/database/queries/system';
import {connectRouter} from '@/managers/navigation/root';
import {NavigationStore} from '@/managers/navigation/store';
import {enterThread} from '@/managers/reading';
import {testDevice} from '@/platform/testing';
import {DefaultCall, DefaultCurrentCall, setCurrentCall} from '@/plugins/calls/state';

import {handleKickFromChannel, joinChannel, leaveChannel} from './channel_join';
import {switchToChannelById} from './channel_switch';
import {createScheduledPost} from './scheduled_post_create';

test.each([
  {name: 'by id', id: 'new', status: 200, first: 'new'},
  {name: 'by name', channelName: 'news', status: 200, first: 'new'},
  {name: 'in vain', id: 'new', status: 403, first: 'channel'},
])('joining $name puts "$first" on top, and its event fetches nothing again', async (row) => {
  const {id, channelName, status, first} = row;
  const {serverUrl, database, server, handled} = await connectedServer();
  server.addChannel({id: 'new', name: 'news', members: ['bob']});
  server.answerWith(status);

  const result = await joinChannel(serverUrl, 'team', id, channelName);
  await handled();

  const fetches = server.requests.filter((request) => request === 'GET /api/v4/channels/new');
  expect(fetches).toHaveLength(status === 200 ? 1 : 0);
  expect('error' in result).toBe(status !== 200);
  expect(Boolean(await getMyChannel(database, 'new'))).toBe(status === 200);
  expect((await sidebarOf(database)).Channels[0]).toBe(first);
});

test('a joined channel that cannot be fetched at once comes by its event', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  server.addChannel({id: 'new', members: ['bob']});
  server.answerByProxy(404, '/channels/new/members/me', {times: 1});
  await joinChannel(serverUrl, 'team', 'new');
  await handled();
  expect(await getMyChannel(database, 'new')).toBeDefined();
});

test.each([
  {
    name: 'with the first message of somebody new',
    begin: ({server}: SignedInServer) => server.as('bob').post(server.addConversation('bob', 'alice').id, 'Hello'),
  },
  {
    name: 'to which somebody has added the user',
    begin: ({server}: SignedInServer) =>
      server.as('bob').request('POST', '/api/v4/channels/new/members', {user_id: 'user'}),
  },
  {name: 'that the user joins', begin: ({serverUrl}: SignedInServer) => joinChannel(serverUrl, 'team', 'new')},
])('a channel $name shows, though the copy lags from which the server reads', async ({begin}) => {
  const app = await connectedServer({prepare: (server) => server.addChannel({id: 'new', members: ['bob']})});
  const stored = await queryAllMyChannel(app.database).fetchCount();
  app.server.answerWith(404, /members\/me$/, {times: 2});
  expect(await begin(app)).not.toHaveProperty('error');
  await app.handled();
  expect(await queryAllMyChannel(app.database).fetchCount()).toBe(stored + 1);
});

test.each([
  {name: 'an archived channel opens for a member', more: {members: ['alice'], delete_at: 1}, isIn: true},
  {name: 'an archived channel opens for nobody else', more: {members: ['bob'], delete_at: 1}, isIn: false},
  {name: 'a channel whose members may add nobody opens for them', more: {members: ['alice']}, status: 403, isIn: true},
])('$name', async ({more, status = 200, isIn}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.addChannel({id: 'old', ...more});
  server.answerWith(status, 'POST /api/v4/channels/old/members');
  expect('error' in (await joinChannel(serverUrl, 'team', 'old'))).toBe(!isIn);
  expect(Boolean(await getMyChannel(database, 'old'))).toBe(isIn);
  expect((await sidebarOf(database)).Channels.includes('old')).toBe(isIn);
});

test('joining a conversation by name adds nobody', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const {id, name} = server.addConversation('alice', 'bob');
  await joinChannel(serverUrl, 'team', '', name);
  expect(await getMyChannel(database, id)).toBeDefined();
  expect(server.requests).not.toContain(`POST /api/v4/channels/${id}/members`);
});

test.each([
  {name: 'on a phone', isTablet: false, status: 200, current: '', posts: 0},
  {name: 'on a tablet', isTablet: true, status: 200, current: 'town-square', posts: 0},
  {name: 'in vain', isTablet: false, status: 403, current: 'channel', posts: 1},
])(
  'leaving $name ends in the channel "$current", with $posts posts left',
  async ({isTablet, status, current, posts}) => {
    const {serverUrl, database, server} = await signedInServer({currentChannelId: 'channel', posts: [aPost()]});
    testDevice.facts.setTablet(isTablet);
    server.answerWith(status);

    await leaveChannel(serverUrl, 'channel');

    await waitFor(async () => expect(await getCurrentChannelId(database)).toBe(current));
    expect(await database.table('Post').where({channelId: 'channel'}).fetchCount()).toBe(posts);
  },
);

test('what is scheduled in a channel stays on the list when the user leaves it', async () => {
  const {serverUrl, database} = await signedInServer();
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
  await leaveChannel(serverUrl, 'channel');
  expect(await getMyChannel(database, 'channel')).toBeUndefined();
  expect(await queryScheduledPostsForTeam(database, 'team').fetchCount()).toBe(1);
});

test('a channel that is slow to leave does not close the one that was opened since', async () => {
  const {serverUrl, database, server} = await signedInServer({currentChannelId: 'channel'});
  const release = server.stall('DELETE');
  const leaving = leaveChannel(serverUrl, 'channel');
  await switchToChannelById(serverUrl, 'town-square');
  release();
  await leaving;
  expect(await getCurrentChannelId(database)).toBe('town-square');
});

test.each([
  {name: 'the open channel on a phone', lost: 'channel', current: '', alerts: [['Channel']]},
  {
    name: 'the open channel on a tablet',
    lost: 'channel',
    isTablet: true,
    current: 'town-square',
    alerts: [['Channel']],
  },
  {name: 'the open channel, of which a call has told,', lost: 'channel', isTold: true, current: '', alerts: []},
  {name: 'the channel that was open last, on a phone', lost: 'channel', open: '(home)', current: '', alerts: []},
  {name: 'another channel', lost: 'town-square', current: 'channel', alerts: []},
  {
    name: 'another channel, of which a thread is open,',
    lost: 'town-square',
    thread: 'root',
    current: 'channel',
    alerts: [['Town Square']],
    closesScreen: false,
  },
  {
    name: 'a channel of a server behind',
    lost: 'channel',
    isTablet: true,
    isBehind: true,
    current: 'town-square',
    alerts: [],
  },
])(
  'losing $name ends in the channel "$current", and tells $alerts',
  async ({
    lost,
    isTablet = false,
    isBehind,
    isTold = false,
    open = 'channel',
    thread = '',
    current,
    alerts,
    ...row
  }) => {
    const posts = [aPost({id: 'root', channel_id: 'town-square'})];
    const {serverUrl, database} = await signedInServer({currentChannelId: 'channel', posts});
    if (isBehind) {
      await signedInServer();
    }
    testDevice.facts.setTablet(isTablet);
    const alert = listenTo(Events.LEAVE_CHANNEL);
    const connection = connectRouter(testDevice.router.port);
    NavigationStore.updateFromNavigationState({routes: [{name: open}]});
    const leaveThread = enterThread(thread);

    if (isTold) {
      setCurrentCall({...DefaultCall, ...DefaultCurrentCall, serverUrl, channelId: lost, myUserId: 'user'});
    }
    await handleKickFromChannel(serverUrl, lost);
    leaveThread();
    connection.remove();
    setCurrentCall(null);

    expect(await getCurrentChannelId(database)).toBe(current);
    expect(alert.mock.calls).toEqual(alerts);
    const {closesScreen = isTold || alerts.length > 0} = row;
    expect(testDevice.router.moves().length > 0).toBe(closesScreen);
  },
);
