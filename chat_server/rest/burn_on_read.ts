/*
 * Lets readers reveal a post that expires, and burns it on request. The shared state is a table of
 * burn times by post and person: an entry means that this person has revealed or burned the post,
 * and its value is when it expires for them.
 */
import type {RawPost} from '@/types/post';

import {ApiError, invalid} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {readablePost} from '../state/access';
import {publish} from '../state/events';
import {deletePost} from '../state/post';
import {BURN_ON_READ, isBurnt, presentPost} from '../state/post_view';

export const burnOnReadRoutes = [
  route('GET /posts/:postId/reveal', (context) => {
    const {state, me} = context;
    const post = burnablePost(context);
    if (isBurnt(state, post, me.id)) {
      // An entry means that this person's own time ran out; without one, the post itself has
      // expired.
      const id = state.burnTimes.has(post.id, me.id) ? 'read_receipt_expired.error' : 'post_expired.app_error';
      throw new ApiError(400, `app.reveal_post.${id}`, 'This message has expired.');
    }
    // Revealing a second time must not start the time anew.
    if (post.user_id !== me.id && !state.burnTimes.has(post.id, me.id)) {
      reveal(context, post);
    }
    return presentPost(state, post, me.id);
  }),

  // The author burns the post for everybody, a reader only for themselves.
  route('DELETE /posts/:postId/burn', (context) => {
    const {state, me} = context;
    const post = burnablePost(context);
    if (post.user_id === me.id) {
      deletePost(state, post);
    } else {
      // Replaces any time that was left, so the post expires for this reader at once.
      state.burnTimes.set(post.id, me.id, Date.now());
      publish(state, 'post_burned', {post_id: post.id}, {user_id: me.id, channel_id: post.channel_id});
    }
    return OK;
  }),
];

function burnablePost(context: Context<'postId'>): RawPost {
  const post = readablePost(context, context.params.postId);
  if (post.type !== BURN_ON_READ) {
    throw invalid('post');
  }
  return post;
}

/** A reader's time starts now. The author's starts when everybody has revealed the post. */
function reveal({state, me}: Context, post: RawPost): void {
  const burnsAt = Date.now() + Number(state.config.BurnOnReadDurationSeconds) * 1000;
  // Stored first, because the check below counts this reader too.
  state.burnTimes.set(post.id, me.id, burnsAt);
  for (const user_id of [me.id, post.user_id]) {
    const data = {post: JSON.stringify(presentPost(state, post, user_id)), recipients: [me.id]};
    publish(state, 'post_revealed', data, {user_id, channel_id: post.channel_id});
  }
  if (
    state.channelMembers.keysOf(post.channel_id).every((id) => id === post.user_id || state.burnTimes.has(post.id, id))
  ) {
    // The last reader and the author share one end: 600 seconds give both now + 600000 ms.
    state.burnTimes.set(post.id, post.user_id, burnsAt);
    publish(state, 'burn_on_read_all_revealed', {post_id: post.id, sender_expire_at: burnsAt}, {user_id: post.user_id});
  }
}
