import {remoteAction} from '@/actions/frame';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {connectionIdOf} from '@/client/websocket/registry';
import {SCHEDULED_POSTS, type ScheduledPostsActionType} from '@/constants/action_type';
import {ScheduledPostModel} from '@/database/models/scheduled_post';
import type {ServerDataOperator} from '@/database/operator/server';
import {getIsScheduledPostEnabled} from '@/database/queries/scheduled_post';
import {getCurrentUserId} from '@/database/queries/system';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {logError} from '@/utils/log';

const LOG_AS_ERROR = {log: logError};
const AS_CHANGE = {...LOG_AS_ERROR, hasNoEcho: true};

export function createScheduledPost(serverUrl: string, post: Partial<RawScheduledPost>) {
  return remoteAction(
    'createScheduledPost',
    serverUrl,
    async ({client, operator}) => {
      const response = await client.createScheduledPost(post, connectionIdOf(serverUrl));
      await storeAnswer(operator, SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST, response);
      return {data: true, response};
    },
    AS_CHANGE,
  );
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
    async ({client, database, operator}) => {
      const old = post instanceof ScheduledPostModel ? post.toApi(await getCurrentUserId(database)) : post;
      const body = {file_ids: old.files?.flatMap((file) => file.id ?? []), ...old, scheduled_at: scheduledAt};
      const scheduledPost = await client.updateScheduledPost(body, connectionIdOf(serverUrl));
      await storeAnswer(operator, SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST, scheduledPost);
      if (old.error_code) {
        const mark = {scheduledPostId: old.id, errorCode: ''};
        await operator.handleUpdateScheduledPostErrorCode({...mark, prepareRecordsOnly: false});
      }
      return {scheduledPost};
    },
    AS_CHANGE,
  );
}

/** The answer is the team's whole list: what is stored and not in it goes. */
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
      const answer = await client.getScheduledPostsForTeam(teamId, includeDirectChannelPosts, groupLabel);
      const {directChannels, ...ofTeams} = answer;
      const scheduledPosts = [...Object.values(ofTeams), directChannels].flatMap((list) => list ?? []);
      await operator.handleScheduledPosts({
        actionType: SCHEDULED_POSTS.RECEIVED_ALL_SCHEDULED_POSTS,
        scheduledPosts,
        teamId,
        includeDirectChannelPosts,
        prepareRecordsOnly: false,
      });
      return {scheduledPosts};
    },
    LOG_AS_ERROR,
  );
}

export function deleteScheduledPost(serverUrl: string, scheduledPostId: string) {
  return remoteAction(
    'deleteScheduledPost',
    serverUrl,
    async ({client, operator}) => {
      const scheduledPost = await client.deleteScheduledPost(scheduledPostId, connectionIdOf(serverUrl));
      await storeAnswer(operator, SCHEDULED_POSTS.DELETE_SCHEDULED_POST, scheduledPost);
      return {scheduledPost};
    },
    AS_CHANGE,
  );
}

async function storeAnswer(
  operator: ServerDataOperator,
  actionType: ScheduledPostsActionType,
  answer: RawScheduledPost | undefined,
) {
  if (answer?.id) {
    await operator.handleScheduledPosts({actionType, scheduledPosts: [answer], prepareRecordsOnly: false});
  }
}
