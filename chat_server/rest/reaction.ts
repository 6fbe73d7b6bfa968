/*
 * Lists, adds and removes reactions and acknowledgements. Each route that changes something sends
 * its post through answerable, which wants the post to be readable and its channel open to the
 * caller for the named permission. Listing reactions needs a readable post alone.
 */
import type {RawPost} from '@/types/post';

import {forbidden, invalid} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {ownUser, readablePost, writableChannel} from '../state/access';
import {acknowledge, addReaction, removeReaction, unacknowledge} from '../state/reaction';
import type {Permission} from '../state/role';

export const reactionRoutes = [
  route('GET /posts/:postId/reactions', (context) =>
    context.state.reactions.valuesOf(readablePost(context, context.params.postId).id),
  ),
  route('POST /reactions', (context) => {
    const {state, me, body} = context;
    const emojiName = body.field('emoji_name').text();
    // Plus and minus are allowed so that names such as "+1" pass; the minus stands last in the
    // brackets to be taken literally.
    if (!/^[\w+-]{1,64}$/.test(emojiName)) {
      throw invalid('emoji_name');
    }
    // The body names the user, but the caller can react only as themselves.
    if (body.field('user_id').text() !== me.id) {
      throw forbidden();
    }
    return addReaction(state, answerable(context, body.field('post_id').text(), 'add_reaction'), me.id, emojiName);
  }),
  route('DELETE /users/:userId/posts/:postId/reactions/:emojiName', (context) => {
    const {state, params} = context;
    // Both checks run while the arguments are worked out, so either can refuse before anything is
    // removed.
    removeReaction(state, answerable(context, params.postId, 'remove_reaction'), ownUser(context).id, params.emojiName);
    return OK;
  }),

  route('POST /users/:userId/posts/:postId/ack', (context) =>
    acknowledge(context.state, answerable(context, context.params.postId, 'read_channel'), ownUser(context).id),
  ),
  route('DELETE /users/:userId/posts/:postId/ack', (context) => {
    unacknowledge(context.state, answerable(context, context.params.postId, 'read_channel'), ownUser(context).id);
    return OK;
  }),
];

function answerable(context: Context, postId: string, permission: Permission): RawPost {
  const post = readablePost(context, postId);
  // Called for its refusal; the result isn't needed.
  writableChannel(context, post.channel_id, permission);
  return post;
}
