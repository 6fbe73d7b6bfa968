import {scheduledPostsAction} from '@/actions/local/scheduled_post';
import {followUpEvent} from '@/actions/remote/scheduled_post';
import {SCHEDULED_POSTS} from '@/constants/action_type';
import type {RawScheduledPost} from '@/types/scheduled_post';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

export async function handleCreateOrUpdateScheduledPost(serverUrl: string, event: WebSocketMessage) {
  const posts = postsOf(event);
  await scheduledPostsAction(serverUrl, SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST, posts);
  await followUpEvent(serverUrl, posts);
}

export function handleDeleteScheduledPost(serverUrl: string, event: WebSocketMessage) {
  return scheduledPostsAction(serverUrl, SCHEDULED_POSTS.DELETE_SCHEDULED_POST, postsOf(event));
}

function postsOf(event: WebSocketMessage): RawScheduledPost[] {
  const post = parseField<RawScheduledPost>(event, 'scheduledPost');
  return post ? [post] : [];
}
