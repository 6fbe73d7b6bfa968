import {SECOND} from '@/constants/durations';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {FileInfo} from '@/types/file';
import type {ActionResponse} from '@/types/integration';
import type {PostAcknowledgement, PostInfo, PostList, PostSearchResults, RawPost, SearchParams} from '@/types/post';
import type {RawReaction} from '@/types/reaction';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase, type StatusAnswer} from './base';
import {isAnswerTooLong} from './error';
import {fullyEncodedSegment, pathSegment} from './path_segment';
import type {RequestGroupLabel, RequestOptions} from './request_options';
import {hasId, isPostList} from './shapes';

/** A message is short: without an answer by then, the connection has died. Another try has to wait for this. */
const SEND_TIME_LIMIT = 20 * SECOND;

export type PostThreadOptions = {
  fetchThreads?: boolean;
  collapsedThreads?: boolean;
  /** Without a value, `collapsedThreads` decides, here and in the methods below: the app wants both or neither. */
  collapsedThreadsExtended?: boolean;
  direction?: 'up' | 'down';
  /** Fetches the whole thread unless `perPage` is given. */
  fetchAll?: boolean;
  perPage?: number;
  fromPost?: string;
  fromCreateAt?: number;
};

type NullablePostList = Omit<PostList, 'order' | 'posts'> & {
  order?: PostList['order'] | null;
  posts?: PostList['posts'] | null;
  /** Only a search has this. A post that was found by a filter alone ("from:mai") has `null` in place of its words. */
  matches?: Record<string, string[] | null> | null;
};

export class ClientPosts extends ClientBase {
  /**
   * Sends a message. This is repeated only when the server has refused it for now. Else the message might have arrived,
   * and would be there twice.
   */
  async createPost(post: Partial<RawPost>): Promise<RawPost> {
    return this.post(this.getPostsRoute(), post, {mayWait: true, shape: hasId, timeoutInterval: SEND_TIME_LIMIT});
  }

  async updatePost(post: RawPost): Promise<RawPost> {
    return this.put(this.getPostRoute(post.id), post);
  }

  async patchPost(patch: Partial<RawPost> & {id: string}): Promise<RawPost> {
    return this.put(`${this.getPostRoute(patch.id)}/patch`, patch, {shape: hasId});
  }

  async deletePost(postId: string): Promise<StatusAnswer> {
    return this.delete(this.getPostRoute(postId));
  }

  async getPost(postId: string, groupLabel?: RequestGroupLabel): Promise<RawPost> {
    return this.get(this.getPostRoute(postId), {groupLabel});
  }

  async getPostInfo(postId: string): Promise<PostInfo> {
    return this.get(`${this.getPostRoute(postId)}/info`);
  }

  async getFileInfosForPost(postId: string): Promise<FileInfo[]> {
    return this.getList(`${this.getPostRoute(postId)}/files/info`);
  }

  async getPostThread(
    postId: string,
    options: PostThreadOptions = {},
    groupLabel?: RequestGroupLabel,
  ): Promise<PostList> {
    const {
      fetchThreads = true,
      collapsedThreads = false,
      collapsedThreadsExtended = collapsedThreads,
      direction = 'up',
      fetchAll = false,
      perPage = fetchAll ? undefined : PER_PAGE_DEFAULT,
      ...cursor
    } = options;
    const query = buildQueryString({
      skipFetchThreads: !fetchThreads,
      collapsedThreads,
      collapsedThreadsExtended,
      direction,
      perPage,
      ...cursor,
    });
    return this.fetchPostList(`${this.getPostRoute(postId)}/thread${query}`, {groupLabel});
  }

  async getPosts(
    channelId: string,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    collapsedThreads = false,
    collapsedThreadsExtended = collapsedThreads,
    groupLabel?: RequestGroupLabel,
  ): Promise<PostList> {
    const query = buildQueryString({page, per_page: perPage, collapsedThreads, collapsedThreadsExtended});
    return this.fetchPostList(`${this.getChannelRoute(channelId)}/posts${query}`, {groupLabel});
  }

  async getPostsSince(
    channelId: string,
    since: number,
    collapsedThreads = false,
    collapsedThreadsExtended = collapsedThreads,
    groupLabel?: RequestGroupLabel,
  ): Promise<PostList> {
    const query = buildQueryString({since, collapsedThreads, collapsedThreadsExtended});
    return this.fetchPostList(`${this.getChannelRoute(channelId)}/posts${query}`, {groupLabel});
  }

  async getPostsBefore(
    channelId: string,
    before = '',
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    collapsedThreads = false,
    collapsedThreadsExtended = collapsedThreads,
  ): Promise<PostList> {
    const query = buildQueryString({before, page, per_page: perPage, collapsedThreads, collapsedThreadsExtended});
    return this.fetchPostList(`${this.getChannelRoute(channelId)}/posts${query}`);
  }

