// What received posts refer to, and this device may not know yet.

import {type FetchOptions, remoteAction} from '@/actions/frame';
import {prepareReceivedPosts} from '@/actions/local/channel_posts';
import {prepareMissingChannelsForAllTeams} from '@/actions/local/channel_storing';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryAllMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentUserId} from '@/database/queries/system';
import {queryUsersById, queryUsersByUsername} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';
import {unique} from '@/utils/lists';
import {settled} from '@/utils/promises';
import {getNeededAtMentionedUsernames} from '@/utils/raw_posts';

type MissingChannels = {channels: RawChannel[]; channelMemberships: RawChannelMembership[]};

/** The users who wrote the posts or are mentioned in them, unless they are stored. A failed request costs only its users. */
export function fetchPostAuthors(
  serverUrl: string,
  posts: readonly RawPost[],
  {fetchOnly, groupLabel}: FetchOptions = {},
) {
  return remoteAction('fetchPostAuthors', serverUrl, async ({client, database, operator}) => {
    const [ids, usernames] = await Promise.all([unknownAuthorIds(database, posts), unknownMentions(database, posts)]);
    const answers = await settled([
      ...(ids.length > 0 ? [client.getProfilesByIds(ids, {}, groupLabel)] : []),
      ...(usernames.length > 0 ? [client.getProfilesByUsernames(usernames, groupLabel)] : []),
    ]);
    const authors = answers.flat();
    if (!fetchOnly && authors.length > 0) {
      await operator.handleUsers({users: authors, prepareRecordsOnly: false});
    }
    return {authors};
  });
}

/** For a caller that stores the authors with their posts, and the posts also without them. */
export async function fetchAuthorsOrNone(
  serverUrl: string,
  posts: readonly RawPost[],
  groupLabel?: RequestGroupLabel,
): Promise<RawUser[]> {
  const result = await fetchPostAuthors(serverUrl, posts, {fetchOnly: true, groupLabel});
  return 'error' in result ? [] : result.authors;
}

/** Stores saved, pinned or found posts with their authors and channels. They belong to no loaded stretch. */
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
  const models = await collectModels(operator.database, [
    'error' in missing ? [] : prepareChannels(operator, missing),
    prepareReceivedPosts(operator, {posts, authors, actionType: ''}, isCRTEnabled),
  ]);
  await operator.batchRecords(models, batch);
}

async function unknownAuthorIds(database: Database, posts: readonly RawPost[]) {
  const ids = unique(posts.map((post) => post.user_id));
  const known = new Set([await getCurrentUserId(database), ...(await queryUsersById(database, ids).fetchIds())]);
  return ids.filter((id) => id && !known.has(id));
}

async function unknownMentions(database: Database, posts: readonly RawPost[]) {
  const names = getNeededAtMentionedUsernames(new Set(), posts);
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

async function prepareChannels(operator: ServerDataOperator, {channels, channelMemberships}: MissingChannels) {
  if (channels.length === 0) {
    return [];
  }
  const {database} = operator;
  const isCRTEnabled = await getIsCRTEnabled(database);
  return collectModels(
    database,
    prepareMissingChannelsForAllTeams(operator, channels, channelMemberships, isCRTEnabled),
  );
}
