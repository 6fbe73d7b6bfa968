import {aBookmark} from '@test/fixtures';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {DAY} from '@/constants/durations';
import {PostTypes} from '@/constants/post';
import {queryBookmarks} from '@/database/queries/bookmark';
import {getMyChannel, queryChannelMembers} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {queryScheduledPost} from '@/database/queries/scheduled_post';

import {createChannelBookmark, deleteChannelBookmark} from './bookmark';
import {burnPostNow} from './burn_on_read';
import {leaveChannel} from './channel_join';
import {addMembersToChannel, removeMemberFromChannel} from './channel_member';
import {fetchPostsForChannel} from './post';
import {deletePost} from './post_change';
import {createScheduledPost} from './scheduled_post_create';
import {deleteScheduledPost} from './scheduled_post_removal';
import {logout} from './session';

type Deed = {end: () => Promise<unknown>; lasts: () => unknown};

const DEEDS: Record<string, (app: SignedInServer) => Promise<Deed>> = {
  'a message': async ({serverUrl, database, server}) => {
    const post = server.as('alice').post('channel', 'wrong channel');
    await fetchPostsForChannel(serverUrl, 'channel');
    return {end: () => deletePost(serverUrl, post), lasts: () => getPostById(database, post.id)};
  },
  'a message that burns': async ({serverUrl, database, server}) => {
    const post = server.as('bob').post('channel', 'secret', {type: PostTypes.BURN_ON_READ});
    await fetchPostsForChannel(serverUrl, 'channel');
    return {end: () => burnPostNow(serverUrl, post), lasts: () => getPostById(database, post.id)};
  },
  'a scheduled message': async ({serverUrl, database}) => {
    const post = {channel_id: 'channel', root_id: '', message: 'later', scheduled_at: Date.now() + DAY};
    orThrow(await createScheduledPost(serverUrl, post));
    const scheduled = queryScheduledPost(database, 'channel');
    const [stored] = await scheduled.fetch();
    return {end: () => deleteScheduledPost(serverUrl, stored.id), lasts: () => scheduled.fetchCount()};
  },
  'a bookmark': async ({serverUrl, database}) => {
    const {bookmark} = orThrow(await createChannelBookmark(serverUrl, 'channel', aBookmark()));
    return {
      end: () => deleteChannelBookmark(serverUrl, 'channel', bookmark.id),
      lasts: () => queryBookmarks(database, 'channel').fetchCount(),
    };
  },
  "one's own membership": async ({serverUrl, database}) => ({
    end: () => leaveChannel(serverUrl, 'channel'),
    lasts: () => getMyChannel(database, 'channel'),
  }),
  "somebody else's membership": async ({serverUrl, database}) => {
    orThrow(await addMembersToChannel(serverUrl, 'channel', ['other']));
    return {
      end: () => removeMemberFromChannel(serverUrl, 'channel', 'other'),
      lasts: () => queryChannelMembers(database, 'channel').where({userId: 'other'}).fetchCount(),
    };
  },
  'the session': async ({serverUrl}) => {
    let hasEnded = false;
    return {end: async () => (hasEnded = (await logout(serverUrl)).data), lasts: () => !hasEnded};
  },
};

test.each(Object.keys(DEEDS))('%s ends only when the server itself says so', async (thing) => {
  const app = await signedInServer();
  const {end, lasts} = await DEEDS[thing](app);
  for (const status of [200, 302, 401, 403, 404]) {
    const lift = app.server.answerByProxy(status);
    await end();
    expect([status, Boolean(await lasts())]).toEqual([status, true]);
    lift();
  }
  await end();
  expect(await lasts()).toBeFalsy();
});
