// The current user comes into a channel, leaves it, or loses it.

import {type ActionResult, localAction, modelsOf, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {removeCurrentUserFromChannel} from '@/actions/local/channel_change';
import {prepareNewChannel} from '@/actions/local/channel_store';
import {noteCounted} from '@/actions/local/counted_posts';
import {removeChannelFromManagedCategoryIfNeeded} from '@/actions/local/managed_category';
import {setCurrentChannelId} from '@/actions/local/system';
import {removeChannelFromTeamHistory} from '@/actions/local/team_history';
import {changeInTurn} from '@/actions/turns';
import {untilCopied, untilGone} from '@/actions/until_copied';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {getServerDatabaseAndOperator, type ServerDatabase} from '@/database/manager/open_databases';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {isActiveServer} from '@/database/queries/servers';
import {getCommonSystemValues, getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {getNthLastChannelFromTeam} from '@/database/queries/team_history';
import {getCurrentUser} from '@/database/queries/user';
import {openAnswer} from '@/managers/choice';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {leaveCallIn, userLeftChannelErr, userRemovedFromChannelErr} from '@/plugins/calls/in_call';
import {loadCallForChannel} from '@/plugins/calls/load';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {isPassingFailure, isRefused} from '@/utils/errors';
import {logDebug} from '@/utils/log';
import {isGuest} from '@/utils/user';

import {fetchMyChannel} from './channel';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {type SwitchOptions, switchToChannelById, switchToLastChannel} from './channel_switch';
import {addChannelToManagedCategoryIfNeeded} from './managed_category';
import {fetchRolesIfNeeded} from './role';
import {hasOpenThread, inOrderOfLosses} from './team_switch';
import {batchTeamThreadSync} from './thread_sync';
import {updateUsersNoLongerVisible} from './user';

type Joined = {channel: RawChannel; member: RawChannelMembership};
type KickEvent = typeof Events.LEAVE_CHANNEL | typeof Events.LEFT_CHANNEL | typeof Events.CHANNEL_ARCHIVED;

type KickOptions = {event?: KickEvent; next?: string; remove?: () => Promise<unknown>};

/** The reasons that the message about the end of a call can give. It has no words for an archived channel. */
const CALL_ENDS: Partial<Record<KickEvent, Error>> = {
  [Events.LEAVE_CHANNEL]: userRemovedFromChannelErr,
  [Events.LEFT_CHANNEL]: userLeftChannelErr,
};

/**
 * Finds the channel by its id, or else by its name in the team. Nobody can join an archived channel, or a direct or
 * group conversation of that name: this only fetches what the user is a member of already.
 */
export function joinChannel(
  serverUrl: string,
  teamId: string,
  channelId?: string,
  channelName?: string,
): Promise<ActionResult<Joined>> {
  return remoteAction('joinChannel', serverUrl, async ({client, database}) => {
    const myId = await getCurrentUserId(database);
    const named =
      !channelId && channelName
        ? await client.getChannelByName(teamId, channelName, {includeDeleted: true})
        : undefined;
    const id = channelId || named?.id;
    if (!id) {
      return {error: 'No channel to join'};
    }
    return changeInTurn(serverUrl, id, async () => {
      // Nobody can join an archived channel, and not every member of a private one may add people, even themselves.
      let refusal: unknown;
      if (!named || !isDMorGM(named)) {
        await client.addToChannel(myId, id).catch((error: unknown) => {
          if (isPassingFailure(error)) {
            throw error;
          }
          refusal = error;
        });
      }
      const joined = await fetchJoinedChannel(serverUrl, id, 'joinChannel', {mayBeLost: Boolean(refusal)});
      if ('error' in joined) {
        throw refusal ?? joined.error;
      }
      startDetached(loadCallForChannel(serverUrl, id), 'Loading the call of a channel');
      return joined;
    });
  });
}

/**
 * Adds a channel to the channel list after the user has become a member, or brings it up to date there. A new one may
 * have threads that the user follows. If `keepsCounts` tells so, its counts stay. With `mayBeLost`, the first refusal
 * counts: the user may not be a member.
 */
export async function fetchJoinedChannel(
  serverUrl: string,
  channelId: string,
  batchName: string,
  {keepsCounts, mayBeLost = false}: {keepsCounts?: () => boolean; mayBeLost?: boolean} = {},
): Promise<ActionResult<Joined>> {
  const result = await untilCopied(
    () => fetchMyChannel(serverUrl, channelId, {fetchOnly: true}),
    (answer) => !mayBeLost && isRefused(answer),
  );
  if ('error' in result) {
    return result;
  }
  const [channel] = result.channels;
  const [member] = result.memberships;
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  if (channel.team_id && !(await getMyTeamById(database, channel.team_id))) {
    // The channel is stored together with its team, unless that was archived or left.
    return {channel, member};
  }
  startDetached(fetchRolesIfNeeded(serverUrl, member.roles.split(' ')), 'Fetching the roles');
  if (isDMorGM(channel)) {
    await fetchMissingDirectChannelsInfo(serverUrl, [channel], {fetchOnly: true});
  }
  const wasStored = await getMyChannel(database, channelId);
  noteCounted(serverUrl, [channel]);
  const changes = await prepareNewChannel(serverUrl, operator, channel, keepsCounts?.() ? [] : [member]);
  await storeChanges(operator, changes, batchName);
  await addChannelToManagedCategoryIfNeeded(serverUrl, channel);
  if (!wasStored && channel.team_id) {
    await batchTeamThreadSync(serverUrl, channel.team_id);
  }
  return {channel, member};
}

export function joinChannelIfNeeded(serverUrl: string, channelId: string): Promise<ActionResult> {
  return localAction('joinChannelIfNeeded', serverUrl, async ({database}) =>
    (await getMyChannel(database, channelId)) ? {} : joinChannel(serverUrl, '', channelId),
  );
}

/** Opens the channel, and joins it before if the user is not in it. */
export function enterChannel(serverUrl: string, channelId: string, options?: SwitchOptions): Promise<ActionResult> {
  return openAnswer(
    () => joinChannelIfNeeded(serverUrl, channelId),
    () => switchToChannelById(serverUrl, channelId, options),
  );
}

export function leaveChannel(serverUrl: string, channelId: string): Promise<ActionResult> {
  const leave = () =>
    remoteAction('leaveChannel', serverUrl, async ({client, database, operator}) => {
      const [me, channel] = await Promise.all([getCurrentUser(database), getChannelById(database, channelId)]);
      if (!me) {
        return {error: 'current user not found'};
      }
      await untilGone(() => client.removeFromChannel(me.id, channelId));

      if (channel?.teamId) {
        await removeChannelFromManagedCategoryIfNeeded(serverUrl, channel.teamId, channelId);
      }
      // A guest sees only the people with whom they share a channel.
      const unseenUsers = isGuest(me.roles)
        ? modelsOf(await updateUsersNoLongerVisible(serverUrl, {prepareRecordsOnly: true}))
        : [];
      const channelRows = modelsOf(
        await removeCurrentUserFromChannel(serverUrl, channelId, {prepareRecordsOnly: true}),
      );
      await operator.batchRecords([...unseenUsers, ...channelRows], 'leaveChannel');

      // The user may have opened another channel since.
      if ((await getCurrentChannelId(database)) === channelId) {
        await setCurrentChannelId(operator, '');
        if (device.isTablet()) {
          startDetached(switchToLastChannel(serverUrl), 'Opening the last channel');
        }
      }
      return {};
    });
  return changeInTurn(serverUrl, channelId, leave);
}

/** For a channel that the user has lost: moves them out of it, and deletes it here. */
export async function loseChannel(serverUrl: string, channelId: string, options?: KickOptions): Promise<void> {
  const channel = await getChannelById(getServerDatabaseAndOperator(serverUrl).database, channelId);
  await removeChannelFromManagedCategoryIfNeeded(serverUrl, channel?.teamId ?? '', channelId);
  const remove = () => removeCurrentUserFromChannel(serverUrl, channelId, {prepareRecordsOnly: false});
  await handleKickFromChannel(serverUrl, channelId, {...options, remove});
}

/**
 * Moves the user out of a channel that they have lost, if it is the current one, and out of its call. Tells them if
 * they have it or one of its threads open, which closes by itself. `remove` deletes its rows, before the same loss can be
 * told once more, or another one lead here. `next` is for a synchronisation that knows which other channels are lost.
 */
export function handleKickFromChannel(
  serverUrl: string,
  channelId: string,
  {event = Events.LEAVE_CHANNEL, next, remove}: KickOptions = {},
): Promise<ActionResult> {
  // A user who was in the channel's call learns of the loss from the message about the end of the call.
  const reason = CALL_ENDS[event];
  const isTold = leaveCallIn({serverUrl, channelId}, reason) && reason !== undefined;
  const kick = async ({database, operator}: ServerDatabase) => {
    const {currentChannelId, currentTeamId} = await getCommonSystemValues(database);
    const isCurrent = currentChannelId === channelId;
    const channel = (await isActiveServer(serverUrl)) ? await getChannelById(database, channelId) : undefined;
    // A phone's current channel is the one that was opened last, and may have been left since.
    const isOpen = isCurrent && (device.isTablet() || NavigationStore.isScreenInStack(Screens.CHANNEL));
    if (channel && !isTold && (isOpen || (await hasOpenThread(database, ({id}) => id === channelId)))) {
      events.emit(event, channel.displayName);
    }
    if (channel && isOpen) {
      await navigateToRoot();
    }
    if (!isCurrent) {
      return {};
    }

    let nextId = '';
    if (device.isTablet()) {
      await removeChannelFromTeamHistory(operator, currentTeamId, channelId, {prepareRecordsOnly: false});
      nextId = next ?? (await getNthLastChannelFromTeam(database, currentTeamId, 0, channelId));
    }
    await (nextId
      ? switchToChannelById(serverUrl, nextId, {teamId: currentTeamId, skipLastUnread: true, unasked: true})
      : setCurrentChannelId(operator, ''));
    return {};
  };
  const options = {log: logDebug, logText: 'cannot kick user from channel'};
  return inOrderOfLosses([serverUrl], async () => {
    const result = await localAction('handleKickFromChannel', serverUrl, kick, options);
    await remove?.();
    return result;
  });
}
