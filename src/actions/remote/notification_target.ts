import type {RequestGroupLabel} from '@/client/rest/request_options';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {navigateToRoot} from '@/managers/navigation/navigate';
import type {RawChannel} from '@/types/channel';
import type {NotificationPayload} from '@/types/notification';

import {fetchMyChannel} from './channel';
import {fetchMyTeam} from './team';

/** `threadId` is set only while threads are collapsed. Otherwise a reply is shown in its channel. */
export type NotificationTarget = {teamId: string; channelId: string; threadId?: string};

type Membership = {fetchedChannel?: RawChannel} | {missing: 'Team' | 'Channel'; error: unknown};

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

export async function activateServer(serverUrl: string): Promise<void> {
  if (!(await isActiveServer(serverUrl))) {
    // The screens above the list belong to the other server.
    await navigateToRoot();
    await DatabaseManager.setActiveServerDatabase(serverUrl);
  }
}

/** Fetches and stores the team and the channel where the user's membership is not stored yet. */
export async function checkNotificationMembership(
  serverUrl: string,
  {teamId, channelId}: NotificationTarget,
  groupLabel?: RequestGroupLabel,
): Promise<Membership> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (!(await getMyTeamById(database, teamId))) {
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
