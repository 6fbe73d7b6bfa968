import {type ActionResult, localAction, remoteAction} from '@/actions/frame';
import {prepareCommonSystemValues} from '@/actions/local/system';
import {removeUserFromTeam} from '@/actions/local/team';
import {removeTeamFromTeamHistory, storePlace} from '@/actions/local/team_history';
import {untilGone} from '@/actions/until_copied';
import {Events} from '@/constants/events';
import {isTeamScreen} from '@/constants/screens';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {ChannelModel} from '@/database/models/channel';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentTeamId, getCurrentUserId} from '@/database/queries/system';
import {getTeamById} from '@/database/queries/team';
import {getLastTeam, getNthLastChannelFromTeam} from '@/database/queries/team_history';
import type {Database} from '@/database/records/database';
import {beginChoice} from '@/managers/choice';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {getOpenThreadIds} from '@/managers/reading';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {leaveCallIn, userRemovedFromChannelErr} from '@/plugins/calls/in_call';
import {currentCallIn} from '@/plugins/calls/state';
import {startDetached} from '@/utils/detached';
import {inOrder} from '@/utils/in_order';
import {logDebug} from '@/utils/log';
import {withMark} from '@/utils/promises';
import {createServerStore} from '@/utils/store';

import {switchToChannelById} from './channel_switch';
import {fetchGroupsForTeamIfConstrained} from './group';
import {fetchScheduledPosts} from './scheduled_post';
import {updateCanJoinTeams} from './team';

/**
 * When a user loses several places at once, the moves happen one after another. Otherwise a move could end in a place
 * that is also lost, after that loss has already been handled.
 */
export const inOrderOfLosses = inOrder();

/** The teams that the user is leaving on this device. */
const leavingTeams = createServerStore(false);

/** Makes the team the current one. A tablet also opens a channel: the given one, or what was last open in the team. */
export function handleTeamChange(serverUrl: string, teamId: string, channelId?: string): Promise<ActionResult> {
  return localAction('handleTeamChange', serverUrl, async (server) => {
    if ((await getCurrentTeamId(server.database)) === teamId) {
      return {};
    }
    const isShown = await isActiveServer(serverUrl);
    if (isShown) {
      beginChoice();
    }
    await withMark(
      () => isShown && events.emit(Events.TEAM_SWITCH, true),
      () => isShown && events.emit(Events.TEAM_SWITCH, false),
      () => enterTeam(serverUrl, server, teamId, channelId),
    );
    const fetches = [fetchGroupsForTeamIfConstrained(serverUrl, teamId), fetchScheduledPosts(serverUrl, teamId)];
    startDetached(Promise.all(fetches), 'Following up on a team switch');
    return {};
  });
}

/**
 * Moves the user out of a team that they have lost, if it is the current one, and out of a call in it. Tells them if it
 * is open, or one of its threads. The caller removes its rows. When several places are lost at once, the caller also
 * names the `next` one, since the history may lead to a lost one.
 */
export function handleKickFromTeam(
  serverUrl: string,
  teamId: string,
  next?: {teamId: string; channelId: string},
): Promise<ActionResult> {
  // When the user leaves the team, the event may come before the answer. They need no message about that.
  const isOwnWish = leavingTeams.of(serverUrl, teamId).get();
  const kick = async ({database, operator}: ServerDatabase) => {
    const isCurrent = (await getCurrentTeamId(database)) === teamId;
    const isOpen = isCurrent || (await hasOpenThread(database, (channel) => channel.teamId === teamId));
    const isTold = isOpen && !isOwnWish && (await isActiveServer(serverUrl));
    await leaveCallInTeam(serverUrl, database, teamId, isTold || isOwnWish ? undefined : userRemovedFromChannelErr);
    if (isTold) {
      events.emit(Events.LEAVE_TEAM, (await getTeamById(database, teamId))?.displayName);
    }
    if (!isCurrent) {
      return {};
    }
    if (isTold) {
      await navigateToRoot();
    }
    return moveOffTeam(serverUrl, {database, operator}, teamId, next);
  };
  const options = {log: logDebug, logText: 'Failed to kick user from team'};
  return inOrderOfLosses([serverUrl], () => localAction('handleKickFromTeam', serverUrl, kick, options));
}

/** Whether a thread is open in such a channel. It closes by itself when that is lost, and the user must learn why. */
export async function hasOpenThread(database: Database, isLost: (channel: ChannelModel) => boolean): Promise<boolean> {
  const roots = await Promise.all(getOpenThreadIds().map((id) => getPostById(database, id)));
  const channels = await Promise.all(roots.map((root) => getChannelById(database, root?.channelId ?? '')));
  return channels.some((channel) => channel && isLost(channel));
}

/** Leaves the team on the server, and removes it from this device. */
export function removeCurrentUserFromTeam(serverUrl: string, teamId: string): Promise<ActionResult> {
  const leave = () =>
    remoteAction('removeCurrentUserFromTeam', serverUrl, async ({client, database, operator}) => {
      const myId = await getCurrentUserId(database);
      await untilGone(() => client.removeFromTeam(teamId, myId));
      // The server's event does the rest too, but it may come later or never.
      await leaveCallInTeam(serverUrl, database, teamId);
      if ((await getCurrentTeamId(database)) === teamId) {
        await moveOffTeam(serverUrl, {database, operator}, teamId);
      }
      await removeUserFromTeam(serverUrl, teamId);
      startDetached(updateCanJoinTeams(serverUrl), 'Looking for teams to join');
      return {};
    });
  return withMark(
    () => leavingTeams.of(serverUrl, teamId).set(true),
    () => leavingTeams.of(serverUrl, teamId).set(false),
    leave,
  );
}

async function leaveCallInTeam(serverUrl: string, database: Database, teamId: string, reason?: Error) {
  const channelId = currentCallIn({serverUrl})?.channelId ?? '';
  if ((await getChannelById(database, channelId))?.teamId === teamId) {
    leaveCallIn({serverUrl, channelId}, reason);
  }
}

/** Opens the team that was visited last. Does nothing when the user has no other. */
async function moveOffTeam(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  teamId: string,
  next?: {teamId: string; channelId: string},
) {
  await removeTeamFromTeamHistory(operator, teamId, {prepareRecordsOnly: false});
  const nextTeamId = next ? next.teamId : await getLastTeam(database, teamId);
  return nextTeamId ? handleTeamChange(serverUrl, nextTeamId, next?.channelId) : {};
}

async function enterTeam(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  teamId: string,
  channelId?: string,
): Promise<void> {
  // The given id is empty after a synchronisation that could not fetch the team's channels.
  const wanted = device.isTablet() ? channelId || (await getNthLastChannelFromTeam(database, teamId)) : '';
  if (isTeamScreen(wanted) || (await getMyChannel(database, wanted))) {
    await switchToChannelById(serverUrl, wanted, {teamId, sendsEarly: false});
  } else {
    // This is reached on a phone, and on a tablet before the channels of the team are stored.
    const changes = [prepareCommonSystemValues(operator, {lastUnreadChannelId: ''})];
    await storePlace(operator, {teamId, id: ''}, changes, 'handleTeamChange');
  }
}
