import type {ChatServer} from '@chat_server/server';
import {addToChannel} from '@chat_server/state/member';
import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';

import {handleReconnect as synchronise} from '@/actions/remote/sync/reconnect';
import {removeCurrentUserFromTeam} from '@/actions/remote/team_switch';
import {inTurnOf} from '@/actions/turns';
import {QX_TABLES} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import {getMyChannel} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getTeamById, queryMyTeamsByIds} from '@/database/queries/team';
import {enterThread} from '@/managers/reading';
import {handleReconnect} from '@/managers/websocket/slots';
import {emptyFunction} from '@/utils/functions';
import {delay} from '@/utils/promises';

const {CATEGORY, CHANNEL} = QX_TABLES.SERVER;

const prepare = (server: ChatServer) => server.addTeam({id: 'second', name: 'second', display_name: 'Zebra'});
const teamText = (server: ChatServer, fields = {}) => ({
  team: JSON.stringify({...server.state.teams.require('team'), ...fields}),
});

test('a team that the user is added to comes with its channels and categories, fetched once', async () => {
  const {server, database, handled} = await connectedServer();
  prepare(server);
  server.emit('added_to_team', {team_id: 'second'});
  server.emit('added_to_team', {team_id: 'second'});
  await handled();

  expect(await queryMyTeamsByIds(database, ['second']).fetchCount()).toBe(1);
  expect(await database.table(CHANNEL).where({teamId: 'second'}).fetchCount()).toBe(1);
  expect(await database.table(CATEGORY).where({teamId: 'second'}).fetchCount()).toBe(3);
  expect(server.requests.filter((request) => request === 'GET /api/v4/teams/second')).toHaveLength(1);
});

test('a renamed team keeps the id of its invitations, which the event leaves out', async () => {
  const {server, database, handled} = await connectedServer();
  const {invite_id} = server.state.teams.require('team');
  server.emit('update_team', teamText(server, {display_name: 'Renamed', update_at: 9e12, invite_id: ''}));
  await handled();
  expect(await getTeamById(database, 'team')).toMatchObject({displayName: 'Renamed', inviteId: invite_id});
});

test('a channel that the user is added to while those of their new team are fetched is there, too', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  prepare(server);
  const late = server.addChannel({id: 'late', team_id: 'second'});
  server.state.channelMembers.delete('late', 'user');
  const release = server.delayAnswer('/teams/second/channels');
  server.emit('added_to_team', {team_id: 'second'});
  await server.waitForRequest('/teams/second/channels/members');
  // By now, the server has written its answer.
  await delay(50);
  addToChannel(server.state, late, server.user('alice'));
  await server.waitForRequest('/channels/late');
  await inTurnOf(serverUrl, ['late'], emptyFunction);
  release();
  await handled();
  await eventually(async () => expect(await getMyChannel(database, 'late')).toBeDefined());
});

test.each([
  {event: 'added_to_team', route: '/teams/second/channels'},
  {event: 'restore_team', route: '/teams/second/members/me'},
] as const)('after $event, a synchronisation brings what a proxy keeps back at $route', async ({event, route}) => {
  const {server, database, handled} = await connectedServer();
  handleReconnect.fill(synchronise);
  const team = prepare(server);
  server.answerByProxy(404, route, {times: 1});
  stopClock();
  server.emit(event, {team_id: team.id, team: JSON.stringify(team)});
  await Promise.allSettled([handled()]);
  await eventually(async () => {
    jest.advanceTimersByTime(SECOND);
    expect(await database.table(CHANNEL).where({teamId: 'second'}).fetchCount()).toBe(1);
  });
});

test.each([
  {left: {team_id: 'team', user_id: 'user'}, teams: ['second'], current: 'second'},
  {left: {team_id: 'second', user_id: 'user'}, teams: ['team'], current: 'team'},
  {left: {team_id: 'team', user_id: 'other'}, teams: ['second', 'team'], current: 'team'},
])('after $left has left, the teams are $teams', async ({left, teams, current}) => {
  const {server, database, handled} = await connectedServer({prepare});
  server.emit('leave_team', left);
  await handled();

  expect((await queryMyTeamsByIds(database, ['team', 'second']).fetchIds()).sort()).toEqual(teams);
  expect(await getCurrentTeamId(database)).toBe(current);
});

test.each([
  {isOwnWish: true, notices: 0},
  {isOwnWish: false, notices: 1},
])('leaving a team (by own wish: $isOwnWish) gives $notices notices of a removal', async ({isOwnWish, notices}) => {
  const {server, serverUrl, database, handled} = await connectedServer({prepare});
  const told = listenTo('LEAVE_TEAM');
  const answer = server.stall('DELETE /api/v4/teams/team/members');
  const leaving = isOwnWish && removeCurrentUserFromTeam(serverUrl, 'team');
  if (leaving) {
    await server.waitForRequest('DELETE /api/v4/teams/team/members');
  }
  server.emit('leave_team', {team_id: 'team', user_id: 'user'});
  await handled();
  expect(await getCurrentTeamId(database)).toBe('second');

  answer();
  await leaving;
  expect(told).toHaveBeenCalledTimes(notices);
});

test.each([
  {name: 'one of its threads', channel: 'far', notices: 1},
  {name: 'a thread of another', channel: 'channel', notices: 0},
])('the loss of a team that is not current gives $notices notices while $name is open', async ({channel, notices}) => {
  const {server, handled} = await connectedServer({
    prepare: (own) => {
      prepare(own);
      own.addChannel({id: 'far', team_id: 'second'});
    },
    posts: [aPost({id: 'root', channel_id: channel})],
  });
  const told = listenTo('LEAVE_TEAM');
  const leaveThread = enterThread('root');
  server.emit('leave_team', {team_id: 'second', user_id: 'user'});
  await handled();
  leaveThread();
  expect(told).toHaveBeenCalledTimes(notices);
});

test('an archived team goes, comes back with its channels when it is restored, and can be renamed', async () => {
  const {server, database, handled} = await connectedServer({prepare});
  const channels = database.table(CHANNEL).where({teamId: 'team'});
  server.emit('delete_team', teamText(server));
  await handled();
  expect(await channels.fetchCount()).toBe(0);

  server.emit('restore_team', teamText(server));
  await handled();
  expect(await channels.fetchCount()).toBe(2);

  server.emit('update_team', teamText(server, {display_name: 'Renamed', update_at: Date.now() + 1000}));
  await handled();
  expect((await getTeamById(database, 'team'))?.displayName).toBe('Renamed');
});
