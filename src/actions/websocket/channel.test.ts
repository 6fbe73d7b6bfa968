import type {ChatServer} from '@chat_server/server';
import {moveChannel} from '@chat_server/state/administration';
import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';

import {setCurrentTeamAndChannelId} from '@/actions/local/system';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {getCurrentTeamAndChannel} from '@/actions/remote/sync/landing';
import {QX_TABLES} from '@/constants/database';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {getChannelCategory} from '@/database/queries/category';
import {
  getChannelById,
  getMyChannel,
  queryMyChannelSettingsByIds,
  queryUsersOnChannel,
} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {getCurrentChannelId, getCurrentTeamId} from '@/database/queries/system';
import {NavigationStore} from '@/managers/navigation/store';
import {testDevice} from '@/platform/testing';

const {CATEGORY_CHANNEL, CHANNEL_INFO} = QX_TABLES.SERVER;

const archive = (server: ChatServer) => server.as('bob').request('DELETE', '/api/v4/channels/channel');
const removeAlice = (server: ChatServer) => server.as('bob').request('DELETE', '/api/v4/channels/channel/members/user');

test.each([
  {
    name: 'a channel made on another device',
    act: (server: ChatServer) =>
      server
        .as('alice')
        .request('POST', '/api/v4/channels', {team_id: 'team', name: 'new', display_name: 'New', type: 'O'}),
    displayName: 'New',
  },
  {
    name: 'a channel that the user is added to',
    act: (server: ChatServer) => {
      server.addChannel({id: 'new', display_name: 'New', members: ['bob']});
      server.as('bob').request('POST', '/api/v4/channels/new/members', {user_id: 'user'});
    },
    displayName: 'New',
  },
  {
    name: 'a conversation that somebody begins',
    act: (server: ChatServer) => server.as('bob').post(server.addConversation('bob', 'alice').id, 'hello'),
    displayName: 'Bob Baker',
  },
])('$name comes into the channel list, with its posts', async ({act, displayName}) => {
  const {server, database, handled} = await connectedServer();
  act(server);
  await handled();

  const [post] = server.state.posts.all();
  expect((await getChannelById(database, post.channel_id))?.displayName).toBe(displayName);
  expect(await database.table(CATEGORY_CHANNEL).where({channelId: post.channel_id}).fetchCount()).toBe(1);
  expect(await getPostById(database, post.id)).toBeDefined();
});

test.each([
  {name: 'left elsewhere', act: (server: ChatServer) => server.as('alice').leave('channel'), alerts: ['left Channel']},
  {name: 'lost by a removal', act: removeAlice, alerts: ['removed from Channel']},
  {name: 'archived', act: archive, canView: 'false', alerts: ['archived Channel']},
  {name: 'archived but viewable', act: archive, alerts: []},
])('an open channel that is $name closes only with an alert: $alerts', async ({act, canView = 'true', alerts}) => {
  const config = {ExperimentalViewArchivedChannels: canView};
  const prepare = (server: ChatServer) => server.addChannel({id: 'channel', display_name: 'Channel', admins: ['bob']});
  const {server, database, handled} = await connectedServer({config, prepare, currentChannelId: 'channel'});
  NavigationStore.updateFromNavigationState({routes: [{name: Screens.CHANNEL}]});
  const shown: string[] = [];
  listenTo(Events.LEAVE_CHANNEL, (name) => shown.push(`removed from ${name}`));
  listenTo(Events.LEFT_CHANNEL, (name) => shown.push(`left ${name}`));
  listenTo(Events.CHANNEL_ARCHIVED, (name) => shown.push(`archived ${name}`));
  act(server);
  await handled();

  const stays = alerts.length === 0;
  expect(shown).toEqual(alerts);
  expect(await getCurrentChannelId(database)).toBe(stays ? 'channel' : '');
  expect((await getChannelById(database, 'channel'))?.deleteAt).toEqual(
    stays ? server.state.channels.require('channel').delete_at : undefined,
  );
});

test('whoever loses the open channel and the one before it at once is left in a third one', async () => {
  const {serverUrl, database, server, handled} = await connectedServer({
    prepare: (practice) => practice.addChannel({id: 'before', name: 'before'}),
  });
  testDevice.facts.setTablet(true);
  for (const id of ['town-square', 'before', 'channel']) {
    await switchToChannelById(serverUrl, id);
  }
  ['channel', 'before'].forEach((id) => server.as('alice').leave(id));
  await handled();
  expect(await getCurrentChannelId(database)).toBe('town-square');
});

test("other people's joining and leaving changes the members", async () => {
  const {server, database, handled} = await connectedServer();
  const members = () => queryUsersOnChannel(database, 'channel').fetchIds();
  server.addUser({id: 'new', username: 'carol'});
  server.as('carol').join('channel');
  await handled();
  expect(await members()).toContain('new');

  server.as('carol').leave('channel');
  await handled();
  expect(await members()).toEqual(['user']);
});

