// Servers that read from copies of their database do not find what is new: for a moment, they answer "not found".

import type {ChatServer} from '@chat_server/server';
import {isLive} from '@chat_server/state/collections';
import {updateTeam} from '@chat_server/state/team';
import {connectedServer} from '@test/connected_server';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {DAY} from '@/constants/durations';
import {PostTypes} from '@/constants/post';
import {ServerErrors} from '@/constants/server_errors';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {queryScheduledPost} from '@/database/queries/scheduled_post';
import {getCurrentChannelId} from '@/database/queries/system';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {createChannelBookmark, deleteChannelBookmark} from './bookmark';
import {burnPostNow} from './burn_on_read';
import {leaveChannel} from './channel_join';
import {joinIfNeededAndSwitchToChannel} from './channel_link';
import {openNotificationTarget} from './notification_target';
import {fetchPostsBefore} from './post';
import {deletePost} from './post_change';
import {createPost} from './post_create';
import {createScheduledPost} from './scheduled_post_create';
import {deleteScheduledPost} from './scheduled_post_removal';
import {removeCurrentUserFromTeam} from './team_switch';

const LAG_MS = 40;

type Undoing = {what: string; undo: (app: SignedInServer) => Promise<unknown>; left: (server: ChatServer) => unknown};

const livePosts = ({state}: ChatServer) => state.posts.all().filter(isLive);

test.each<Undoing>([
  {
    what: 'a message',
    undo: ({serverUrl, server}) => deletePost(serverUrl, server.as('alice').post('channel', 'oops')),
    left: livePosts,
  },
  {
    what: 'a message that burns',
    undo: ({serverUrl, server}) =>
      burnPostNow(serverUrl, server.as('alice').post('channel', 'oops', {type: PostTypes.BURN_ON_READ})),
    left: livePosts,
  },
  {
    what: 'a scheduled message',
    undo: async ({serverUrl, database}) => {
      await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'oops', scheduled_at: Date.now() + DAY});
      const [id] = await queryScheduledPost(database, 'channel').fetchIds();
      await deleteScheduledPost(serverUrl, id);
    },
    left: ({state}) => state.scheduledPosts.all(),
  },
  {
    what: 'a bookmark',
    undo: async ({serverUrl}) => {
      const link = {type: 'link', display_name: 'oops', link_url: 'https://example.com'} as const;
      const {bookmark} = orThrow(await createChannelBookmark(serverUrl, 'channel', link));
      await deleteChannelBookmark(serverUrl, 'channel', bookmark.id);
    },
    left: ({state}) => state.bookmarks.all().filter(isLive),
  },
  {
    what: 'joining a channel',
    undo: ({serverUrl}) => leaveChannel(serverUrl, 'channel'),
    left: ({state}) => state.channelMembers.keysOf('channel').filter((id) => id === 'user'),
  },
  {
    what: 'joining a team',
    undo: ({serverUrl}) => removeCurrentUserFromTeam(serverUrl, 'team'),
    left: ({state}) =>
      state.teamMembers.valuesOf('team').filter((member) => member.user_id === 'user' && isLive(member)),
  },
])('$what that the server does not find yet is taken back for all', async ({undo, left}) => {
  const app = await signedInServer();
  app.server.answerWith(404, 'DELETE', {times: 1});
  await undo(app);
  expect(left(app.server)).toEqual([]);
});

const prepare = (server: ChatServer) => {
  server.addTeam({id: 'second', name: 'second', members: ['bob']});
  server.addChannel({id: 'far', name: 'far', team_id: 'second', members: ['bob']});
};

test('a link opens a channel whose team must be joined first', async () => {
  const {serverUrl, server, database} = await signedInServer({prepare});
  server.lag(LAG_MS);
  const onError = jest.fn();
  await joinIfNeededAndSwitchToChannel(serverUrl, {name: 'far'}, {name: 'second'}, onError, getIntlShape());
  expect(onError).not.toHaveBeenCalled();
  expect(await getCurrentChannelId(database)).toBe('far');
});

test('a team appears, with its channels, when somebody adds the user, and when it is restored', async () => {
  const {server, database, handled} = await connectedServer({prepare});
  server.lag(LAG_MS);
  server.as('bob').request('POST', '/api/v4/teams/second/members', {user_id: 'user', team_id: 'second'});
  await handled();
  const [{id}] = server.state.channels.all().filter(({team_id, name}) => team_id === 'second' && name !== 'far');
  expect(await getMyChannel(database, id)).toBeDefined();

  const team = server.state.teams.require('second');
  updateTeam(server.state, team, {delete_at: Date.now()});
  await handled();
  expect(await getMyChannel(database, id)).toBeUndefined();
  await delay(2 * LAG_MS);
  updateTeam(server.state, team, {delete_at: 0});
  await handled();
  expect(await getMyChannel(database, id)).toBeDefined();
});

test('a channel that is made private shows so', async () => {
  const {server, database, handled} = await connectedServer();
  server.lag(LAG_MS);
  server.user('bob').roles = 'system_user system_admin';
  server.as('bob').request('PUT', '/api/v4/channels/channel/privacy', {privacy: 'P'});
  await handled();
  expect((await getChannelById(database, 'channel'))?.type).toBe('P');
});

test('a notification opens the first message of somebody new', async () => {
  const {serverUrl, server, database} = await signedInServer();
  server.lag(LAG_MS);
  const {id} = server.addConversation('alice', 'bob');
  await openNotificationTarget(serverUrl, {payload: {channel_id: id}, sentAt: Date.now()});
  expect(await getCurrentChannelId(database)).toBe(id);
});

test('a new message keeps its text when the server refuses a reply to it', async () => {
  const {serverUrl, server, database} = await signedInServer();
  server.lag(LAG_MS);
  const message = {channel_id: 'channel', root_id: '', message: 'Any ideas?'};
  const {post: root} = orThrow(await createPost(serverUrl, message));
  server.answerWith(400, 'POST /api/v4/posts', {id: ServerErrors.DELETED_ROOT_POST_ERROR});
  await createPost(serverUrl, {...message, root_id: root?.id ?? ''});
  expect(await getPostById(database, root?.id ?? '')).toMatchObject({message: 'Any ideas?', deleteAt: 0});
});

test('what was written before a new message is found', async () => {
  const {serverUrl, server} = await signedInServer();
  const {id: olderId} = server.as('bob').post('channel', 'Hello');
  server.lag(LAG_MS);
  const {id} = server.as('bob').post('channel', 'Anybody there?');
  const {posts} = orThrow(await fetchPostsBefore(serverUrl, 'channel', id));
  expect(posts.map((post) => post.id)).toEqual([olderId]);
});
