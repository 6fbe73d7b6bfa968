/*
 * Adds and withdraws reactions and acknowledgements, which are stored per post. Each announced
 * change also moves the post's update_at, while withdrawing something that is not there does
 * neither.
 */
import type {PostAcknowledgement, RawPost} from '@/types/post';
import type {RawReaction} from '@/types/reaction';

import {type EventName, publish} from './events';
import type {ChatState} from './state';

export function addReaction(state: ChatState, post: RawPost, userId: string, emojiName: string): RawReaction {
  // One user can react with several emojis, but only once with each.
  const key = `${userId} ${emojiName}`;
  // Reacting again keeps the first create_at, though the event is sent once more.
  const reaction = state.reactions.get(post.id, key) ?? {
    user_id: userId,
    post_id: post.id,
    emoji_name: emojiName,
    create_at: state.clock.now(),
  };
  state.reactions.set(post.id, key, reaction);
  announce(state, post, 'reaction_added', {reaction: JSON.stringify(reaction)});
  return reaction;
}

export function removeReaction(state: ChatState, post: RawPost, userId: string, emojiName: string): void {
  const key = `${userId} ${emojiName}`;
  // Read before deleting, because the event still has to describe the reaction.
  const reaction = state.reactions.get(post.id, key);
  if (state.reactions.delete(post.id, key)) {
    announce(state, post, 'reaction_removed', {reaction: JSON.stringify(reaction)});
  }
}

export function acknowledge(state: ChatState, post: RawPost, userId: string): PostAcknowledgement {
  // Unlike a repeated reaction, a repeated acknowledgement replaces the old one and its time.
  const acknowledgement = {post_id: post.id, user_id: userId, acknowledged_at: state.clock.now()};
  state.acknowledgements.set(post.id, userId, acknowledgement);
  announce(state, post, 'post_acknowledgement_added', {acknowledgement: JSON.stringify(acknowledgement)});
  return acknowledgement;
}

export function unacknowledge(state: ChatState, post: RawPost, userId: string): void {
  if (state.acknowledgements.delete(post.id, userId)) {
    // Nothing of the deleted entry is needed here: the ids are known, and a time of 0 stands for
    // withdrawn.
    const acknowledgement = JSON.stringify({post_id: post.id, user_id: userId, acknowledged_at: 0});
    announce(state, post, 'post_acknowledgement_removed', {acknowledgement});
  }
}

/** The post counts as changed, so that whoever was offline gets it with the next catch-up. */
function announce(state: ChatState, post: RawPost, name: EventName, data: Record<string, string>): void {
  post.update_at = state.clock.now();
  publish(state, name, data, {channel_id: post.channel_id});
}
