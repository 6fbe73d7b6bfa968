// Posts that tell who joined, left, was added or was removed. A run of them is shown as one post.
import {Post, PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import type {RawPost} from '@/types/post';

import {unique} from './lists';
import {propsOf} from './post';
import {ensureString, isArrayOf, isRecord, isString, isStringArray} from './type_tests';

/** The key of a combined row is this, and the ids of its posts joined by "_". */
export const COMBINED_USER_ACTIVITY = 'user-activity-';

/** One sentence of a combined post. With an actor, `userIds` holds usernames for those whose id is not known. */
export type UserActivityMessageData = {postType: string; userIds: string[]; actorId?: string};

export type UserActivityProp = {allUserIds: string[]; allUsernames: string[]; messageData: UserActivityMessageData[]};

type ActivityPost = Pick<PostModel, 'id' | 'channelId' | 'createAt' | 'message' | 'props' | 'type' | 'userId'>;
type Activity = {postType: string; actorId?: string; ids: string[]; usernames: string[]};

const JOIN_LEAVE_TYPES = new Set([
  ...Post.USER_ACTIVITY_POST_TYPES,
  PostTypes.JOIN_LEAVE,
  PostTypes.ADD_REMOVE,
  PostTypes.COMBINED_USER_ACTIVITY,
]);

/** In posts of these types, the author did something to another user. */
const ACTOR_TYPES = new Set<string>([PostTypes.ADD_TO_TEAM, PostTypes.ADD_TO_CHANNEL, PostTypes.REMOVE_FROM_CHANNEL]);

const SENTENCE_ORDER: string[] = [
  PostTypes.JOIN_TEAM,
  PostTypes.ADD_TO_TEAM,
  PostTypes.LEAVE_TEAM,
  PostTypes.REMOVE_FROM_TEAM,
  PostTypes.JOIN_CHANNEL,
  PostTypes.ADD_TO_CHANNEL,
  PostTypes.LEAVE_CHANNEL,
  PostTypes.REMOVE_FROM_CHANNEL,
];

/** A user who has turned these posts off still sees the ones about themselves. */
export function shouldFilterJoinLeavePost(
  post: Pick<ActivityPost, 'type' | 'props'>,
  showJoinLeave: boolean,
  currentUsername: string,
): boolean {
  return !showJoinLeave && JOIN_LEAVE_TYPES.has(post.type) && !isJoinLeavePostForUsername(post, currentUsername);
}

export function getPostIdsForCombinedUserActivityPost(key: string): string[] {
  if (!key.startsWith(COMBINED_USER_ACTIVITY)) {
    throw new Error(`Invalid prefix, expected string to start with '${COMBINED_USER_ACTIVITY}'`);
  }
  return key.slice(COMBINED_USER_ACTIVITY.length).split('_');
}

/** The post that stands for the posts of a combined row, which are given newest first. */
export function generateCombinedPost(key: string, posts: readonly ActivityPost[]): RawPost {
  const messages = posts.map((post) => post.message);
  return {
    id: key,
    type: PostTypes.COMBINED_USER_ACTIVITY,
    channel_id: posts.at(0)?.channelId ?? '',
    create_at: posts.at(-1)?.createAt ?? 0,
    message: messages.join('\n'),
    props: {
      messages,
      user_activity: combineUserActivitySystemPost(posts),
      user_activity_posts: posts,
      system_post_ids: posts.map((post) => post.id),
    },
    metadata: {},
    root_id: '',
    original_id: '',
    pending_post_id: '',
    user_id: '',
    hashtags: '',
    update_at: 0,
    edit_at: 0,
    delete_at: 0,
    reply_count: 0,
    is_pinned: false,
  };
}

export function isUserActivityProp(value: unknown): value is UserActivityProp {
  return (
    isRecord(value) &&
    isStringArray(value.allUserIds) &&
    isStringArray(value.allUsernames) &&
    isArrayOf(value.messageData, isMessageData)
  );
}

function isMessageData(value: unknown): value is UserActivityMessageData {
  return (
    isRecord(value) &&
    isString(value.postType) &&
    isStringArray(value.userIds) &&
    (value.actorId === undefined || isString(value.actorId))
  );
}

function isJoinLeavePostForUsername(post: Parameters<typeof propsOf>[0], username: string): boolean {
  const {user_activity_posts: parts, ...props} = propsOf(post);
  if (Array.isArray(parts) && parts.some((part) => isJoinLeavePostForUsername(part, username))) {
    return true;
  }
  return username !== '' && [props.username, props.addedUsername, props.removedUsername].includes(username);
}

function combineUserActivitySystemPost(posts: readonly ActivityPost[]): UserActivityProp {
  const activities = new Map<string, Activity>();
  for (const post of posts) {
    const actorId = ACTOR_TYPES.has(post.type) ? post.userId : undefined;
    const key = `${post.type} ${actorId}`;
    const activity = activities.get(key) ?? {postType: post.type, actorId, ids: [], usernames: []};
    activities.set(key, activity);

    const {id, username} = actorId === undefined ? {id: post.userId, username: ''} : affectedUserOf(post);
    if (id) {
      activity.ids.push(id);
    } else if (username) {
      activity.usernames.push(username);
    }
  }
  return extractUserActivityData([...activities.values()]);
}

function affectedUserOf(post: ActivityPost) {
  const {addedUserId, removedUserId, addedUsername, removedUsername} = propsOf(post);
  return {
    id: ensureString(addedUserId) || ensureString(removedUserId),
    username: ensureString(addedUsername) || ensureString(removedUsername),
  };
}

function extractUserActivityData(activities: Activity[]): UserActivityProp {
  return {
    allUserIds: unique(activities.flatMap(({ids, actorId}) => (actorId ? [...ids, actorId] : ids))),
    allUsernames: unique(activities.flatMap(({usernames}) => usernames)),
    messageData: activities
      .map(({postType, actorId, ids, usernames}) => ({postType, actorId, userIds: unique([...usernames, ...ids])}))
      .sort((a, b) => SENTENCE_ORDER.indexOf(a.postType) - SENTENCE_ORDER.indexOf(b.postType)),
  };
}
