import {nameMirror} from './name_mirror';

/** How received posts relate to the chunks of their channel or thread: see `database/operator/post_chunks.ts`. */
export const POSTS = nameMirror([
  'RECEIVED_AFTER',
  'RECEIVED_AROUND',
  'RECEIVED_BEFORE',
  'RECEIVED_IN_CHANNEL',
  'RECEIVED_IN_THREAD',
  'RECEIVED_NEW',
  'RECEIVED_SINCE',
]);
export type PostsActionType = keyof typeof POSTS;

export const SCHEDULED_POSTS = nameMirror([
  'CREATE_OR_UPDATED_SCHEDULED_POST',
  'DELETE_SCHEDULED_POST',
  'RECEIVED_ALL_SCHEDULED_POSTS',
]);
export type ScheduledPostsActionType = keyof typeof SCHEDULED_POSTS;
