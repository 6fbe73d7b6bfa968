import {localAction} from '@/actions/frame';
import {ephemeralPost, storeEphemeralPosts} from '@/actions/local/ephemeral_post';
import {PostTypes} from '@/constants/post';
import {getCurrentUserId} from '@/database/queries/system';
import {serverNow} from '@/utils/server_time';

import {fetchPostAuthors} from './post_authors';

/** Shows a post to this user alone. The server is asked for nothing but an unknown sender. */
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
    const post = ephemeralPost(serverNow(serverUrl), {
      type: PostTypes.EPHEMERAL,
      user_id: senderId || (await getCurrentUserId(database)),
      channel_id: channelId,
      root_id: rootId,
      message,
      props: {},
    });
    await fetchPostAuthors(serverUrl, [post]);
    await storeEphemeralPosts(operator, [post]);
    return {post};
  });
}
