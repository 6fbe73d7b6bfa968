import {remoteAction} from '@/actions/frame';
import {LONGEST_LAG_MS} from '@/actions/until_copied';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {connectionIdOf} from '@/client/websocket/registry';
import {SCHEDULED_POSTS} from '@/constants/action_type';
import {ScheduledPostModel} from '@/database/models/scheduled_post';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById, queryChannelsById} from '@/database/queries/channel';
import {getIsScheduledPostEnabled, queryScheduledPostsForTeam} from '@/database/queries/scheduled_post';
import {getClaimedScheduledPosts, getCurrentTeamId, getCurrentUserId} from '@/database/queries/system';
import {anyOf, below, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {oneByOne} from '@/utils/in_order';
import {unique} from '@/utils/lists';
import {logError} from '@/utils/log';
import {settled} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';

import {settleDoubts} from './scheduled_post_doubts';
import {forgetClaim, settleClaims} from './scheduled_post_removal';

/** The lists of several teams can arrive at once, but no text may be taken out or returned twice. */
const inTurn = oneByOne();

/** Fetches a team's whole list of scheduled posts. Stored ones that it lacks are deleted. */
export function fetchScheduledPosts(
  serverUrl: string,
  teamId: string,
  {includeDirectChannelPosts, groupLabel}: {includeDirectChannelPosts?: boolean; groupLabel?: RequestGroupLabel} = {},
) {
  return remoteAction(
    'fetchScheduledPosts',
    serverUrl,
    async ({client, database, operator}): Promise<{scheduledPosts: RawScheduledPost[]}> => {
      if (!(await getIsScheduledPostEnabled(database))) {
        return {scheduledPosts: []};
      }
      // What the answer lacks is deleted here, but not what was scheduled right before, which may be too new to be
      // listed. What is being taken off the schedule goes in any case.
      const claimedIds = (await getClaimedScheduledPosts(database)).map(({id}) => id);
      const storedBefore = await queryScheduledPostsForTeam(database, teamId, {includeDirectChannelPosts})
        .where(anyOf({createAt: below(serverNow(serverUrl) - LONGEST_LAG_MS)}, {id: oneOf(claimedIds)}))
        .fetchIds();
      const answer = await client.getScheduledPostsForTeam(teamId, includeDirectChannelPosts, groupLabel);
      const {directChannels, ...ofTeams} = answer;
      const scheduledPosts = [...Object.values(ofTeams), directChannels].flatMap((list) => list ?? []);
      await fetchUnstoredChannels(client, operator, scheduledPosts);
      await operator.handleScheduledPosts({
        actionType: SCHEDULED_POSTS.RECEIVED_ALL_SCHEDULED_POSTS,
        scheduledPosts,
        teamId,
        includeDirectChannelPosts,
        storedBefore,
        prepareRecordsOnly: false,
      });
      await inTurn(() => followUp(serverUrl, database));
      return {scheduledPosts};
    },
    {log: logError},
  );
}

/**
 * For an event: whoever sees a scheduled post in the list must not also find its draft, and delete it as a duplicate.
 */
export function followUpEvent(serverUrl: string, posts: readonly RawScheduledPost[]) {
  return remoteAction('followUpEvent', serverUrl, async ({client, database, operator}) => {
    await fetchUnstoredChannels(client, operator, posts);
    await inTurn(() => followUp(serverUrl, database));
    return {};
  });
}

async function followUp(serverUrl: string, database: Database) {
  await settleDoubts(serverUrl, database);
  await settleClaims(serverUrl, database);
}

/**
 * Channels that are archived or were left are not synchronised, but the list shows the posts that are scheduled for
 * them, with their names.
 */
async function fetchUnstoredChannels(client: Client, operator: ServerDataOperator, posts: readonly RawScheduledPost[]) {
  const ids = unique(posts.map((post) => post.channel_id));
  const stored = new Set(await queryChannelsById(operator.database, ids).fetchIds());
  const channels = await settled(ids.filter((id) => !stored.has(id)).map((id) => client.getChannel(id)));
  if (channels.length > 0) {
    await operator.handleChannel({channels, prepareRecordsOnly: false});
  }
}

/** Moves the post to another time, at which one that had failed gets a new chance. */
export function updateScheduledPost(
  serverUrl: string,
  post: ScheduledPostModel | RawScheduledPost,
  scheduledAt: number,
) {
  return remoteAction(
    'updateScheduledPost',
    serverUrl,
    async ({client, operator}) => {
      const old = post instanceof ScheduledPostModel ? await fetchWhole(client, operator, post) : post;
      const body = {file_ids: old.files?.flatMap((file) => file.id ?? []), ...old, scheduled_at: scheduledAt};
      const scheduledPost = await client.updateScheduledPost(body, connectionIdOf(serverUrl));
      await operator.handleScheduledPosts({
        actionType: SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST,
        scheduledPosts: [scheduledPost],
        prepareRecordsOnly: false,
      });
      // The server still had the post, so its text need not come back.
      await forgetClaim(serverUrl, old.id);
      if (old.error_code) {
        const mark = {scheduledPostId: old.id, errorCode: ''};
        await operator.handleUpdateScheduledPostErrorCode({...mark, prepareRecordsOnly: false});
      }
      return {scheduledPost};
    },
    {log: logError, hasNoEcho: true},
  );
}

/**
 * Fetches the post as it is by now, for a change: the server takes nothing less than the whole post, and another device
 * may have changed its text. The rest of the fetched list does not matter here, and it may lack what was just scheduled.
 */
async function fetchWhole(client: Client, operator: ServerDataOperator, post: ScheduledPostModel) {
  const {database} = operator;
  const channel = await getChannelById(database, post.channelId);
  const lists = await client.getScheduledPostsForTeam(channel?.teamId || (await getCurrentTeamId(database)), true);
  await operator.handleScheduledPosts({
    actionType: SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST,
    scheduledPosts: Object.values(lists).flatMap((list) => list?.filter(({id}) => id === post.id) ?? []),
    prepareRecordsOnly: false,
  });
  return post.toApi(await getCurrentUserId(database));
}
