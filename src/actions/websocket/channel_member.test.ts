import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aChannelMembership, aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {updateMyChannelLastFetchedAt} from '@/actions/local/channel';
import {updateDraftMessage} from '@/actions/local/draft';
import {joinChannel, leaveChannel} from '@/actions/remote/channel_join';
import {fetchPostThread} from '@/actions/remote/post';
import {syncTeamThreads} from '@/actions/remote/thread_sync';
import {Events} from '@/constants/events';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {getThreadById} from '@/database/queries/thread';
import {enterThread} from '@/managers/reading';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {newCurrentCall} from '@/plugins/calls/current_call';
import {liveConnection} from '@/plugins/calls/live_connection';

import {handleChannelMemberUpdatedEvent, handleUserRemovedFromChannelEvent} from './channel_member';

test.each([
  {name: 'turns translation off', disabled: true, posts: ['unsent'], lastFetchedAt: 0, refetches: 1},
  {name: 'is silent on translation', disabled: undefined, posts: ['sent', 'unsent'], lastFetchedAt: 7, refetches: 0},
])('a membership that $name keeps what the user has not sent', async ({disabled, posts, lastFetchedAt, refetches}) => {
  const {server, serverUrl, database, handled} = await connectedServer({
    posts: [aPost({id: 'sent'}), aPost({id: 'unsent', pending_post_id: 'unsent'})],
  });
  await updateDraftMessage(serverUrl, 'channel', 'sent', 'half a reply');
  await updateMyChannelLastFetchedAt(serverUrl, 'channel', 7, {prepareRecordsOnly: false});
  const refetch = listenTo(Events.POST_DELETED_FOR_CHANNEL);

  const membership = aChannelMembership({roles: 'channel_admin', autotranslation_disabled: disabled});
  server.emit('channel_member_updated', {channelMember: JSON.stringify(membership)});
  await handled();

  expect(await database.table('Post').sortBy('id').fetchIds()).toEqual(posts);
  expect(await database.table('Draft').fetchCount()).toBe(1);
  expect(await getMyChannel(database, 'channel')).toMatchObject({roles: 'channel_admin', lastFetchedAt});
  expect(refetch).toHaveBeenCalledTimes(refetches);
});

test('an open thread stays when the user turns translation off, and its posts are replaced', async () => {
  const app = await connectedServer({posts: [aPost({id: 'root', message: 'Lunch?'})]});
  const {server, serverUrl, database, handled} = app;
  const leave = enterThread('root');
  const membership = aChannelMembership({autotranslation_disabled: true});
  server.emit('channel_member_updated', {channelMember: JSON.stringify(membership)});
  await handled();
  expect(await getPostById(database, 'root')).toMatchObject({message: 'Lunch?'});

  // Without a change of the post's time, as where only its translation differs.
  Object.assign(server.state.posts.require('root'), {message: 'Trưa nay?'});
  await fetchPostThread(serverUrl, 'root');
  leave();
  expect(await getPostById(database, 'root')).toMatchObject({message: 'Trưa nay?'});
});

test.each([
  {
    place: 'on another device',
    rejoin: ({server}: SignedInServer) => [server.as('alice').leave('channel'), server.as('alice').join('channel')],
  },
  {
    place: 'here',
    rejoin: async ({serverUrl}: SignedInServer) => {
      await leaveChannel(serverUrl, 'channel');
      await joinChannel(serverUrl, 'team', 'channel');
    },
  },
])('whoever leaves a channel and joins it again $place has its unread threads again', async ({rejoin}) => {
  const app = await connectedServer({
    config: {CollapsedThreads: 'always_on'},
    prepare(server) {
      server.as('alice').post('channel', 'Lunch?', {id: 'root'});
      server.as('bob').reply('root', 'At noon');
    },
  });
  await syncTeamThreads(app.serverUrl, 'team');
  await rejoin(app);
  await app.handled();
  await eventually(async () => expect((await getThreadById(app.database, 'root'))?.unreadReplies).toBe(1));
});

test.each([
  {way: 'left here', lose: ({serverUrl}: SignedInServer) => leaveChannel(serverUrl, 'channel'), reason: 'has left'},
  {way: 'lost by a removal', lose: () => {}, reason: 'was removed'},
])('a call in a channel that is $way ends with that reason, although no remover is named', async ({lose, reason}) => {
  const app = await signedInServer();
  newCurrentCall(app.serverUrl, 'channel', 'user');
  const disconnect = jest.fn();
  liveConnection.current = {disconnect} as never;
  await lose(app);
  const broadcast = {user_id: '', channel_id: 'channel', team_id: ''};
  const event = {event: 'user_removed', data: {user_id: 'user'}, broadcast, seq: 1};
  await handleUserRemovedFromChannelEvent(app.serverUrl, event);
  liveConnection.current = undefined;
  expect(String(disconnect.mock.calls)).toContain(reason);
});

test('a translation choice is not stored before the posts with the old one are gone', async () => {
  const {serverUrl, database} = await signedInServer({posts: [aPost()]});
  const event = {
    event: 'channel_member_updated',
    data: {channelMember: JSON.stringify(aChannelMembership({autotranslation_disabled: true}))},
    broadcast: {user_id: 'user', channel_id: '', team_id: ''},
    seq: 1,
  };
  disk.failNextWrite();
  await expect(handleChannelMemberUpdatedEvent(serverUrl, event)).rejects.toThrow();
  await handleChannelMemberUpdatedEvent(serverUrl, event);
  expect(await database.table('Post').fetchCount()).toBe(0);
});
