import {type ActionResult, localAction} from '@/actions/frame';
import {readAhead} from '@/actions/slots';
import {Screens} from '@/constants/screens';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getCommonSystemValues} from '@/database/queries/system';
import {getTeamById} from '@/database/queries/team';
import {showInHome} from '@/managers/navigation/navigate';
import {beginOpening, enterChannel} from '@/managers/reading';
import {isCovered} from '@/managers/security/cover';
import {logDebug, logInfo} from '@/utils/log';

import {type Models, storeChanges} from './batch';
import {prepareViewed} from './channel_unread';
import {changeMyChannel} from './my_channel_change';
import {prepareCommonSystemValues} from './system';
import {addChannelToTeamHistory, addTeamToTeamHistory} from './team_history';

/**
 * Makes the channel the current one and shows it. `teamId` is the team in which a direct or group conversation opens.
 * A channel that was unread keeps its place among the unread ones while it is open, unless `skipLastUnread`.
 */
export function switchToChannel(
  serverUrl: string,
  channelId: string,
  teamId?: string,
  {skipLastUnread = false} = {},
): Promise<ActionResult<Models>> {
  const startedAt = Date.now();
  return localAction(
    'switchToChannel',
    serverUrl,
    async ({database, operator}) => {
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

      const target = {currentTeamId: channel.teamId || teamId || current.currentTeamId, currentChannelId: channelId};
      const lastUnreadChannelId = member.isUnread && !skipLastUnread ? channelId : '';
      // Nothing may be awaited between this and `prepareViewed`: a message in between would move the line of new ones.
      enterChannel(serverUrl, channelId);
      beginOpening();
      const changes = [
        ...prepareMove(operator, current, target),
        prepareCommonSystemValues(operator, {lastUnreadChannelId}),
        isCovered.get() ? prepareUnseenVisit(member) : prepareViewed(serverUrl, member),
      ];
      const result = await storeChanges(operator, changes, 'switchToChannel');

      readAhead(database, channelId);
      await showInHome(Screens.CHANNEL);
      logInfo('channel switch to', channelId, 'type', channel.type, Date.now() - startedAt, 'ms');
      return result;
    },
    {logText: `Failed to switch to channelId ${channelId} teamId ${teamId}`},
  );
}

/** Never sets an earlier time than the stored one: then the result has no `member`. */
export function updateLastPostAt(
  serverUrl: string,
  channelId: string,
  time: number,
  {prepareRecordsOnly}: PrepareOption,
) {
  return changeMyChannel('updateLastPostAt', serverUrl, channelId, {prepareRecordsOnly}, (member) => ({
    member: prepareLaterTime(member, 'lastPostAt', time),
  }));
}

/** Never sets an earlier time than the stored one: then the result has no `member`. */
export function updateMyChannelLastFetchedAt(
  serverUrl: string,
  channelId: string,
  time: number,
  {prepareRecordsOnly}: PrepareOption,
) {
  return changeMyChannel('updateMyChannelLastFetchedAt', serverUrl, channelId, {prepareRecordsOnly}, (member) => ({
    member: prepareLaterTime(member, 'lastFetchedAt', time),
  }));
}

/** Undefined when the stored time is the same or later. */
export function prepareLaterTime(
  member: MyChannelModel,
  column: 'lastPostAt' | 'lastFetchedAt',
  time: number,
): MyChannelModel | undefined {
  return time > member[column] ? member.prepareUpdate((row) => Object.assign(row, {[column]: time})) : undefined;
}

type Place = {currentTeamId: string; currentChannelId: string};

function prepareMove(operator: ServerDataOperator, from: Place, to: Place) {
  const changesTeam = to.currentTeamId !== from.currentTeamId;
  if (!changesTeam && to.currentChannelId === from.currentChannelId) {
    return [];
  }
  return [
    changesTeam ? addTeamToTeamHistory(operator, to.currentTeamId, {prepareRecordsOnly: true}) : undefined,
    prepareCommonSystemValues(operator, to),
    addChannelToTeamHistory(operator, to.currentTeamId, to.currentChannelId, {prepareRecordsOnly: true}),
  ];
}

/** For a channel that opens behind a closed gate. It stays unread until the gate has passed and the list shows. */
function prepareUnseenVisit(member: MyChannelModel): MyChannelModel {
  return member.prepareUpdate((row) => {
    row.viewedAt = row.lastViewedAt;
  });
}
