import {type ActionResult, remoteAction} from '@/actions/frame';
import {type AnyPost, removePost} from '@/actions/local/post';
import {untilGone} from '@/actions/until_copied';
import {POSTS} from '@/constants/action_type';
import {isBoRPost} from '@/utils/burn_on_read';

import {withStoredPost} from './post_change';

export function revealBoRPost(serverUrl: string, postId: string) {
  return withStoredPost('revealBoRPost', serverUrl, postId, async (_, {client, operator}) => {
    const posts = [await client.revealBoRPost(postId)];
    await operator.handlePosts({
      actionType: POSTS.RECEIVED_IN_CHANNEL,
      order: [postId],
      posts,
      prepareRecordsOnly: false,
    });
  });
}

export async function burnPostNow(serverUrl: string, post: AnyPost): Promise<ActionResult<{post: AnyPost}>> {
  if (!isBoRPost(post)) {
    return {error: 'Post is not a Burn-on-Read post'};
  }
  return remoteAction('burnPostNow', serverUrl, async ({client}) => {
    await untilGone(() => client.burnPostNow(post.id));
    await removePost(serverUrl, post);
    return {post};
  });
}
