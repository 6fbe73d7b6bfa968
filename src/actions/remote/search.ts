import {type ActionResult, localAction, remoteAction} from '@/actions/frame';
import {getPosts} from '@/actions/local/post';
import {setSystemValue} from '@/actions/local/system';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {Team} from '@/constants/team';
import {canViewArchivedChannels} from '@/database/queries/config';
import {getCurrentTeamId} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import type {FileInfo} from '@/types/file';
import type {PostProps, PostSearchResults, RawPost, SearchParams} from '@/types/post';
import {isDMorGM} from '@/utils/channel';
import {unique} from '@/utils/lists';
import {propsOf} from '@/utils/post';
import {postsInOrder} from '@/utils/raw_posts';
import {getUserTimezone, getUtcOffsetForTimeZone} from '@/utils/timezone';

import {storeScatteredPosts} from './post_authors';

export type FoundPosts = Pick<PostSearchResults, 'order' | 'matches'> & {posts: RawPost[]};

/** `postProps` are those of the file's post, as far as that is stored. */
export type FoundFile = FileInfo & {postProps?: PostProps};

const SECONDS_PER_MINUTE = 60;

/** Stores the posts with all that is needed to show them. An empty team id searches all teams. */
export function searchPosts(
  serverUrl: string,
  teamId: string,
  params: SearchParams,
): Promise<ActionResult<FoundPosts>> {
  return remoteAction('searchPosts', serverUrl, async ({client, database, operator}) => {
    const zone = getUserTimezone(await getCurrentUser(database));
    const answer = await client.searchPostsWithParams(teamId, {
      ...params,
      include_deleted_channels: await canViewArchivedChannels(database),
      time_zone_offset: zone ? getUtcOffsetForTimeZone(zone) * SECONDS_PER_MINUTE : 0,
    });
    const posts = postsInOrder(answer);
    await storeScatteredPosts('searchPosts', serverUrl, operator, posts);
    return {order: answer.order, posts, matches: answer.matches};
  });
}

/** `channel` is the one that the terms name. A conversation has no team, and is searched in the current one. */
export function searchFiles(serverUrl: string, teamId: string, {terms}: SearchParams, channel?: {type: string}) {
  return remoteAction('searchFiles', serverUrl, async ({client, database}) => {
    const isConversation = channel !== undefined && isDMorGM(channel);
    const answer = await client.searchFiles(isConversation ? await getCurrentTeamId(database) : teamId, terms, false);
    const found = Object.values(answer.file_infos);
    const posts = await getPosts(serverUrl, unique(found.flatMap((file) => file.post_id || [])));
    const files = found.map((file): FoundFile =>
      file.post_id ? {...file, postProps: propsOf(posts.find(({id}) => id === file.post_id))} : file,
    );
    return {files, channels: unique(found.flatMap((file) => file.channel_id ?? []))};
  });
}

/** Searches all teams for the words that mention the user, and keeps the result as the list of recent mentions. */
export function fetchRecentMentions(serverUrl: string): Promise<ActionResult<FoundPosts>> {
  return localAction('fetchRecentMentions', serverUrl, async ({database}): Promise<ActionResult<FoundPosts>> => {
    const user = await getCurrentUser(database);
    if (!user) {
      return {posts: [], order: []};
    }
    const keys = user.userMentionKeys.map(({key}) => key).join(' ');
    const result = await searchPosts(serverUrl, Team.ALL_TEAMS_ID, {terms: `${keys.trim()} `, is_or_search: true});
    if (!('error' in result)) {
      await setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.RECENT_MENTIONS, result.order);
    }
    return result;
  });
}
