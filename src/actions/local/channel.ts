import {type ActionResult, localAction} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {Screens} from '@/constants/screens';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getCommonSystemValues, prepareCommonSystemValues, setCurrentChannelId} from '@/database/queries/system';
import {getTeamById} from '@/database/queries/team';
import {addChannelToTeamHistory, addTeamToTeamHistory} from '@/database/queries/team_history';
import type {Editable} from '@/database/records/model';
import {showInHome} from '@/managers/navigation/navigate';
import {isCovered} from '@/managers/security/cover';
import {device} from '@/platform/device';
import {notifications} from '@/platform/notifications';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logDebug, logInfo} from '@/utils/log';

import {type Models, resolveAndFlattenModels} from './batch';

type Member = {member: MyChannelModel};

const NOT_A_MEMBER = {error: 'not a member'};

/**
 * Makes the channel the current one and shows it. `teamId` is the team in which a direct or group conversation opens.
 * A channel that was unread keeps its place among the unread ones while it is open, unless `skipLastUnread`.
 */
export function switchToChannel(
  serverUrl: string,
  channelId: string,
  teamId?: string,
  skipLastUnread = false,
  prepareRecordsOnly = false,
): Promise<ActionResult<Models>> {
  const startedAt = Date.now();
  return localAction(
    'switchToChannel',
    serverUrl,
    async ({database, operator}) => {
      EphemeralStore.addSwitchingToChannel(channelId);
      const [current, member, channel] = await Promise.all([
        getCommonSystemValues(database),
        getMyChannel(database, channelId),
        getChannelById(database, channelId),
      ]);
      if (!member || !channel) {
        logDebug('failed to navigate to channel because there was no membership, channel id: ', channelId);
        return {models: []};
      }
      if (!channel.teamId && teamId && !(await getTeamById(database, teamId))) {
        return {error: `team with id ${teamId} not found`};
      }

      if (device.isTablet() && channelId !== current.currentChannelId) {
        await setCurrentChannelId(operator, '');
      }

      const target = {currentTeamId: channel.teamId || teamId || current.currentTeamId, currentChannelId: channelId};
      const lastUnreadChannelId = member.isUnread && !skipLastUnread ? channelId : '';
      const changes = [
        ...prepareMove(operator, current, target),
        prepareCommonSystemValues(operator, {lastUnreadChannelId}),
        isCovered.get() ? prepareUnseenVisit(member) : prepareViewed(serverUrl, member, false),
      ];
      const result = await resolveAndFlattenModels(operator, changes, 'switchToChannel', prepareRecordsOnly);

      await showInHome(Screens.CHANNEL);
      logInfo('channel switch to', channelId, 'type', channel.type, Date.now() - startedAt, 'ms');
      return result;
    },
    {logText: `Failed to switch to channelId ${channelId} teamId ${teamId}`},
  );
}

/** With `onlyCounts` the line of new messages stays where it is. */
export function markChannelAsViewed(
  serverUrl: string,
  channelId: string,
  onlyCounts = false,
  prepareRecordsOnly = false,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsViewed', serverUrl, channelId, prepareRecordsOnly, (member) => ({
    member: prepareViewed(serverUrl, member, onlyCounts),
  }));
}

/** What was posted at `unreadFrom` or later counts as unread. */
export function markChannelAsUnread(
  serverUrl: string,
  channelId: string,
  messageCount: number,
  mentionsCount: number,
  unreadFrom: number,
  prepareRecordsOnly = false,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsUnread', serverUrl, channelId, prepareRecordsOnly, (member) => ({
    member: member.prepareUpdate((row) => {
      row.viewedAt = unreadFrom - 1;
      row.lastViewedAt = unreadFrom - 1;
      row.messageCount = messageCount;
      row.mentionsCount = mentionsCount;
      row.manuallyUnread = true;
      row.isUnread = true;
    }),
  }));
}

export function resetMessageCount(serverUrl: string, channelId: string): Promise<ActionResult<Member>> {
  return changeMyChannel('resetMessageCount', serverUrl, channelId, false, (member) => ({
    member: member.prepareUpdate((row) => {
      row.messageCount = 0;
    }),
  }));
}

/** Gives no member when the stored time is as late. */
export function updateLastPostAt(serverUrl: string, channelId: string, time: number, prepareRecordsOnly = false) {
  return changeMyChannel('updateLastPostAt', serverUrl, channelId, prepareRecordsOnly, raiseTime('lastPostAt', time));
}

/** Gives no member when the stored time is as late. */
export function updateMyChannelLastFetchedAt(
  serverUrl: string,
  channelId: string,
  time: number,
  prepareRecordsOnly = false,
) {
  const change = raiseTime('lastFetchedAt', time);
  return changeMyChannel('updateMyChannelLastFetchedAt', serverUrl, channelId, prepareRecordsOnly, change);
}

export function showUnreadChannelsOnly(serverUrl: string, onlyUnreads: boolean): Promise<ActionResult<Models>> {
  return localAction('showUnreadChannelsOnly', serverUrl, async ({operator}) => {
    const systems = [{id: SYSTEM_IDENTIFIERS.ONLY_UNREADS, value: onlyUnreads}];
    return {models: await operator.handleSystem({systems, prepareRecordsOnly: false})};
  });
}

type Place = {currentTeamId: string; currentChannelId: string};

function prepareMove(operator: ServerDataOperator, from: Place, to: Place) {
  const changesTeam = to.currentTeamId !== from.currentTeamId;
  if (!changesTeam && to.currentChannelId === from.currentChannelId) {
    return [];
  }
  return [
    changesTeam ? addTeamToTeamHistory(operator, to.currentTeamId, true) : undefined,
    prepareCommonSystemValues(operator, to),
    addChannelToTeamHistory(operator, to.currentTeamId, to.currentChannelId, true),
  ];
}

function prepareViewed(serverUrl: string, member: MyChannelModel, onlyCounts: boolean): MyChannelModel {
  notifications.removeDelivered({serverUrl, channelId: member.id});
  return member.prepareUpdate((row) => {
    row.isUnread = false;
    row.mentionsCount = 0;
    row.manuallyUnread = false;
    if (!onlyCounts) {
      row.viewedAt = row.lastViewedAt;
      row.lastViewedAt = Date.now();
    }
  });
}

/** Beneath a gate's cover the channel stays unread. Its list marks it once the gate has passed. */
function prepareUnseenVisit(member: MyChannelModel): MyChannelModel {
  return member.prepareUpdate((row) => {
    row.viewedAt = row.lastViewedAt;
  });
}

function raiseTime(column: 'lastPostAt' | 'lastFetchedAt', time: number) {
  const raise = (row: Editable<MyChannelModel>) => {
    row[column] = time;
  };
  return (member: MyChannelModel): Partial<Member> =>
    time > member[column] ? {member: member.prepareUpdate(raise)} : {};
}

function changeMyChannel<Changed extends Partial<Member>>(
  name: string,
  serverUrl: string,
  channelId: string,
  prepareRecordsOnly: boolean,
  prepare: (member: MyChannelModel) => Changed,
): Promise<ActionResult<Changed>> {
  return localAction(name, serverUrl, async ({database, operator}) => {
    const member = await getMyChannel(database, channelId);
    if (!member) {
      return NOT_A_MEMBER;
    }
    const changed = prepare(member);
    await resolveAndFlattenModels(operator, [changed.member], name, prepareRecordsOnly);
    return changed;
  });
}