  async getPostsAfter(
    channelId: string,
    after?: string,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    collapsedThreads = false,
    collapsedThreadsExtended = collapsedThreads,
  ): Promise<PostList> {
    const query = buildQueryString({after, page, per_page: perPage, collapsedThreads, collapsedThreadsExtended});
    return this.fetchPostList(`${this.getChannelRoute(channelId)}/posts${query}`);
  }

  async getSavedPosts(
    userId: string,
    channelId = '',
    teamId = '',
    page = 0,
    perPage = PER_PAGE_DEFAULT,
  ): Promise<PostList> {
    const query = buildQueryString({channel_id: channelId, team_id: teamId, page, per_page: perPage});
    return this.fetchPostList(`${this.getUserRoute(userId)}/posts/flagged${query}`);
  }

  async getPinnedPosts(channelId: string): Promise<PostList> {
    return this.fetchPostList(`${this.getChannelRoute(channelId)}/pinned`);
  }

  async pinPost(postId: string): Promise<StatusAnswer> {
    return this.post(`${this.getPostRoute(postId)}/pin`);
  }

  async unpinPost(postId: string): Promise<StatusAnswer> {
    return this.post(`${this.getPostRoute(postId)}/unpin`);
  }

  async markPostAsUnread(userId: string, postId: string): Promise<unknown> {
    return this.post(`${this.getUserPostRoute(userId, postId)}/set_unread`, {collapsed_threads_supported: true});
  }

  async acknowledgePost(postId: string, userId: string): Promise<PostAcknowledgement> {
    return this.post(`${this.getUserPostRoute(userId, postId)}/ack`, undefined, {mayWait: true});
  }

  async unacknowledgePost(postId: string, userId: string): Promise<StatusAnswer> {
    return this.delete(`${this.getUserPostRoute(userId, postId)}/ack`);
  }

  async revealBoRPost(postId: string): Promise<RawPost> {
    return this.get(`${this.getPostRoute(postId)}/reveal`);
  }

  async burnPostNow(postId: string): Promise<StatusAnswer> {
    return this.delete(`${this.getPostRoute(postId)}/burn`);
  }

  async getReactionsForPost(postId: string): Promise<RawReaction[]> {
    return this.getList(`${this.getPostRoute(postId)}/reactions`);
  }

  async addReaction(userId: string, postId: string, emojiName: string): Promise<RawReaction> {
    const reaction = {user_id: userId, post_id: postId, emoji_name: emojiName};
    return this.post(this.getReactionsRoute(), reaction, {mayWait: true});
  }

  async removeReaction(userId: string, postId: string, emojiName: string): Promise<StatusAnswer> {
    return this.delete(`${this.getUserPostRoute(userId, postId)}/reactions/${pathSegment(emojiName)}`);
  }

  /** Without a team id, all teams are searched. */
  async searchPostsWithParams(teamId: string, params: SearchParams): Promise<PostSearchResults> {
    return this.fetchPostList(`${teamId ? this.getTeamRoute(teamId) : this.urlVersion}/posts/search`, {
      method: 'post',
      onlyReads: true,
      body: params,
    });
  }

  async searchPosts(teamId: string, terms: string, isOrSearch: boolean): Promise<PostSearchResults> {
    return this.searchPostsWithParams(teamId, {terms, is_or_search: isOrSearch});
  }

  async doPostAction(postId: string, actionId: string, selectedOption = ''): Promise<ActionResponse> {
    return this.doPostActionWithCookie(postId, actionId, '', selectedOption);
  }

  async doPostActionWithCookie(
    postId: string,
    actionId: string,
    cookie: string,
    selectedOption = '',
    query: Record<string, string> = {},
    integrationFormat = 'attachment',
  ): Promise<ActionResponse> {
    return this.post(`${this.getPostRoute(postId)}/actions/${fullyEncodedSegment(actionId)}`, {
      selected_option: selectedOption,
      cookie: cookie || undefined,
      query: Object.keys(query).length ? query : undefined,
      integration_format: integrationFormat,
    });
  }

  async sendTestNotification(): Promise<StatusAnswer> {
    return this.post(`${this.urlVersion}/notifications/test`);
  }

  private getUserPostRoute(userId: string, postId: string) {
    return `${this.getUserRoute(userId)}/posts/${pathSegment(postId)}`;
  }

  /**
   * Fills in what the server leaves out: without posts, the lists may be `null`, and so may the whole answer. When a
   * few long posts make the answer too long to be read, asks for a tenth as many. The next page follows them.
   */
  private async fetchPostList(path: string, options: Partial<RequestOptions> = {}): Promise<PostSearchResults> {
    const request = this.doFetch<NullablePostList>(path, {method: 'get', ...options, shape: isPostList});
    const shorterPage = path.replace(/(per_?page=\d+)\d/i, '$1');
    const {order, posts, matches, ...page} = await request.catch((error: unknown) => {
      if (!isAnswerTooLong(error) || shorterPage === path) {
        throw error;
      }
      return this.fetchPostList(shorterPage, options);
    });
    const words = matches && Object.fromEntries(Object.entries(matches).map(([id, found]) => [id, found ?? []]));
    return {...page, order: order ?? [], posts: posts ?? {}, ...(words && {matches: words})};
  }
}
