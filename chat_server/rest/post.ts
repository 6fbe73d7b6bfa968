/*
 * Creates, shows, edits, deletes and pins posts, and marks them as unread. Handlers first find the
 * post or channel through an access check, then change the state, and answer with `presentPost`,
 * which shapes the post for the asking user. `readMessage` and `readPriority` validate input and
 * are exported for use beyond these routes. New posts are also remembered by sender and pending
 * id, so that a repeated request can be recognised.
 */
import {General} from '@/constants/general';
import {ServerErrors} from '@/constants/server_errors';
import type {PostInfo, PostPriority, RawPost} from '@/types/post';

import {ApiError, invalid, notFound} from '../http/errors';
import type {Input} from '../http/input';
import {created, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {can, canRead, isTeamMember, ownUser, readablePost, writableChannel} from '../state/access';
import {isLive} from '../state/collections';
import {createPost, deletePost, updatePost} from '../state/post';
import {presentPost} from '../state/post_view';
import {markUnreadFrom} from '../state/unread';

type PostContext = Context<'postId'>;

const MAX_FILES = 10;

export const postRoutes = [
  // A client that never heard the answer sends the post again under the same pending id, and gets the first one.
  route('POST /posts', (context) => {
    const {state, me, body} = context;
    const pending_post_id = body.field('pending_post_id').text('');
    const priority = readPriority(body.field('metadata').field('priority'));
    // For a repeated request the first post is found and `readMessage` does not run, so a post
    // already sent is not refused if the channel has become read-only since. An empty pending id
    // is never stored below, so posts without one do not collide.
    const post =
      state.sentPosts.get(me.id, pending_post_id) ??
      createPost(state, {...readMessage(context), pending_post_id, metadata: {priority}});
    // Built before the stored post may lose its pending id in the next step.
    const answer = created(presentPost(state, post, me.id));
    if (!state.keepsPendingIds) {
      post.pending_post_id = '';
    } else if (pending_post_id) {
      // The sender's id is part of the key, so two users with the same pending id do not get each
      // other's post.
      state.sentPosts.set(me.id, pending_post_id, post);
    }
    return answer;
  }),

  route('GET /posts/:postId', (context) =>
    presentPost(context.state, readablePost(context, context.params.postId), context.me.id),
  ),
  route('GET /posts/:postId/info', postInfo),
  route(
    'GET /posts/:postId/files/info',
    (context) =>
      presentPost(context.state, readablePost(context, context.params.postId), context.me.id).metadata?.files ?? [],
  ),

  route('PUT /posts/:postId', editPost),
  route('PUT /posts/:postId/patch', editPost),
  route('DELETE /posts/:postId', (context) => {
    const post = readablePost(context, context.params.postId);
    // Being able to read the post is not enough: its author and other users need different
    // permissions to delete it.
    writableChannel(context, post.channel_id, post.user_id === context.me.id ? 'delete_post' : 'delete_others_posts');
    deletePost(context.state, post);
    return OK;
  }),
  route('POST /posts/:postId/pin', (context) => pin(context, true)),
  route('POST /posts/:postId/unpin', (context) => pin(context, false)),
  route('POST /users/:userId/posts/:postId/set_unread', (context) =>
    markUnreadFrom(context.state, readablePost(context, context.params.postId), ownUser(context).id),
  ),
];

/** What posts and scheduled posts have in common, checked against what the asker may write. */
export function readMessage(context: Context) {
  const {state, me, body} = context;
  const channel = writableChannel(context, body.field('channel_id').text(), 'create_post');
  // A channel is read-only if its name is among the news channels, or if it is the default channel
  // and the setting says so. Users who may manage the system can still write there.
  const isReadOnly =
    state.newsChannels.has(channel.name) ||
    (channel.name === General.DEFAULT_CHANNEL && state.config.ExperimentalTownSquareIsReadOnly === 'true');
  if (isReadOnly && !can(context, 'manage_system')) {
    throw new ApiError(403, ServerErrors.TOWN_SQUARE_READ_ONLY_ERROR, 'This channel is read-only.');
  }
  const root_id = body.field('root_id').text('');
  const root = state.posts.get(root_id);
  // A reply needs a root that exists, is not deleted, is no reply itself and lies in the same
  // channel. This keeps threads one level deep: replying to a reply is refused, not moved to its
  // root. An empty `root_id` starts a new thread.
  if (root_id && !(root && isLive(root) && !root.root_id && root.channel_id === channel.id)) {
    throw new ApiError(400, ServerErrors.DELETED_ROOT_POST_ERROR, 'Invalid RootId parameter.');
  }
  const type = body.field('type').text('');
  // Types with this prefix are refused, so a client cannot pass its own post off as a system
  // message.
  if (type.startsWith('system_')) {
    throw invalid('type');
  }
  const props = body.field('props').record();
  return {
    channel_id: channel.id,
    user_id: me.id,
    root_id,
    type,
    props,
    message: readText(context),
    file_ids: readFileIds(context),
  };
}

export function readPriority(input: Input): PostPriority | undefined {
  // No priority given is not the same as an empty one: the first yields undefined, the second an
  // object with priority '' and its flags.
  if (!input.isGiven) {
    return undefined;
  }
  return {
    priority: input.field('priority').oneOf(['', 'important', 'urgent'], ''),
    requested_ack: input.field('requested_ack').flag(),
    persistent_notifications: input.field('persistent_notifications').flag(),
  };
}

function readText({state, body}: Context): string {
  const message = body.field('message').text('');
  // `Array.from` counts code points, not UTF-16 units, so an emoji such as 😀 counts as 1 where
  // `length` would give 2.
  if (Array.from(message).length > Number(state.config.MaxPostSize)) {
    throw new ApiError(400, 'model.post.is_valid.message_length.app_error', 'The message is too long.');
  }
  return message;
}

/** Files that somebody else uploaded, or that another post has, are left out. */
function readFileIds({state, me, body}: Context, postId = ''): string[] {
  const ids = body.field('file_ids').texts();
  // Ten files pass and eleven are refused. The count is of the ids sent, before unusable ones are
  // left out.
  if (ids.length > MAX_FILES) {
    throw invalid('file_ids');
  }
  return state.files
    .pick(ids)
    .filter(({info}) => (info.post_id ? info.post_id === postId : info.user_id === me.id))
    .map(({id}) => id);
}

/**
 * Serves both PUT routes, so a full update also leaves fields that are not given as they were.
 */
function editPost(context: PostContext): RawPost {
  const {state, me, params, body} = context;
  const post = readablePost(context, params.postId);
  writableChannel(context, post.channel_id, post.user_id === me.id ? 'edit_post' : 'edit_others_posts');
  const seconds = Number(state.config.PostEditTimeLimit);
  // A negative limit means no limit. With 300, a post can be edited until 300,000 milliseconds
  // after its creation.
  if (seconds >= 0 && Date.now() > post.create_at + seconds * 1000) {
    const message = `A post can only be edited for ${seconds} seconds.`;
    throw new ApiError(400, 'api.post.update_post.permissions_time_limit.app_error', message);
  }
  // A field that is not given spreads `false`, which adds nothing, so `updatePost` sees only the
  // fields to change.
  updatePost(state, post, {
    ...(body.field('message').isGiven && {message: readText(context)}),
    ...(body.field('file_ids').isGiven && {file_ids: readFileIds(context, post.id)}),
    ...(body.field('props').isGiven && {props: body.field('props').record()}),
  });
  return presentPost(state, post, me.id);
}

function pin(context: PostContext, is_pinned: boolean) {
  const post = readablePost(context, context.params.postId);
  // Pinning asks for no more than the permission to read the channel, so users can pin posts of
  // others without the right to edit them.
  writableChannel(context, post.channel_id, 'read_channel');
  updatePost(context.state, post, {is_pinned});
  return OK;
}

/** Also answers users who would have to join the channel, or its open team, first. */
function postInfo(context: PostContext): PostInfo {
  const {state, me, params} = context;
  const post = state.posts.require(params.postId);
  const channel = state.channels.require(post.channel_id);
  // Uses `get`, not `require`, because a channel may have no team; the team fields below are then
  // empty.
  const team = state.teams.get(channel.team_id);
  // Joining must really be possible: an open channel, a team with open invitation and a user who
  // may join public teams.
  const couldJoin = channel.type === 'O' && team?.allow_open_invite && can(context, 'join_public_teams');
  // Deleted posts and posts out of the user's reach get the same answer, so it does not tell which
  // of the two applies.
  if (!isLive(post) || !(canRead(context, channel) || couldJoin)) {
    throw notFound('post');
  }
  return {
    channel_id: channel.id,
    channel_type: channel.type,
    channel_display_name: channel.display_name,
    has_joined_channel: state.channelMembers.has(channel.id, me.id),
    team_id: channel.team_id,
    team_type: team?.type ?? '',
    team_display_name: team?.display_name ?? '',
    has_joined_team: isTeamMember(state, channel.team_id, me.id),
  };
}
