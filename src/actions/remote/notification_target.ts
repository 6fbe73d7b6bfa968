import {type ActionResult, localAction} from '@/actions/frame';
import {untilCopied} from '@/actions/until_copied';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {NotificationErrorKind} from '@/constants/events';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getPostById} from '@/database/queries/post';
import {getCurrentTeamId, getCurrentUserId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {openAnswer} from '@/managers/choice';
import {emitNotificationError} from '@/managers/notifications/errors';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {openHomeOf} from '@/managers/session/switching';
import type {RawChannel} from '@/types/channel';
import type {NotificationPayload, NotificationWithData} from '@/types/notification';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isRefusal} from '@/utils/errors';
import {isRecent} from '@/utils/server_time';

import {fetchMyChannel} from './channel';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {switchToChannelById} from './channel_switch';
import {refetchCurrentUser} from './current_user';
import {fetchPostById} from './post';
import {fetchMyTeam} from './team';
import {fetchAndSwitchToThread} from './thread';

/** `threadId` is set only while threads are collapsed. Otherwise a reply is shown in its channel. */
export type NotificationTarget = {teamId: string; channelId: string; threadId?: string};

type Membership = {fetchedChannel?: RawChannel} | {missing: 'Team' | 'Channel'; error: unknown};

/** Opens the channel or thread that a notification names, on any server. If that fails, the home tells why. */
export function openNotificationTarget(
  serverUrl: string,
  {payload, sentAt = 0}: Pick<NotificationWithData, 'payload' | 'sentAt'>,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  EphemeralStore.setNotificationTapped(true);
  return localAction('openNotificationTarget', serverUrl, async ({database}) => {
    await openHomeOf(serverUrl);
    // A server whose data may not be kept starts with an empty database.
    if (!(await getCurrentUserId(database))) {
      await refetchCurrentUser(serverUrl);
    }
    const target = await getNotificationTarget(database, payload);
    const {threadId, channelId, teamId} = target;
    PerformanceMetricsManager.setLoadTarget(threadId ? 'THREAD' : 'CHANNEL');
    return openAnswer(
      async () => ({
        // A new notification can be faster than the server's copy of its database.
        failure: await untilCopied(
          () => findFailure(serverUrl, database, target, groupLabel),
          (failure) => isRecent(serverUrl, sentAt) && Boolean(failure) && failure !== 'Connection',
        ),
      }),
      async ({failure}) => {
        if (failure) {
          emitNotificationError(failure);
          return {};
        }
        return threadId
          ? fetchAndSwitchToThread(serverUrl, threadId, {isFromNotification: true, groupLabel})
          : switchToChannelById(serverUrl, channelId, {teamId, groupLabel});
      },
      {isFromNotification: true},
    );
  });
}

/** A direct or group message names no team, and belongs to the current one. */
export async function getNotificationTarget(
  database: Database,
  payload: NotificationPayload,
): Promise<NotificationTarget> {
  if (!payload.channel_id) {
    throw new Error('No channel Id was specified');
  }
  return {
    teamId: payload.team_id || (await getCurrentTeamId(database)),
    channelId: payload.channel_id,
    threadId: payload.root_id && (await getIsCRTEnabled(database)) ? payload.root_id : undefined,
  };
}

/** Fetches and stores the team and the channel where the user's membership is not stored yet. */
export async function checkNotificationMembership(
  serverUrl: string,
  {teamId, channelId}: NotificationTarget,
  groupLabel?: RequestGroupLabel,
): Promise<Membership> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  // A database that starts empty has no current team yet. The first synchronisation finds one.
  if (teamId && !(await getMyTeamById(database, teamId))) {
    const team = await fetchMyTeam(serverUrl, teamId, {groupLabel});
    if ('error' in team) {
      return {missing: 'Team', error: team.error};
    }
  }
  if (await getMyChannel(database, channelId)) {
    return {};
  }
  const channel = await fetchMyChannel(serverUrl, channelId, {groupLabel});
  return 'error' in channel ? {missing: 'Channel', error: channel.error} : {fetchedChannel: channel.channels[0]};
}

/** Fetches what is not stored yet of the target, and tells what is missing. */
async function findFailure(
  serverUrl: string,
  database: Database,
  target: NotificationTarget,
  groupLabel?: RequestGroupLabel,
): Promise<NotificationErrorKind | undefined> {
  const membership = await checkNotificationMembership(serverUrl, target, groupLabel);
  if ('missing' in membership) {
    return isRefusal(membership.error) ? membership.missing : 'Connection';
  }
  const channel = membership.fetchedChannel;
  if (channel && isDMorGM(channel)) {
    startDetached(fetchMissingDirectChannelsInfo(serverUrl, [channel]), 'Naming the conversation');
  }
  if (!target.threadId || (await getPostById(database, target.threadId))) {
    return undefined;
  }
  const root = await fetchPostById(serverUrl, target.threadId, {groupLabel});
  if ('error' in root) {
    return isRefusal(root.error) ? 'Post' : 'Connection';
  }
  return undefined;
}
