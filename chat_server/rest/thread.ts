/*
 * Answers the requests about the threads a user follows: listing them for a team, reading one,
 * marking them read or unread, and following or leaving them. The list and the route that marks
 * everything read both start from `followedRoots`, while the routes for a single thread go through
 * `rootOf`, which turns replies away. Nothing is kept here: memberships and read times live in the
 * shared state and are changed through its helpers.
 */
import type {RawPost} from '@/types/post';
import type {ThreadList} from '@/types/thread';

import {invalid, notFound} from '../http/errors';
import {pageOf} from '../http/input';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {channelsOf, ownUser, permittedTeam, readablePost} from '../state/access';
import {isLive} from '../state/collections';
import {publish} from '../state/events';
import {repliesTo} from '../state/post_view';
import {followThread, presentThread, readThread, updateMember} from '../state/thread';

type TeamContext = Context<'userId' | 'teamId'>;
type ThreadContext = Context<'userId' | 'threadId'>;

export const threadRoutes = [
  route('GET /users/:userId/teams/:teamId/threads', listThreads),
  route('GET /users/:userId/teams/:teamId/threads/:threadId', (context) => {
    const thread = presentThread(context.state, rootOf(context), ownUser(context).id);
    // A thread that exists but is not followed is answered as if there were none.
    if (!thread.is_following) {
      throw notFound('thread_membership');
    }
    return thread;
  }),

  route('PUT /users/:userId/teams/:teamId/threads/read', (context) => {
    const {state, params} = context;
    const now = state.clock.now();
    // One moment is used for all threads and for the event, so listeners get exactly the time that
    // was stored.
    followedRoots(context).forEach((root) => updateMember(state, root, params.userId, {lastViewedAt: now}));
    publish(
      state,
      'thread_read_changed',
      {thread_id: '', timestamp: now},
      {user_id: params.userId, team_id: params.teamId},
    );
    return OK;
  }),
  route('PUT /users/:userId/teams/:teamId/threads/:threadId/read/:timestamp', (context) => {
    // Digits only: a sign, a decimal point or an empty text is refused before `Number` could make
    // a negative value, a fraction or 0 of it.
    if (!/^\d+$/.test(context.params.timestamp)) {
      throw invalid('timestamp');
    }
    return readThread(context.state, rootOf(context), ownUser(context).id, Number(context.params.timestamp));
  }),
  route('POST /users/:userId/teams/:teamId/threads/:threadId/set_unread/:postId', (context) => {
    const first = readablePost(context, context.params.postId);
    follow(context, true);
    // One less than the post's own time, so that the post itself falls after the read mark:
    // created at 5000, read up to 4999.
    return readThread(context.state, rootOf(context), context.params.userId, first.create_at - 1);
  }),
  route('PUT /users/:userId/teams/:teamId/threads/:threadId/following', (context) => follow(context, true)),
  route('DELETE /users/:userId/teams/:teamId/threads/:threadId/following', (context) => follow(context, false)),
];

/** The most recently answered threads come first. `before` and `after` name the thread next to the page. */
function listThreads(context: TeamContext): ThreadList {
  const {state, params, query} = context;
  // The later of two changes counts, so a thread also passes `since` when only this user's
  // membership has changed.
  const changedAt = (root: RawPost) =>
    Math.max(root.update_at, state.threadMembers.get(root.id, params.userId)?.updatedAt ?? 0);
  const all = followedRoots(context)
    .filter((root) => (isLive(root) || query.flag('deleted')) && changedAt(root) >= query.number('since'))
    .filter((root) => !query.flag('excludeDirect') || state.channels.require(root.channel_id).team_id)
    .map((root) => presentThread(state, root, params.userId))
    .sort((a, b) => b.last_reply_at - a.last_reply_at);
  const unread = all.filter((thread) => thread.unread_replies > 0);

  // A cursor is the time of the last reply in the named thread. Without a reply there is no time,
  // and that bound is skipped.
  const [before, after] = ['before', 'after'].map((name) => repliesTo(state, query.text(name)).at(-1)?.create_at);
  const wanted = (query.flag('unread') ? unread : all).filter(
    ({last_reply_at}) => (!before || last_reply_at < before) && (!after || last_reply_at > after),
  );
  const size = query.number('per_page') || query.number('pageSize');
  // `wanted` runs from newest to oldest, but a page for `after` must touch its cursor. With
  // threads at 50, 40, 30, 20 and 10, `after` at 10 and a size of 2, reversing gives 20, 30, 40,
  // 50, the page takes 20 and 30, and the second reversal returns 30, 20. Reversing in place is
  // harmless to the totals, as `filter` made a new array.
  const page = after ? pageOf(wanted.reverse(), 0, size).reverse() : pageOf(wanted, 0, size);
  // The totals are counted before the cursors and the `unread` flag apply, so they stay the same
  // from page to page.
  return {
    threads: query.flag('totalsOnly') ? [] : page,
    total: all.length,
    total_unread_threads: unread.length,
    total_unread_mentions: unread.reduce((sum, thread) => sum + thread.unread_mentions, 0),
  };
}

/**
 * A root counts only if the user follows it and it has at least one reply; a length of 0 drops it.
 */
function followedRoots(context: TeamContext): RawPost[] {
  const {state, params} = context;
  const user = ownUser(context);
  return channelsOf(state, user.id, permittedTeam(context, params.teamId).id).flatMap((channel) =>
    state.postsInChannel
      .of(channel.id)
      .filter(
        (post) => state.threadMembers.get(post.id, user.id)?.isFollowing && state.repliesInThread.of(post.id).length,
      ),
  );
}

function rootOf(context: ThreadContext): RawPost {
  const root = readablePost(context, context.params.threadId);
  if (root.root_id) {
    throw invalid('thread_id');
  }
  return root;
}

function follow(context: ThreadContext, isFollowing: boolean) {
  followThread(context.state, rootOf(context), ownUser(context).id, isFollowing);
  return OK;
}
