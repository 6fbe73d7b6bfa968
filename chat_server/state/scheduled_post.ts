/*
 * Sends scheduled posts whose time has come. Each due entry is checked against the present state
 * of its channel, membership and thread, then either turned into a real post and dropped from the
 * table, or kept with an error code. Both outcomes are announced to the post's author.
 */
import type {RawScheduledPost} from '@/types/scheduled_post';

import {toJson} from '../http/json';
import {isLive} from './collections';
import {type EventName, publish} from './events';
import {createPost} from './post';
import type {ChatState} from './state';

/** The connection that asked for the change has the answer, and gets no event. */
export function announceScheduledPost(
  state: ChatState,
  name: EventName,
  post: RawScheduledPost,
  omitConnectionId = '',
): void {
  publish(state, name, {scheduledPost: toJson(post)}, {user_id: post.user_id, omitConnectionId});
}

export function sendDuePosts(state: ChatState): void {
  // An entry with an error code is passed over, so a failed post is not tried again while the code
  // stays on it.
  for (const post of state.scheduledPosts
    .all()
    .filter((entry) => !entry.error_code && entry.scheduled_at <= Date.now())) {
    const error_code = obstacleTo(state, post);
    if (error_code) {
      const now = state.clock.now();
      announceScheduledPost(
        state,
        'scheduled_post_updated',
        Object.assign(post, {error_code, processed_at: now, update_at: now}),
      );
    } else {
      send(state, post);
    }
  }
}

function obstacleTo(state: ChatState, {channel_id, user_id, root_id}: RawScheduledPost): string | undefined {
  if (!isLive(state.channels.require(channel_id))) {
    return 'channel_archived';
  }
  if (!state.channelMembers.has(channel_id, user_id)) {
    return 'no_channel_permission';
  }
  // A root that is not found is no obstacle; only one with a deletion time is.
  return state.posts.get(root_id)?.delete_at ? 'thread_deleted' : undefined;
}

function send(state: ChatState, post: RawScheduledPost): void {
  const {channel_id, user_id, root_id, message, file_ids = [], props = {}, type = '', priority} = post;
  // Removed before the post is created, so a later pass cannot send it a second time.
  state.scheduledPosts.delete(post.id);
  createPost(state, {channel_id, user_id, root_id, message, file_ids, props, type, metadata: {priority}});
  announceScheduledPost(state, 'scheduled_post_deleted', post);
}
