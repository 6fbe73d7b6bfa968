/*
 * Serves four lists of posts: a channel's, a thread's, a channel's pinned ones and a user's
 * flagged ones. Each handler first settles access, then filters and cuts an array, and hands the
 * rest to presentPosts for the shape of the answer. The channel list splits on `since` into
 * changedPosts, which reads the stored posts directly, and pageOfPosts, which starts from postsIn.
 */
import type {PostList, RawPost} from '@/types/post';

import {type Context, route} from '../http/router';
import {channelsOf, ownUser, readableChannel, readablePost} from '../state/access';
import {isLive} from '../state/collections';
import {isBurnt, postsIn, presentPosts, repliesTo} from '../state/post_view';

const MAX_CHANGED_POSTS = 1000;

export const postListRoutes = [
  route('GET /channels/:channelId/posts', (context) => {
    // This check guards both branches: changedPosts and pageOfPosts take channelId from the path
    // and don't test access again. A `since` of 0 counts as not given and leads to a page.
    readableChannel(context, context.params.channelId);
    return context.query.number('since') ? changedPosts(context) : pageOfPosts(context);
  }),

  route('GET /posts/:postId/thread', (context): PostList => {
    const {state, me, params, query} = context;
    const post = readablePost(context, params.postId);
    // When no post is found under root_id, the post itself is taken as the root.
    const root = state.posts.get(post.root_id) ?? post;
    const from = query.number('fromCreateAt');
    const all = repliesTo(state, root.id).filter((reply) => !isBurnt(state, reply, me.id));
    // If the replies come at 10, 20 and 30, `up` from 30 gives 20, 10 and `down` from 10 gives 20,
    // 30. Only `up` must test for a missing start, because no reply is earlier than 0.
    const replies =
      query.text('direction') === 'up'
        ? all.filter((reply) => !from || reply.create_at < from).reverse()
        : all.filter((reply) => reply.create_at > from);
    // A perPage of 0 becomes undefined, which makes slice take everything; slice(0, 0) would give
    // an empty page.
    const page = replies.slice(0, query.number('perPage') || undefined);
    return {
      ...presentPosts(state, [root, ...page], me.id, query.flag('collapsedThreads')),
      has_next: page.length < replies.length,
    };
  }),

  route('GET /channels/:channelId/pinned', (context) => {
    const {state, me, params} = context;
    const posts = postsIn(state, readableChannel(context, params.channelId).id, me.id);
    return presentPosts(
      state,
      posts.filter((post) => post.is_pinned),
      me.id,
    );
  }),

  route('GET /users/:userId/posts/flagged', (context) => {
    const {state, query} = context;
    const user = ownUser(context);
    const saved = state.preferences.valuesOf(user.id).filter(({category}) => category === 'flagged_post');
    // An empty channel_id lets each channel pass; otherwise just the one with that id does.
    const channelIds = channelsOf(state, user.id, query.text('team_id'))
      .map(({id}) => id)
      .filter((id) => [id, ''].includes(query.text('channel_id')));
    // A flagged post's id is the `name` of its preference. The channel test hides posts outside
    // the channels chosen above, though their preferences stay.
    const posts = state.posts
      .pick(saved.map(({name}) => name))
      .filter((post) => isLive(post) && channelIds.includes(post.channel_id))
      .sort((a, b) => b.create_at - a.create_at);
    return presentPosts(state, query.page(posts), user.id);
  }),
];

/** Everything that was written, changed or deleted after a time. */
function changedPosts(context: Context<'channelId'>): PostList {
  const {state, me, params, query} = context;
  const since = query.number('since');
  const changed = state.postsInChannel
    .of(params.channelId)
    .filter((post) => post.update_at > since && !isBurnt(state, post, me.id));
  // The cut comes after the reversal, so of 1200 changes the first 200 in stored order are
  // dropped.
  const newest = inChannelView(context, changed).reverse().slice(0, MAX_CHANGED_POSTS);
  return presentPosts(state, newest, me.id, query.flag('collapsedThreads'));
}

/**
 * The newest posts, or those next to the post that `before` or `after` names, with the ids of the posts around them.
 */
function pageOfPosts(context: Context<'channelId'>): PostList {
  const {state, me, params, query} = context;
  const posts = inChannelView(context, postsIn(state, params.channelId, me.id));
  const [before, after] = ['before', 'after'].map((name) => query.text(name) && state.posts.require(query.text(name)));
  // For `after`, the nearest newer posts are wanted, so the list is turned to oldest first, cut,
  // and turned back. With times 50, 40, 30, 20, a page of two after 20 cuts [30, 40] and gives
  // [40, 30]. If both names are given, `after` wins.
  const page = after
    ? query.page(posts.filter((post) => post.create_at > after.create_at).reverse()).reverse()
    : query.page(before ? posts.filter((post) => post.create_at < before.create_at) : posts);
  // An empty page has no neighbours, so next_post_id and prev_post_id are left out.
  if (page.length === 0) {
    return presentPosts(state, [], me.id);
  }
  // The list runs from newest to oldest, so the next post stands just before the page and the
  // previous one just behind it. Past either end of the list the id is ''.
  const start = posts.indexOf(page[0]);
  return {
    ...presentPosts(state, page, me.id, query.flag('collapsedThreads')),
    next_post_id: posts[start - 1]?.id ?? '',
    prev_post_id: posts[start + page.length]?.id ?? '',
  };
}

function inChannelView({query}: Context, posts: RawPost[]): RawPost[] {
  return query.flag('collapsedThreads') ? posts.filter((post) => !post.root_id) : posts;
}
