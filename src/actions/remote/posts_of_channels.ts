import {type ActionResult, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareModelsForChannelPosts} from '@/actions/local/channel_posts';
import {DAYS_KEPT_WITHOUT_POLICY} from '@/actions/local/retention';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {DAY} from '@/constants/durations';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {queryAllMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import {unique} from '@/utils/lists';
import {fewAtOnce} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';

import {fetchPostsForChannel} from './post';
import {fetchPostAuthors} from './post_authors';

const CHANNELS_AT_ONCE = 10;

type Options = {isCRTEnabled?: boolean; groupLabel?: RequestGroupLabel};

/** Fetches ahead what the user will read next: conversations first, then the teams in the given order. */
export async function fetchPostsForUnreadChannels(
  serverUrl: string,
  teams: ReadonlyArray<{id: string}>,
  channels: readonly RawChannel[],
  memberships: readonly RawChannelMembership[],
  options: Options = {},
): Promise<ActionResult> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const stored = await queryAllMyChannel(database).fetch();
  const fetchedUpTo = new Map(stored.map(({id, lastFetchedAt}) => [id, lastFetchedAt]));
  const candidates = new Map(channels.map((channel) => [channel.id, channel]));
  const unread = [...memberships]
    .sort((a, b) => b.last_viewed_at - a.last_viewed_at)
    .flatMap((member) => {
      const channel = candidates.get(member.channel_id);
      return channel && isUnread(channel, member, options) ? channel : [];
    })
    .filter((channel) => !channel.delete_at && mayHaveNews(serverUrl, channel, fetchedUpTo.get(channel.id)));

  for (const teamId of unique(['', ...teams.map(({id}) => id), ...unread.map((channel) => channel.team_id)])) {
    const channelIds = unread.filter((channel) => channel.team_id === teamId).map(({id}) => id);
    const result = await processChannelPostsByTeam(serverUrl, channelIds, options);
    if ('error' in result) {
      return result;
    }
  }
  return {};
}

/** Stores the posts of all channels in one write, and looks for their authors once. Leaves out channels that fail. */
function processChannelPostsByTeam(
  serverUrl: string,
  channelIds: readonly string[],
  {groupLabel}: Options,
): Promise<ActionResult> {
  return remoteAction('processChannelPostsByTeam', serverUrl, async ({database, operator}) => {
    const results = await fewAtOnce(channelIds, CHANNELS_AT_ONCE, (id) =>
      fetchPostsForChannel(serverUrl, id, {fetchOnly: true, skipAuthors: true, groupLabel}),
    );
    const pages = results.flatMap((result) => ('error' in result ? [] : result));
    // An administrator may have switched collapsed threads on or off during the requests.
    const isCRTEnabled = await getIsCRTEnabled(database);
    const changes = pages.map(({channelId, ...page}) =>
      prepareModelsForChannelPosts(serverUrl, channelId, page, isCRTEnabled),
    );
    await storeChanges(operator, changes, 'processChannelPostsByTeam');

    const posts = pages.flatMap((page) => page.posts);
    if (posts.length > 0) {
      await fetchPostAuthors(serverUrl, posts, groupLabel);
    }
    return {};
  });
}

function isUnread(channel: RawChannel, member: RawChannelMembership, {isCRTEnabled}: Options): boolean {
  return isCRTEnabled
    ? (channel.total_msg_count_root ?? 0) > (member.msg_count_root ?? 0)
    : channel.total_msg_count > member.msg_count;
}

/**
 * Whether to fetch the posts of an unread channel before it opens. Many stay unread for weeks: their old messages
 * hardly change any more, and the oldest would soon be deleted from the device again.
 */
function mayHaveNews(serverUrl: string, {last_post_at}: RawChannel, fetchedUpTo = 0): boolean {
  const age = serverNow(serverUrl) - last_post_at;
  return age < DAY || (last_post_at > fetchedUpTo && age < DAYS_KEPT_WITHOUT_POLICY * DAY);
}
