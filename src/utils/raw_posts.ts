// Helpers for posts as a server sends and takes them. Those for single stored posts stand in post.ts.
import {General} from '@/constants/general';
import type {FileInfo} from '@/types/file';
import type {PostList, PostPriority, RawPost} from '@/types/post';

import {findMatches} from './characters';
import {unique} from './lists';
import {MENTIONS_REGEX, SPECIAL_MENTIONS_REGEX} from './mention_patterns';
import {readAttachments} from './message_attachment';
import {propsOf} from './post';
import {secureGetFromRecord} from './type_tests';

/**
 * A page in the form that the operator takes, with the oldest post first: of those with the same time, lists show the
 * one stored last on top.
 */
export function processPostsFetched(page: PostList) {
  const posts = unique([...postsInOrder(page).reverse(), ...Object.values(page.posts)]);
  return {posts, order: page.order, previousPostId: page.prev_post_id};
}

/** The posts that a page lists; it may hold more, such as the roots of their threads. */
export function postsInOrder({posts, order}: Pick<PostList, 'order' | 'posts'>): RawPost[] {
  return order.flatMap((id) => secureGetFromRecord(posts, id) ?? []);
}

/**
 * Leaves the posts of the earliest time out of a full page, unless it has no others. Imported posts can share a time,
 * and the next page begins with what is older than the last post of this one: so it brings them all, in their order.
 * The roots of listed replies stay, as a server adds them to any page.
 */
export function withoutEarliest(page: PostList, rootId = ''): PostList {
  const listed = postsInOrder(page).filter(({id}) => id !== rootId);
  const earliest = Math.min(...listed.map((post) => post.create_at));
  const cut = new Set(listed.flatMap((post) => (post.create_at === earliest ? post.id : [])));
  const roots = new Set(listed.map((post) => post.root_id));
  return cut.size === listed.length
    ? page
    : {
        ...page,
        order: page.order.filter((id) => !cut.has(id)),
        posts: Object.fromEntries(Object.entries(page.posts).filter(([id]) => !cut.has(id) || roots.has(id))),
      };
}

/** The time of the newest change among the posts. */
export function getLastFetchedAtFromPosts(posts: readonly RawPost[] = []): number {
  return posts.reduce((latest, post) => Math.max(latest, post.create_at, post.update_at, post.delete_at ?? 0), 0);
}

/** The edit of an ephemeral post may come without the fields that say where it belongs. */
export function restoreEphemeralIdentityFieldsForEdit(
  edited: RawPost,
  existing: Pick<RawPost, 'create_at' | 'root_id' | 'user_id'>,
): RawPost {
  return {
    ...edited,
    create_at: edited.create_at || existing.create_at,
    root_id: edited.root_id || existing.root_id,
    user_id: edited.user_id || existing.user_id,
  };
}

export function scheduledPostFromPost<Draft extends Pick<RawPost, 'root_id'>>(
  post: Draft,
  schedulingInfo: {scheduled_at: number},
  priority?: PostPriority,
  files: FileInfo[] = [],
) {
  return {
    ...post,
    scheduled_at: schedulingInfo.scheduled_at,
    priority: post.root_id ? undefined : priority,
    metadata: {files: files.map(asKnownToServer)},
    file_ids: files.flatMap((file) => file.id || []),
  };
}

/** The server must not get local paths, and does not need the state of the upload. */
function asKnownToServer(file: FileInfo): FileInfo {
  const own = {localPath: undefined, uri: undefined, clientId: undefined};
  return {...file, ...own, bytesRead: undefined, loading: undefined, progress: undefined, failed: undefined};
}

/** Whether a text holds @channel, @all or @here. */
export function hasSpecialMentions(text: string): boolean {
  return text.search(SPECIAL_MENTIONS_REGEX) >= 0;
}

export type MentioningPost = Pick<RawPost, 'message'> & Parameters<typeof propsOf>[0];

/** The names, in lower case, that the posts mention and whose users are still to be fetched. */
export function getNeededAtMentionedUsernames(
  knownUsernames: ReadonlySet<string>,
  posts: readonly MentioningPost[],
  currentUsername?: string,
): Set<string> {
  const names = posts
    .flatMap(textsOf)
    .filter((text) => text.includes('@'))
    .flatMap((text) => findMatches(text, MENTIONS_REGEX))
    .map(([, name]) => name.toLowerCase());
  const unneeded = new Set<string | undefined>([...General.SPECIAL_MENTIONS, currentUsername]);
  return new Set(names.filter((name) => !unneeded.has(name) && !knownUsernames.has(name)));
}

function textsOf(post: MentioningPost): string[] {
  return [post.message, ...readAttachments(propsOf(post).attachments).flatMap(({pretext, text}) => [pretext, text])];
}
