/*
 * Keeps track of who follows a thread and how far they have read, and tells them when that
 * changes. Everything rests on one entry per root post and user, which is merged with each change.
 * Unread figures are not stored but worked out from the replies and the last viewing time whenever
 * a thread is presented.
 */
import type {RawPost} from '@/types/post';
import type {RawThread} from '@/types/thread';

import {toJson} from '../http/json';
import {type Audience, publish} from './events';
import {isMentioned} from './mention';
import {participantsOf, presentPost, repliesTo} from './post_view';
import {hasCollapsedThreads} from './preference';
import type {ChatState, ThreadMember} from './state';

export function presentThread(state: ChatState, root: RawPost, userId: string) {
  const {isFollowing = false, lastViewedAt = 0} = state.threadMembers.get(root.id, userId) ?? {};
  const replies = repliesTo(state, root.id);
  // The comparison is strict: with replies at 100, 200 and 300 and a last view at 200, only the
  // last is unread.
  const unread = replies.filter((reply) => reply.create_at > lastViewedAt);
  return {
    id: root.id,
    reply_count: replies.length,
    last_reply_at: replies.at(-1)?.create_at ?? 0,
    last_viewed_at: lastViewedAt,
    is_following: isFollowing,
    unread_replies: unread.length,
    unread_mentions: unread.filter((reply) => isMentioned(state, reply, userId)).length,
    delete_at: root.delete_at,
    participants: participantsOf(state, replies, userId),
    post: presentPost(state, root, userId),
  } satisfies RawThread;
}

/** Whoever answers or is mentioned follows the thread from then on. So does its author, unless they chose otherwise. */
export function noteReply(state: ChatState, root: RawPost, reply: RawPost): void {
  // Asks only whether an entry exists, so one that says "not following" counts as a decision and
  // is respected.
  const isUndecided = (userId: string) => !state.threadMembers.has(root.id, userId);
  const autoFollowers = state.channelMembers
    .valuesOf(root.channel_id)
    .filter((member) => member.notify_props.channel_auto_follow_threads === 'on')
    .map((member) => member.user_id);
  const undecided = [root.user_id, ...(state.mentions.get(root.id) ?? []), ...autoFollowers].filter(isUndecided);
  // Those mentioned in the reply itself are not filtered, so a mention makes even somebody who had
  // stopped following follow again.
  for (const userId of [...undecided, ...(state.mentions.get(reply.id) ?? [])]) {
    updateMember(state, root, userId, {isFollowing: true});
  }
  // Viewing time equals the reply's own time, so writers do not find their own reply unread.
  updateMember(state, root, reply.user_id, {isFollowing: true, lastViewedAt: reply.create_at});
}

export function announceThread(state: ChatState, root: RawPost): void {
  for (const userId of state.threadMembers.keysOf(root.id)) {
    const isFollower = state.threadMembers.get(root.id, userId)?.isFollowing;
    // Followers who have left the channel keep their entry but get no event.
    if (isFollower && state.channelMembers.has(root.channel_id, userId) && hasCollapsedThreads(state, userId)) {
      // Built for each follower, since the unread figures and the following flag differ between
      // them.
      const data = () => ({thread: toJson(presentThread(state, root, userId))});
      publish(state, 'thread_updated', data, audienceOf(state, root, userId));
    }
  }
}

export function followThread(state: ChatState, root: RawPost, userId: string, isFollowing: boolean): void {
  // Also marks the thread as read up to now, whether the user starts or stops following.
  updateMember(state, root, userId, {isFollowing, lastViewedAt: state.clock.now()});
  const data = {thread_id: root.id, state: isFollowing, reply_count: repliesTo(state, root.id).length};
  publish(state, 'thread_follow_changed', data, audienceOf(state, root, userId));
}

export function readThread(state: ChatState, root: RawPost, userId: string, timestamp: number): RawThread {
  // Must come before presenting, or the event and the answer would carry the old unread figures.
  // An earlier timestamp than the stored one makes replies unread again.
  updateMember(state, root, userId, {lastViewedAt: timestamp});
  const thread = presentThread(state, root, userId);
  const {unread_mentions, unread_replies} = thread;
  const data = {thread_id: root.id, channel_id: root.channel_id, timestamp, unread_mentions, unread_replies};
  publish(state, 'thread_read_changed', data, audienceOf(state, root, userId));
  return thread;
}

export function updateMember(state: ChatState, root: RawPost, userId: string, changes: Partial<ThreadMember>): void {
  // A first entry starts at 0, which leaves every reply unread unless the changes bring a viewing
  // time.
  const member = state.threadMembers.get(root.id, userId) ?? {isFollowing: false, lastViewedAt: 0};
  state.threadMembers.set(root.id, userId, {...member, ...changes, updatedAt: state.clock.now()});
}

function audienceOf(state: ChatState, root: RawPost, userId: string): Audience {
  return {user_id: userId, team_id: state.channels.require(root.channel_id).team_id};
}
