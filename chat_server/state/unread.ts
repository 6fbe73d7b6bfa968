/*
 * Maintains the counters behind unread badges. A channel holds running totals and each member
 * holds the total they have seen, so the difference is what is unread; mentions are counted
 * separately on the member. New posts raise the totals, viewing copies them to the member, and
 * marking as unread takes some away again.
 */
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawPost} from '@/types/post';

import {found} from '../http/errors';
import {isLive} from './collections';
import {publish} from './events';
import {isMentioned} from './mention';
import {hasCollapsedThreads} from './preference';
import type {ChatState} from './state';

/** Posts about people who join or leave make no channel unread. */
const UNCOUNTED_TYPE = /^system_(join|leave|add|remove|guest_join)_/;

export function requireMember(state: ChatState, channelId: string, userId: string): RawChannelMembership {
  return found(state.channelMembers.get(channelId, userId), 'channel_member');
}

/** Adds a new post to the figures from which clients work out what is unread. */
export function countPost(state: ChatState, channel: RawChannel, post: RawPost): void {
  // The later time wins, so adding a post with an older date does not move the channel back.
  channel.last_post_at = Math.max(channel.last_post_at, post.create_at);
  if (!post.root_id) {
    channel.last_root_post_at = Math.max(channel.last_root_post_at ?? 0, post.create_at);
  }
  if (isCounted(post)) {
    channel.total_msg_count += 1;
    channel.total_msg_count_root = (channel.total_msg_count_root ?? 0) + (post.root_id ? 0 : 1);
  }
  for (const userId of state.mentions.get(post.id) ?? []) {
    countMention(requireMember(state, channel.id, userId), post);
  }
  const author = state.channelMembers.get(channel.id, post.user_id);
  // The author has read what they wrote, so this runs after the totals have grown. A reply by
  // somebody with collapsed threads does not mark the channel as read.
  if (author && isCounted(post) && !(post.root_id && hasCollapsedThreads(state, post.user_id))) {
    markRead(channel, author, post.create_at);
  }
}

export function viewChannel(state: ChatState, channel: RawChannel, userId: string): number {
  const now = state.clock.now();
  markRead(channel, requireMember(state, channel.id, userId), now);
  publish(state, 'multiple_channels_viewed', {channel_times: {[channel.id]: now}}, {user_id: userId});
  return now;
}

/** Makes this post the first one that the user has not read. */
export function markUnreadFrom(state: ChatState, first: RawPost, userId: string) {
  const channel = state.channels.require(first.channel_id);
  const member = requireMember(state, channel.id, userId);
  const unread = state.postsInChannel
    .of(channel.id)
    .filter((post) => post.create_at >= first.create_at && isCounted(post));
  // Starts from fully read and then subtracts. With a total of 10 and three counted posts from the
  // first one on, msg_count becomes 10 and then 7. The viewing time lies one millisecond before
  // the first post, so that it counts as new.
  markRead(channel, member, first.create_at - 1);
  // Replaces the time that markRead has just set, which lies in the past here.
  member.last_update_at = state.clock.now();
  member.msg_count -= unread.length;
  member.msg_count_root = (member.msg_count_root ?? 0) - unread.filter((post) => !post.root_id).length;
  // markRead has cleared the mentions, so those in the unread stretch are counted anew. Deleted
  // posts are left out here, though they do lower msg_count above.
  unread
    .filter((post) => isLive(post) && isMentioned(state, post, userId))
    .forEach((post) => countMention(member, post));

  const {msg_count, msg_count_root, mention_count, mention_count_root, urgent_mention_count, last_viewed_at} = member;
  const counts = {msg_count, msg_count_root, mention_count, mention_count_root, urgent_mention_count, last_viewed_at};
  const audience = {user_id: userId, channel_id: channel.id, team_id: channel.team_id};
  publish(state, 'post_unread', {...counts, post_id: first.id}, audience);
  return {...counts, ...audience};
}

export function markRead(channel: RawChannel, member: RawChannelMembership, time: number): void {
  Object.assign(member, {
    last_viewed_at: time,
    last_update_at: time,
    msg_count: channel.total_msg_count,
    msg_count_root: channel.total_msg_count_root,
    mention_count: 0,
    mention_count_root: 0,
    urgent_mention_count: 0,
  });
}

function countMention(member: RawChannelMembership, post: RawPost): void {
  const isUrgent = post.metadata?.priority?.priority === 'urgent';
  member.mention_count += 1;
  // Replies count as mentions but not as root mentions.
  member.mention_count_root = (member.mention_count_root ?? 0) + (post.root_id ? 0 : 1);
  member.urgent_mention_count = (member.urgent_mention_count ?? 0) + (isUrgent ? 1 : 0);
}

function isCounted(post: RawPost): boolean {
  // The type "system_join_team" matches and is not counted, whereas "system_header_change" would
  // be.
  return !UNCOUNTED_TYPE.test(post.type);
}
