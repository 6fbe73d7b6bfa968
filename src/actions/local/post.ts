import {type ActionResult, localAction} from '@/actions/frame';
import {PostTypes} from '@/constants/post';
import {type PostModel, prepareDeletePosts} from '@/database/models/post';
import type {PrepareOption} from '@/database/operator/base';
import {queryFilesForPosts} from '@/database/queries/file';
import {countUsersFromMentions, getPostById, queryPostsById} from '@/database/queries/post';
import type {PostMetadata, PostTranslation} from '@/types/post';
import {isBoRPost} from '@/utils/burn_on_read';
import {deleteDownloads} from '@/utils/file/cache';
import {metadataOf} from '@/utils/post';
import {getPostIdsForCombinedUserActivityPost} from '@/utils/user_activity';

import {storeOrPrepare} from './batch';

/** A stored post, a server's, or the one that the post list makes of several joins and leaves. */
export type AnyPost = {id: string; type: string};

type PostChange = Partial<Pick<PostModel, 'deleteAt' | 'message' | 'messageSource' | 'metadata' | 'props'>>;

/** Deletes the post from this device, with its files, reactions and thread. Unsent replies to it become a draft. */
export async function removePost<Post extends AnyPost>(serverUrl: string, post: Post) {
  const result = await destroyPosts('removePost', serverUrl, () => realIdsOf(post));
  return 'error' in result ? result : {post};
}

export async function removePosts<Post extends AnyPost>(serverUrl: string, posts: readonly Post[]) {
  const result = await destroyPosts('removePosts', serverUrl, () => posts.flatMap(realIdsOf));
  return 'error' in result ? result : {posts};
}

/** `keepUnsent` is for posts that the server still has: it spares messages that are pending or have failed. */
export function deletePosts(serverUrl: string, postIds: readonly string[], {keepUnsent = false} = {}) {
  return destroyPosts('deletePosts', serverUrl, () => postIds, {keepUnsent});
}

/** A combined post exists only in the list, and stands for the posts whose ids it carries. */
export function realIdsOf({id, type}: AnyPost): string[] {
  return type === PostTypes.COMBINED_USER_ACTIVITY ? getPostIdsForCombinedUserActivityPost(id) : [id];
}

/** Keeps the row, so that the list can say that a message was deleted here. */
export function markPostAsDeleted(serverUrl: string, post: {id: string}, {prepareRecordsOnly}: PrepareOption) {
  return changePost('markPostAsDeleted', serverUrl, post.id, {prepareRecordsOnly}, () => ({
    deleteAt: Date.now(),
    message: '',
    messageSource: '',
    metadata: null,
    props: null,
  }));
}

/** Logs nothing when the post is not stored: the server also sends translations of posts that were never fetched. */
export function updatePostTranslation(serverUrl: string, postId: string, locale: string, translation: PostTranslation) {
  return localAction('updatePostTranslation', serverUrl, async ({database}): Promise<ActionResult> => {
    const post = await getPostById(database, postId);
    if (!post) {
      return {error: 'Post not found'};
    }
    await post.update((row) => {
      row.metadata = {...row.metadata, translations: {...row.metadata?.translations, [locale]: translation}};
    });
    return {};
  });
}

export async function getPosts(serverUrl: string, postIds: readonly string[], sort?: 'asc' | 'desc') {
  const result = await localAction('getPosts', serverUrl, async ({database}) => ({
    posts: await queryPostsById(database, postIds, sort).fetch(),
  }));
  return 'error' in result ? [] : result.posts;
}

/** How many people the names reach, given without their "@". */
export async function getUsersCountFromMentions(serverUrl: string, names: readonly string[]): Promise<number> {
  const result = await localAction('getUsersCountFromMentions', serverUrl, async ({database}) => ({
    count: await countUsersFromMentions(database, names),
  }));
  return 'error' in result ? 0 : result.count;
}

function destroyPosts(name: string, serverUrl: string, getIds: () => readonly string[], {keepUnsent = false} = {}) {
  return localAction(name, serverUrl, async ({database, operator}) => {
    const posts = await queryPostsById(database, getIds()).fetch();
    const burntIds = posts.filter(isBoRPost).map(({id}) => id);
    const postIds = posts.map(({id}) => id);
    const fileIds = await queryFilesForPosts(database, postIds).fetchIds();
    operator.noteDeletedPosts(burntIds);
    await operator.batchRecords(await prepareDeletePosts(posts, {keepUnsent}), name);
    deleteDownloads(serverUrl, fileIds);
    if (burntIds.length > 0) {
      await database.eraseDeleted();
    }
    return {};
  });
}

export function changePost(
  name: string,
  serverUrl: string,
  postId: string,
  {prepareRecordsOnly}: PrepareOption,
  change: (metadata: PostMetadata) => PostChange,
) {
  return localAction(name, serverUrl, async ({database, operator}) => {
    const post = await getPostById(database, postId);
    if (!post) {
      throw new Error('Post not found');
    }
    const model = post.prepareUpdate((row) => Object.assign(row, change(metadataOf(post))));
    await storeOrPrepare(operator, [model], name, {prepareRecordsOnly});
    return {model};
  });
}
