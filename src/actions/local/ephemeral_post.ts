// Posts that this user alone sees. They never reach the server, and go at the next launch.

import {localAction} from '@/actions/frame';
import {fetchPostAuthors} from '@/actions/remote/post_authors';
import {PostTypes} from '@/constants/post';
import {getCurrentUserId} from '@/database/queries/system';
import type {RawPost} from '@/types/post';
import {generateId} from '@/utils/ids';

import {writeOrThrow} from './batch';
import {prepareNewPosts} from './channel_posts';

type Content = Pick<RawPost, 'channel_id' | 'message' | 'props' | 'root_id' | 'type' | 'user_id'>;

export function sendEphemeralPost(
  serverUrl: string,
  message: string,
  channelId: string,
  rootId = '',
  senderId?: string,
) {
  return localAction('sendEphemeralPost', serverUrl, async ({database, operator}) => {
    if (!channelId) {
      throw new Error('channel Id not defined');
    }
    const post = ephemeralPost(Date.now(), {
      type: PostTypes.EPHEMERAL,
      user_id: senderId || (await getCurrentUserId(database)),
      channel_id: channelId,
      root_id: rootId,
      message,
      props: {},
    });
    await fetchPostAuthors(serverUrl, [post]);
    await writeOrThrow(operator, await prepareNewPosts(operator, [post]), 'sendEphemeralPost');
    return {post};
  });
}

/** Tells, with one of the messages each, that `user` has added these people to the channel. */
export function sendAddToChannelEphemeralPost(
  serverUrl: string,
  user: {id: string; username: string},
  addedUsernames: readonly string[],
  messages: readonly string[],
  channelId: string,
  rootId = '',
) {
  return localAction('sendAddToChannelEphemeralPost', serverUrl, async ({operator}) => {
    const now = Date.now();
    const posts = addedUsernames.map((addedUsername, place) =>
      ephemeralPost(now, {
        type: PostTypes.EPHEMERAL_ADD_TO_CHANNEL,
        user_id: user.id,
        channel_id: channelId,
        root_id: rootId,
        message: messages[place],
        props: {username: user.username, addedUsername},
      }),
    );
    await writeOrThrow(operator, await prepareNewPosts(operator, posts), 'sendAddToChannelEphemeralPost');
    return {posts};
  });
}

function ephemeralPost(time: number, content: Content): RawPost {
  return {id: generateId(), create_at: time, update_at: time, edit_at: 0, delete_at: 0, ...content};
}
