// Fetches users and channels that received posts refer to, and that are not stored yet.

import {type FetchOptions, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareReceivedPosts} from '@/actions/local/channel_posts';
import {prepareMissingChannelsForAllTeams} from '@/actions/local/channel_store';
import {storeUsers} from '@/actions/local/user';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {openDatabases} from '@/database/manager/open_databases';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryAllMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {queryNewestPost, queryPostsOfStrangers} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import {queryUsersById, queryUsersByUsername} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {unique} from '@/utils/lists';
import {perServer} from '@/utils/per_server';
import {withTimeLimit} from '@/utils/promises';
import {getNeededAtMentionedUsernames, type MentioningPost} from '@/utils/raw_posts';

import {lookUpUsers} from './user_lookup';

const PATIENCE_MS = 1000;

/** Users of whom the server knows nothing, because their accounts were deleted. */
const deletedIds = perServer(() => new Set<string>());

/** What stands behind an "@" and is nobody's username. */
const nobodysNames = perServer(() => new Set<string>());

/** Has these names looked up again: during a gap in the events, somebody may have got one of them. */
export function forgetNobodysNames(serverUrl: string): void {
  nobodysNames.remove(serverUrl);
}

type MissingChannels = {channels: RawChannel[]; channelMemberships: RawChannelMembership[]};

/** Stores the users who wrote the posts or are mentioned in them, unless they are known. */
export function fetchPostAuthors(serverUrl: string, posts: readonly RawPost[], groupLabel?: RequestGroupLabel) {
  return Promise.all([fetchAuthors(serverUrl, posts, {groupLabel}), fetchMentionedUsers(serverUrl, posts, groupLabel)]);
}

/**
 * For a caller that stores posts together with their authors. So that the posts need not wait long, authors whose
 * profiles are slow to come, and users who are only mentioned, are stored later.
 */
export async function fetchAuthorsOrNone(
  serverUrl: string,
  posts: readonly RawPost[],
  groupLabel?: RequestGroupLabel,
): Promise<RawUser[]> {
  startDetached(fetchMentionedUsers(serverUrl, posts, groupLabel), 'Fetching who is mentioned');
  const asking = fetchAuthors(serverUrl, posts, {fetchOnly: true, groupLabel});
  const result = await withTimeLimit(asking, PATIENCE_MS).catch(() => undefined);
  if (!result) {
    startDetached(asking.then(storeLate), 'Storing the authors of posts');
    return [];
  }
  return 'error' in result ? [] : result.authors;

  async function storeLate(late: Awaited<typeof asking>) {
    const server = openDatabases.serverDatabases.get(serverUrl);
    if (server && !('error' in late)) {
      await storeUsers(server.operator, late.authors);
    }
  }
}

/**
 * For stored posts whose authors, or the people whom they mention, were never received, as when the app was closed: no
 * later page names them.
 */
export function fetchMissedAuthors(serverUrl: string, channelId: string) {
  return remoteAction('fetchMissedAuthors', serverUrl, async ({database, operator}) => {
    const deleted = deletedIds.get(serverUrl);
    const posts = await queryPostsOfStrangers(database, channelId).fetch();
    const ids = unique(posts.map(({userId}) => userId)).filter((id) => !deleted.has(id));
    const authors = ids.length > 0 ? await lookUpUsers(serverUrl, ids) : [];
    await storeUsers(operator, authors);
    ids.filter((id) => !authors.some((author) => author.id === id)).forEach((id) => deleted.add(id));
    const newest = await queryNewestPost(database, channelId).take(PER_PAGE_DEFAULT).fetch();
    return fetchMentionedUsers(serverUrl, newest);
  });
}

/** Stores saved, pinned or found posts with their authors and channels. They belong to no chunk of their channel. */
export async function storeScatteredPosts(
  batch: string,
  serverUrl: string,
  operator: ServerDataOperator,
  posts: readonly RawPost[],
): Promise<void> {
  const [authors, missing, isCRTEnabled] = await Promise.all([
    fetchAuthorsOrNone(serverUrl, posts),
    fetchMissingChannelsFromPosts(serverUrl, posts),
    getIsCRTEnabled(operator.database),
  ]);
  const changes = [
    ...('error' in missing ? [] : prepareChannels(operator, missing, isCRTEnabled)),
    prepareReceivedPosts(operator, {posts, authors, actionType: ''}, isCRTEnabled),
  ];
  await storeChanges(operator, changes, batch);
}

function fetchAuthors(serverUrl: string, posts: readonly RawPost[], {fetchOnly, groupLabel}: FetchOptions) {
  return remoteAction('fetchAuthors', serverUrl, async ({database, operator}) => {
    const ids = await unknownAuthorIds(database, posts);
    const lookUp = () => lookUpUsers(serverUrl, ids, groupLabel);
    // Without the synchronisation, whoever cannot be fetched now would have no name until they write again.
    const authors = ids.length > 0 ? await orSynchronise(serverUrl, lookUp) : [];
    if (!fetchOnly) {
      await storeUsers(operator, authors);
    }
    return {authors};
  });
}

function fetchMentionedUsers(serverUrl: string, posts: readonly MentioningPost[], groupLabel?: RequestGroupLabel) {
  return remoteAction('fetchMentionedUsers', serverUrl, async ({client, database, operator}) => {
    const nobodys = nobodysNames.get(serverUrl);
    const usernames = await unknownMentions(database, posts, nobodys);
    if (usernames.length > 0) {
      const users = await client.getProfilesByUsernames(usernames, groupLabel);
      const found = new Set(users.map(({username}) => username));
      usernames.filter((name) => !found.has(name)).forEach((name) => nobodys.add(name));
      await storeUsers(operator, users);
    }
    return {};
  });
}

async function unknownAuthorIds(database: Database, posts: readonly RawPost[]) {
  const ids = unique(posts.map((post) => post.user_id));
  const known = new Set([await getCurrentUserId(database), ...(await queryUsersById(database, ids).fetchIds())]);
  return ids.filter((id) => id && !known.has(id));
}

async function unknownMentions(database: Database, posts: readonly MentioningPost[], except: ReadonlySet<string>) {
  const names = getNeededAtMentionedUsernames(except, posts);
  const known = await queryUsersByUsername(database, [...names]).fetch();
  known.forEach(({username}) => names.delete(username));
  return [...names];
}

function fetchMissingChannelsFromPosts(serverUrl: string, posts: readonly RawPost[]) {
  return remoteAction('fetchMissingChannelsFromPosts', serverUrl, async ({client, database}) => {
    const joined = new Set(await queryAllMyChannel(database).fetchIds());
    const ids = unique(posts.map((post) => post.channel_id)).filter((id) => !joined.has(id));
    const [channels, channelMemberships] = await Promise.all([
      Promise.all(ids.map((id) => client.getChannel(id))),
      Promise.all(ids.map((id) => client.getMyChannelMember(id))),
    ]);
    return {channels, channelMemberships};
  });
}

function prepareChannels(
  operator: ServerDataOperator,
  {channels, channelMemberships}: MissingChannels,
  isCRTEnabled: boolean,
) {
  return channels.length > 0
    ? prepareMissingChannelsForAllTeams(operator, channels, channelMemberships, isCRTEnabled)
    : [];
}
