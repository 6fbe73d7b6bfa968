import {type ActionResult, localAction, modelsOf, orThrow} from '@/actions/frame';
import {POSTS} from '@/constants/action_type';
import type {ServerDataOperator} from '@/database/operator/server';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentTeamId} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Model} from '@/database/records/model';
import type {CarriedData, NotificationWithData} from '@/types/notification';
import type {RawThread} from '@/types/thread';
import {logWarning} from '@/utils/log';
import {getLastFetchedAtFromPosts, processPostsFetched} from '@/utils/raw_posts';
import {serverNow} from '@/utils/server_time';

import {storeChanges} from './batch';
import {addChannelToDefaultCategory, storeCategories} from './category';
import {storePostsForChannel} from './channel_posts';
import {storeMyChannelsForTeam} from './channel_store';
import {markChannelAsViewed} from './channel_unread';
import {prepareMyTeams} from './team';
import {updateThread} from './thread';

/** Stores what a message notification carries, so that the message is there when the app comes to the front. */
export function backgroundNotification(
  serverUrl: string,
  {payload}: NotificationWithData,
): Promise<ActionResult<{models: Model[]}>> {
  return localAction(
    'backgroundNotification',
    serverUrl,
    async ({database, operator}) => {
      const {channel_id: channelId, data, isCRTEnabled} = payload;
      if (!channelId) {
        throw new Error('No channel Id was specified');
      }
      if (!data?.posts) {
        return {models: []};
      }
      const isThread = isCRTEnabled && Boolean(payload.root_id);
      const actionType = isThread ? POSTS.RECEIVED_IN_THREAD : POSTS.RECEIVED_IN_CHANNEL;
      const received = {...processPostsFetched(data.posts), actionType, authors: data.users ?? []};
      const options = {isCRTEnabled, prepareRecordsOnly: false};
      orThrow(await storeMyChannelsForTeam(serverUrl, asList(data.channel), asList(data.myChannel), options));
      orThrow(await storePostsForChannel(serverUrl, channelId, received));

      const teamId = payload.team_id || (await getCurrentTeamId(database));
      const changes = [
        ...prepareMyTeams(operator, asList(data.team), asList(data.myTeam)),
        prepareCategories(serverUrl, data),
        isThread && data.threads?.length ? prepareThreads(operator, data.threads, teamId) : [],
      ];
      return storeChanges(operator, changes, 'backgroundNotification');
    },
    {log: logWarning, logText: 'backgroundNotification'},
  );
}

/** The user has read the channel or thread on another device. */
export function handleClearNotification(serverUrl: string, {payload}: NotificationWithData): Promise<ActionResult> {
  return localAction('handleClearNotification', serverUrl, async ({database}) => {
    const {channel_id: channelId, root_id: rootId} = payload;
    if (!channelId) {
      return {};
    }
    if (!rootId || !(await getIsCRTEnabled(database))) {
      return markChannelAsViewed(serverUrl, channelId, {prepareRecordsOnly: false});
    }
    const thread = await getThreadById(database, rootId);
    const read = {unread_mentions: 0, unread_replies: 0, last_viewed_at: serverNow(serverUrl)};
    return thread?.isFollowing ? updateThread(serverUrl, rootId, read, {prepareRecordsOnly: false}) : {};
  });
}

async function prepareCategories(serverUrl: string, {channel, categories, categoryChannels}: CarriedData) {
  if (channel && categoryChannels?.length) {
    return modelsOf(await addChannelToDefaultCategory(serverUrl, channel, {prepareRecordsOnly: true}));
  }
  return categories?.categories
    ? modelsOf(await storeCategories(serverUrl, categories.categories, {prepareRecordsOnly: true}))
    : [];
}

function prepareThreads(operator: ServerDataOperator, carried: RawThread[], teamId: string) {
  const threads = carried.map((thread) => ({...thread, lastFetchedAt: getLastFetchedAtFromPosts(asList(thread.post))}));
  return operator.handleThreads({threads, teamId, prepareRecordsOnly: true});
}

function asList<T>(value: T | undefined): T[] {
  return value ? [value] : [];
}
