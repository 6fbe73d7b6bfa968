// Servers that read from copies of their database do not find what is new: for a moment, they answer "not found".

import type {ChatServer} from '@chat_server/server';
import {isLive} from '@chat_server/state/collections';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {DAY} from '@/constants/durations';
import {PostTypes} from '@/constants/post';
import {queryScheduledPost} from '@/database/queries/scheduled_post';

import {createChannelBookmark, deleteChannelBookmark} from './bookmark';
import {burnPostNow} from './burn_on_read';
import {leaveChannel} from './channel_join';
import {deletePost} from './post_change';
import {createScheduledPost} from './scheduled_post_create';
import {deleteScheduledPost} from './scheduled_post_removal';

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
    what: 'a membership',
    undo: ({serverUrl}) => leaveChannel(serverUrl, 'channel'),
    left: ({state}) => state.channelMembers.keysOf('channel').filter((id) => id === 'user'),
  },
])('$what that the server does not find yet is taken back for all', async ({undo, left}) => {
  const app = await signedInServer();
  app.server.answerWith(404, 'DELETE', {times: 1});
  await undo(app);
  expect(left(app.server)).toEqual([]);
});
