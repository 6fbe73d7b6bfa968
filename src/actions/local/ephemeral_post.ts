// Posts that only this user sees. They are never sent to the server, and are deleted at the next launch.

import {localAction} from '@/actions/frame';
import {PostTypes} from '@/constants/post';
import type {ServerDataOperator} from '@/database/operator/server';
import type {RawPost} from '@/types/post';
import {generateId} from '@/utils/ids';
import {serverNow} from '@/utils/server_time';

import {prepareNewPosts} from './channel_posts';

type Content = Pick<RawPost, 'channel_id' | 'message' | 'props' | 'root_id' | 'type' | 'user_id'>;

/** Shows a message for each of the added people that `user` has added them to the channel. */
export function sendAddToChannelEphemeralPost(
  serverUrl: string,
  user: {id: string; username: string},
  addedUsernames: readonly string[],
  messages: readonly string[],
  channelId: string,
  rootId = '',
) {
  return localAction('sendAddToChannelEphemeralPost', serverUrl, async ({operator}) => {
    const now = serverNow(serverUrl);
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
    await storeEphemeralPosts(operator, posts);
    return {posts};
  });
}

export async function storeEphemeralPosts(operator: ServerDataOperator, posts: RawPost[]): Promise<void> {
  await operator.batchRecords(await prepareNewPosts(operator, posts), 'storeEphemeralPosts');
}

export function ephemeralPost(time: number, content: Content): RawPost {
  return {id: generateId(), create_at: time, update_at: time, edit_at: 0, delete_at: 0, ...content};
}
