import {HOUR, MINUTE} from '@/constants/durations';
import {Post, PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import {minutesEastOfUtc} from '@/platform/time';

import {isExpiredBoRPost} from './burn_on_read';
import {isFromWebhook} from './post';
import {COMBINED_USER_ACTIVITY, shouldFilterJoinLeavePost} from './user_activity';

const DATE_LINE = 'date-';
export const START_OF_NEW_MESSAGES = 'start-of-new-messages';
const THREAD_OVERVIEW = 'thread-overview';
const MAX_COMBINED_SYSTEM_POSTS = 100;
/** Clock changes in the user's and the device's zone can shorten a day by no more than this. */
const LONGEST_SKIP = 3 * HOUR;

type ListedPost = Pick<PostModel, 'id' | 'createAt' | 'deleteAt' | 'userId' | 'type' | 'props' | 'metadata'>;

type PostWithNeighbours<P = PostModel> = {
  currentPost: P;
  isSaved: boolean;
  previousPost?: P;
  nextPost?: P;
  /** Stands right beneath the line above the new messages. */
  isFirstNew?: boolean;
};

/** The `value` of every row but a post's is also its key in the list. */
export type PostListItem<P = PostModel> =
  | {type: 'post'; value: PostWithNeighbours<P>}
  | {type: 'date' | 'start-of-new-messages' | 'thread-overview' | 'user-activity'; value: string};

export type PostListOptions = {
  /** If not given, there is no line above the new messages. */
  lastViewedAt?: number;
  indicateNewMessages?: boolean;
  currentUserId?: string;
  currentUsername?: string;
  showJoinLeave?: boolean;
  /** The user's zone, which decides where a day ends; the device's when it is empty or unknown. */
  timezone?: string;
  /** In a thread, the last of the posts is the root. */
  isThreadScreen?: boolean;
  savedPostIds?: ReadonlySet<string>;
  /** The server's time; else this device's. */
  now?: number;
};

/** The rows of a channel, thread or permalink. Posts and rows both stand newest first. */
export function preparePostList<P extends ListedPost>(
  posts: readonly P[],
  options: PostListOptions,
): PostListItem<P>[] {
  return combineUserActivityPosts(selectOrderedPosts(posts, options));
}

/** The rows with each join and leave post still in a row of its own. The posts are not sorted here. */
export function selectOrderedPosts<P extends ListedPost>(
  posts: readonly P[],
  options: PostListOptions = {},
): PostListItem<P>[] {
  const rows: PostListItem<P>[] = [];
  const oldest = posts.length - 1;
  let lastDay: string | undefined;
  let sameDay = {from: 0, until: 0};
  let hasNewMessagesLine = false;

  for (let index = oldest; index >= 0; index--) {
    const post = posts[index];
    if (isHidden(post, options)) {
      continue;
    }
    const followsOverview = rows.at(-1)?.type === THREAD_OVERVIEW;

    // Only once a day, because calendar functions cost more than the rest of a row.
    if (post.createAt < sameDay.from || post.createAt >= sameDay.until) {
      const date = toDeviceCalendar(post.createAt, options.timezone);
      const day = date.toDateString();
      if (day !== lastDay) {
        rows.push({type: 'date', value: `${DATE_LINE}${date.getTime()}`});
        lastDay = day;
      }
      const leftOfDay = new Date(date).setHours(24, 0, 0, 0) - date.getTime();
      sameDay = {from: post.createAt, until: post.createAt + leftOfDay - LONGEST_SKIP};
    }
    const isFirstNew = !hasNewMessagesLine && isUnread(post, options);
    if (isFirstNew) {
      rows.push({type: START_OF_NEW_MESSAGES, value: START_OF_NEW_MESSAGES});
      hasNewMessagesLine = true;
    }
    rows.push({
      type: 'post',
      value: {
        currentPost: post,
        isSaved: options.savedPostIds?.has(post.id) ?? false,
        previousPost: followsOverview ? undefined : posts[index + 1],
        nextPost: posts[index - 1],
        isFirstNew,
      },
    });
    if (options.isThreadScreen && index === oldest) {
      rows.push({type: THREAD_OVERVIEW, value: THREAD_OVERVIEW});
    }
  }
  return rows.reverse();
}

/** The time of a date line. It is already shifted to the user's day: format it in the device's zone. */
export function getDateForDateLine(key: string): number {
  return parseInt(key.slice(DATE_LINE.length), 10);
}

function isHidden(post: ListedPost, options: PostListOptions) {
  const {isThreadScreen, showJoinLeave = false, currentUsername = '', now = Date.now()} = options;
  const isForThreadsOnly = post.type === PostTypes.EPHEMERAL_ADD_TO_CHANNEL || isExpiredBoRPost(post, now);
  return (isForThreadsOnly && !isThreadScreen) || shouldFilterJoinLeavePost(post, showJoinLeave, currentUsername);
}

export function isUnread(post: ListedPost, options: PostListOptions): boolean {
  const {indicateNewMessages, lastViewedAt, currentUserId} = options;
  if (!indicateNewMessages || !lastViewedAt || post.createAt <= lastViewedAt) {
    return false;
  }
  return post.userId !== currentUserId || isFromWebhook(post);
}

/** The moment at which the device's clock shows what a clock in the zone showed at the given time. */
export function toDeviceCalendar(time: number, zone: string | undefined): Date {
  const date = new Date(time);
  const zoneEast = zone ? minutesEastOfUtc(zone, time) : undefined;
  if (zoneEast === undefined) {
    return date;
  }
  // Built from the clock's fields: the device's own offset may differ between the two moments.
  const clock = new Date(time + zoneEast * MINUTE);
  date.setFullYear(clock.getUTCFullYear(), clock.getUTCMonth(), clock.getUTCDate());
  date.setHours(clock.getUTCHours(), clock.getUTCMinutes());
  return date;
}

function combineUserActivityPosts<P extends ListedPost>(rows: PostListItem<P>[]): PostListItem<P>[] {
  const combined: PostListItem<P>[] = [];
  let runLength = 0;
  for (const row of rows) {
    const last = combined.at(-1);
    if (row.type !== 'post' || !isUserActivity(row.value.currentPost)) {
      combined.push(row);
    } else if (last?.type === 'user-activity' && runLength < MAX_COMBINED_SYSTEM_POSTS) {
      last.value += `_${row.value.currentPost.id}`;
      runLength++;
    } else {
      combined.push({type: 'user-activity', value: `${COMBINED_USER_ACTIVITY}${row.value.currentPost.id}`});
      runLength = 1;
    }
  }
  return combined;
}

function isUserActivity(post: ListedPost): boolean {
  return !post.deleteAt && Post.USER_ACTIVITY_POST_TYPES.includes(post.type);
}