test('a changed channel is stored, and loses its posts when its translation is switched off', async () => {
  const prepare = (server: ChatServer) => server.addChannel({id: 'channel', autotranslation: true});
  const {server, database, handled} = await connectedServer({prepare, posts: [aPost()]});
  const changes = {display_name: 'Renamed', header: 'Read this', autotranslation: false, update_at: Date.now() + 1000};
  server.emit('channel_updated', {channel: JSON.stringify({...server.state.channels.require('channel'), ...changes})});
  await handled();

  expect((await getChannelById(database, 'channel'))?.displayName).toBe('Renamed');
  expect((await database.table(CHANNEL_INFO).find('channel'))?.header).toBe('Read this');
  expect(await getPostById(database, 'post')).toBeUndefined();
});

test.each([
  {change: {desktop: 'all'}, refreshes: false},
  {change: {push: 'all'}, refreshes: true},
])('the changed setting $change is stored; the badge is counted anew: $refreshes', async ({change, refreshes}) => {
  const {server, database, handled} = await connectedServer();
  server.as('alice').request('PUT', '/api/v4/channels/channel/members/user/notify_props', change);
  await handled();

  expect((await queryMyChannelSettingsByIds(database, ['channel']).fetchFirst())?.notifyProps).toMatchObject(change);
  expect(server.requests.some((request) => request.endsWith('badge_count/refresh'))).toBe(refreshes);
});

test('the first messages of a conversation count once, although the fetched counts hold them already', async () => {
  const {server, database, handled} = await connectedServer();
  const {id} = server.addConversation('bob', 'alice');
  server.as('bob').post(id, 'one');
  await handled();
  expect(await getMyChannel(database, id)).toMatchObject({isUnread: true, mentionsCount: 1, messageCount: 1});

  server.as('bob').post(id, 'two');
  await handled();
  expect(await getMyChannel(database, id)).toMatchObject({mentionsCount: 2, messageCount: 2});
});

test('a channel is made private, archived and restored', async () => {
  const prepare = (server: ChatServer) => (server.user('bob').roles = 'system_user system_admin');
  const {server, database, handled} = await connectedServer({prepare});
  server.as('bob').request('PUT', '/api/v4/channels/channel/privacy', {privacy: 'P'});
  archive(server);
  await handled();
  // An event that comes late tells of an earlier restoration.
  server.emit('channel_restored', {channel_id: 'channel'});
  await handled();
  expect((await getChannelById(database, 'channel'))?.deleteAt).toBeGreaterThan(0);

  server.as('bob').request('POST', '/api/v4/channels/channel/restore');
  await handled();
  expect(await getChannelById(database, 'channel')).toMatchObject({type: 'P', deleteAt: 0});
});

test('the open group conversation becomes a channel of another team, and takes the user along', async () => {
  let id = '';
  const {server, database, operator, handled} = await connectedServer({
    prepare(chat) {
      chat.addUser({id: 'carol', username: 'carol'});
      chat.addTeam({id: 'second', name: 'second'});
      ({id} = chat.addConversation('alice', 'bob', 'carol'));
    },
  });
  await setCurrentTeamAndChannelId(operator, 'team', id);
  const channel = {team_id: 'second', name: 'plans', display_name: 'Plans'};
  server.as('bob').request('POST', `/api/v4/channels/${id}/convert_to_channel`, channel);
  await handled();

  expect(await getChannelById(database, id)).toMatchObject({type: 'P', teamId: 'second', displayName: 'Plans'});
  expect(await database.table(CATEGORY_CHANNEL).where({channelId: id}).fetchIds()).toEqual([`second_${id}`]);
  expect(await getCurrentTeamId(database)).toBe('second');
});

test.each([
  {when: 'while it is open', events: []},
  {when: 'right after it was made private', events: ['channel_converted'] as const},
  {when: 'right after it was restored', events: ['channel_restored'] as const},
])('a channel that is moved to another team $when is listed there, and its reader stays in it', async ({events}) => {
  const {server, database, operator, handled} = await connectedServer({
    prepare: (practice) => practice.addTeam({id: 'second', name: 'second'}),
  });
  await setCurrentTeamAndChannelId(operator, 'team', 'channel');
  const {state, user} = server;
  events.forEach((name) => server.emit(name, {channel_id: 'channel'}));
  moveChannel(state, state.channels.require('channel'), state.teams.require('second'), user('bob'));
  await handled();
  expect(await getCurrentTeamAndChannel(database)).toEqual({teamId: 'second', channelId: 'channel'});
  expect(await getChannelCategory(database, 'second', 'channel')).toBeDefined();
});
