// Clean-ups of the posts on this device. The server's posts are not touched.

import {type ActionResult, localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {queryAllChannelsForTeam} from '@/database/queries/channel';
import {getIsDataRetentionEnabled} from '@/database/queries/config';
import {queryPostsByType, whereSent} from '@/database/queries/post';
import {
  getCurrentChannelId,
  getGlobalDataRetentionPolicy,
  getGranularDataRetentionPolicies,
  getLastGlobalDataRetentionRun,
} from '@/database/queries/system';
import {queryThreads} from '@/database/queries/thread';
import {anyOf, atLeast, below, noneOf, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {NavigationStore} from '@/managers/navigation/store';
import {getOpenThreadIds} from '@/managers/reading';
import type {DataRetentionPolicies} from '@/types/retention';
import {isExpiredBoRPost} from '@/utils/burn_on_read';
import {chunk, unique} from '@/utils/lists';
import {serverNow} from '@/utils/server_time';
import {isToday} from '@/utils/time';

import {deletePosts} from './post';
import {setSystemValue} from './system';

const {MY_CHANNEL, POST, POSTS_IN_CHANNEL, POSTS_IN_THREAD} = QX_TABLES.SERVER;
const KEY = SYSTEM_IDENTIFIERS;

export const DAYS_KEPT_WITHOUT_POLICY = 14;
const POSTS_PER_DELETION = 1000;

/** These screens list posts of any channel, old ones too. */
const LISTS_OF_POSTS = [Screens.MENTIONS, Screens.PERMALINK, Screens.SAVED_MESSAGES, Screens.SEARCH];

export function storeDataRetentionPolicies(
  serverUrl: string,
  {globalPolicy = {}, teamPolicies = [], channelPolicies = []}: DataRetentionPolicies,
) {
  return localAction('storeDataRetentionPolicies', serverUrl, async ({operator}) => {
    const systems = [
      {id: KEY.DATA_RETENTION_POLICIES, value: globalPolicy},
      {id: KEY.GRANULAR_DATA_RETENTION_POLICIES, value: {team: teamPolicies, channel: channelPolicies}},
    ];
    return {models: await operator.handleSystem({systems, prepareRecordsOnly: false})};
  });
}

/**
 * Deletes old messages once a calendar day; a failed run does not count. Without a policy, it waits while a screen
 * lists old posts.
 */
export function dataRetentionCleanup(serverUrl: string): Promise<ActionResult> {
  return cleanup('data retention', serverUrl, async (database) => {
    const lastRun = await getLastGlobalDataRetentionRun(database);
    if (lastRun && isToday(new Date(lastRun), new Date())) {
      return {};
    }
    const hasPolicy = await getIsDataRetentionEnabled(database);
    if (!hasPolicy && LISTS_OF_POSTS.some((screen) => NavigationStore.isScreenInStack(screen))) {
      return {};
    }
    const result = await (hasPolicy ? dataRetentionPolicyCleanup : dataRetentionWithoutPolicyCleanup)(serverUrl);
    if (!('error' in result)) {
      await updateLastDataRetentionRun(serverUrl);
    }
    await database.vacuum();
    return result;
  });
}

/**
 * Deletes messages that are older than the policies allow. A channel's own policy takes precedence over its team's, and
 * that one over the global policy. None of them is about unsent messages, which exist only here.
 */
function dataRetentionPolicyCleanup(serverUrl: string) {
  return cleanup('data retention policy', serverUrl, async (database) => {
    const global = await getGlobalDataRetentionPolicy(database);
    const globalCutoff = (global?.message_deletion_enabled && global.message_retention_cutoff) || 0;
    const daysByChannel = await getDaysKeptByChannel(database);
    const channelIds = [...daysByChannel.keys()];
    const tooOldForOwnPolicy = unique([...daysByChannel.values()]).map((days) => ({
      channelId: oneOf(channelIds.filter((id) => daysByChannel.get(id) === days)),
      createAt: below(getDataRetentionPolicyCutoff(days)),
    }));
    const tooOld = database
      .table(POST)
      .where(anyOf(...tooOldForOwnPolicy, {channelId: noneOf(channelIds), createAt: below(globalCutoff)}));
    return dataRetentionCleanPosts(serverUrl, await whereSent(tooOld).fetchIds());
  });
}

/**
 * Deletes old messages to make room, since the server still has them. Unsent messages stay, as no server has them.
 * Followed threads stay too: later fetches only bring those that have changed. Posts of open channels and threads go
 * another day.
 */
function dataRetentionWithoutPolicyCleanup(serverUrl: string) {
  return cleanup('data retention without policy', serverUrl, async (database) => {
    const cutoff = getDataRetentionPolicyCutoff(DAYS_KEPT_WITHOUT_POLICY);
    const old = database.table(POST).where({createAt: below(cutoff)});
    const channelId = await getCurrentChannelId(database);
    const threads = oneOf(getOpenThreadIds());
    const openIds = await old.where(anyOf({channelId}, {id: threads}, {rootId: threads})).fetchIds();
    // This comes first: if the deletion fails halfway, posts that are gone must not count as loaded.
    await forgetChunksBefore(database, cutoff, {channelId, openIds});
    const kept = new Set([...openIds, ...(await queryThreads(database, {includeDmGm: true}).fetchIds())]);
    return dataRetentionCleanPosts(
      serverUrl,
      (await old.fetchIds()).filter((id) => !kept.has(id)),
      {keepUnsent: true},
    );
  });
}

/**
 * Cuts the chunks of loaded posts off at `cutoff`, except those of what is open. A channel that has none left is
 * fetched as if it were new.
 */
async function forgetChunksBefore(
  database: Database,
  cutoff: number,
  open: {channelId: string; openIds: readonly string[]},
) {
  const begunBefore = {earliest: below(cutoff)};
  const [ofChannels, ofThreads] = await Promise.all([
    database
      .table(POSTS_IN_CHANNEL)
      .where({...begunBefore, channelId: not(open.channelId)})
      .fetch(),
    database
      .table(POSTS_IN_THREAD)
      .where({...begunBefore, rootId: noneOf(open.openIds)})
      .fetch(),
  ]);
  const forgotten = ofChannels.filter(({latest}) => latest < cutoff).map(({channelId}) => channelId);
  const left = database.table(POSTS_IN_CHANNEL).where({channelId: oneOf(forgotten), latest: atLeast(cutoff)});
  const stillKnown = new Set((await left.fetch()).map(({channelId}) => channelId));
  const members = await database.table(MY_CHANNEL).findAll(forgotten.filter((id) => !stillKnown.has(id)));
  await database.write([
    ...[...ofChannels, ...ofThreads].map((stored) =>
      stored.latest < cutoff
        ? stored.prepareDestroyPermanently()
        : stored.prepareUpdate((row) => {
            row.earliest = cutoff;
          }),
    ),
    ...members.map((member) =>
      member.prepareUpdate((row) => {
        row.lastFetchedAt = 0;
      }),
    ),
  ]);
}

/** Deletes in several writes, so that screens can read in between. Gives the first failure. */
async function dataRetentionCleanPosts(
  serverUrl: string,
  postIds: readonly string[],
  {keepUnsent = false} = {},
): Promise<ActionResult> {
  const results: ActionResult[] = [];
  for (const ids of chunk(postIds, POSTS_PER_DELETION)) {
    results.push(await deletePosts(serverUrl, ids, {keepUnsent}));
  }
  return results.find((result) => 'error' in result) ?? {};
}

export function removeExpiredBoRPosts(serverUrl: string) {
  return cleanup('BoR post', serverUrl, async (database) => {
    const posts = await queryPostsByType(database, PostTypes.BURN_ON_READ).fetch();
    const expiredIds = posts.filter((post) => isExpiredBoRPost(post, serverNow(serverUrl))).map(({id}) => id);
    return dataRetentionCleanPosts(serverUrl, expiredIds);
  });
}

export function updateLastDataRetentionRun(serverUrl: string, time = Date.now()) {
  return setSystemValue(serverUrl, KEY.LAST_DATA_RETENTION_RUN, time);
}

/** The local midnight that many days ago. A negative number of days means no limit, so it gives 0. */
function getDataRetentionPolicyCutoff(days: number): number {
  const today = new Date();
  return days < 0 ? 0 : new Date(today.getFullYear(), today.getMonth(), today.getDate() - days).getTime();
}

async function getDaysKeptByChannel(database: Database): Promise<Map<string, number>> {
  const {team = [], channel = []} = (await getGranularDataRetentionPolicies(database)) ?? {};
  const days = new Map<string, number>();
  for (const {team_id, post_duration} of team) {
    const channelIds = await queryAllChannelsForTeam(database, team_id).fetchIds();
    channelIds.forEach((id) => days.set(id, post_duration));
  }
  channel.forEach(({channel_id, post_duration}) => days.set(channel_id, post_duration));
  return days;
}

function cleanup(subject: string, serverUrl: string, work: (database: Database) => Promise<ActionResult>) {
  return localAction(subject, serverUrl, ({database}) => work(database), {
    logText: `An error occurred while performing ${subject} cleanup`,
  });
}
