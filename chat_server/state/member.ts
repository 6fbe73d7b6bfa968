/*
 * Adds people to channels, removes them and changes their memberships, which are stored by channel
 * and user id. Adding and removing each change the table first, then send events and finally leave
 * a system post in the channel. Repeating either does nothing, so callers need not check first.
 */
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {isGuest} from './access';
import {publish} from './events';
import {createSystemPost} from './post';
import {memberRoles} from './role';
import type {ChatState} from './state';
import {markRead} from './unread';

/** Makes somebody a member without sending events. Older posts count as read. */
export function saveMember(
  state: ChatState,
  channel: RawChannel,
  user: RawUser,
  {isAdmin = false} = {},
): RawChannelMembership {
  const member: RawChannelMembership = {
    channel_id: channel.id,
    user_id: user.id,
    ...memberRoles('channel', {isGuest: isGuest(user), isAdmin}),
    last_viewed_at: 0,
    msg_count: 0,
    mention_count: 0,
    notify_props: {
      channel_auto_follow_threads: 'off',
      desktop: 'default',
      email: 'default',
      ignore_channel_mentions: 'default',
      mark_unread: 'all',
      push: 'default',
    },
  };
  markRead(channel, member, state.clock.now());
  return state.channelMembers.set(channel.id, user.id, member);
}

export function addToChannel(state: ChatState, channel: RawChannel, user: RawUser, actor = user): RawChannelMembership {
  // An existing membership comes back unchanged, without a second event or system post.
  const known = state.channelMembers.get(channel.id, user.id);
  if (known) {
    return known;
  }
  const member = saveMember(state, channel, user);
  // The membership is saved by now, so the channel audience already includes the new member.
  publish(state, 'user_added', {user_id: user.id, team_id: channel.team_id}, {channel_id: channel.id});
  // The comparison is by object, not by id: for somebody who joins on their own, the actor has to
  // be the very same object as the user.
  createSystemPost(
    state,
    actor,
    channel.id,
    actor === user
      ? {type: 'system_join_channel', message: `${user.username} joined the channel.`}
      : {
          type: 'system_add_to_channel',
          message: `${user.username} added to the channel by ${actor.username}.`,
          props: {userId: actor.id, addedUserId: user.id, addedUsername: user.username},
        },
  );
  return member;
}

export function removeFromChannel(state: ChatState, channel: RawChannel, user: RawUser, actor = user): void {
  if (!state.channelMembers.delete(channel.id, user.id)) {
    return;
  }
  publish(state, 'user_removed', {user_id: user.id, remover_id: actor.id}, {channel_id: channel.id});
  // The channel audience no longer covers the removed user, so they get an event of their own,
  // which names the channel instead of the user.
  publish(state, 'user_removed', {channel_id: channel.id, remover_id: actor.id}, {user_id: user.id});
  createSystemPost(
    state,
    actor,
    channel.id,
    actor === user
      ? {type: 'system_leave_channel', message: `${user.username} left the channel.`}
      : {
          type: 'system_remove_from_channel',
          message: `${user.username} removed from the channel.`,
          props: {removedUserId: user.id, removedUsername: user.username},
        },
  );
}

export function updateChannelMember(
  state: ChatState,
  member: RawChannelMembership,
  changes: Partial<RawChannelMembership>,
): void {
  // Changes the given object in place, so it has to be the stored membership and not a copy.
  Object.assign(member, changes, {last_update_at: state.clock.now()});
  publish(state, 'channel_member_updated', {channelMember: toJson(member)}, {user_id: member.user_id});
}
