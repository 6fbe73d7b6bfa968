import {localAction, orThrow} from '@/actions/frame';
import {setCurrentTeamAndChannelId, setCurrentTeamId} from '@/actions/local/system';
import {fetchMyChannel} from '@/actions/remote/channel';
import {loseChannel} from '@/actions/remote/channel_join';
import {handleKickFromTeam} from '@/actions/remote/team_switch';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import type {ServerDatabase} from '@/database/manager/open_databases';
import {canViewArchivedChannels} from '@/database/queries/config';
import {getCurrentChannelId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {NavigationStore} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {isPassingFailure} from '@/utils/errors';
import {logDebug} from '@/utils/log';

import {onlyTeam} from './data';
import {getOpenArchivedChannelIds} from './deletion';
import type {SyncResult} from './fetch';
import {getCurrentTeamAndChannel, type TeamAndChannel} from './landing';
import {processEntryModels} from './models';

type Move = 'stay' | 'leaveTeam' | 'leaveChannel' | TeamAndChannel;

export type Situation = Pick<SyncResult, 'chData' | 'initialTeamId' | 'initialChannelId'> & {
  before: TeamAndChannel;
  /** Where the user is after the requests: they may have moved on meanwhile. */
  now: TeamAndChannel;
  isTablet: boolean;
  isChannelInStack: boolean;
  isReadingArchive: boolean;
};

/** Takes the user out of a team or channel that is no longer theirs, and gives a place to one who has none. */
export async function handleEntryAfterLoadNavigation(
  serverUrl: string,
  before: TeamAndChannel,
  fetched: SyncResult,
): Promise<void> {
  const options = {log: logDebug, logText: 'could not manage the navigation after a synchronisation'};
  await localAction(
    'handleEntryAfterLoadNavigation',
    serverUrl,
    async ({database, operator}) => {
      const now = await getCurrentTeamAndChannel(database);
      const move = chooseMove({
        ...fetched,
        before,
        now,
        isTablet: device.isTablet(),
        isChannelInStack: [Screens.CHANNEL, Screens.THREAD].some((screen) => NavigationStore.isScreenInStack(screen)),
        isReadingArchive: (await getOpenArchivedChannelIds(database)).includes(now.channelId),
      });
      const next = {teamId: fetched.initialTeamId, channelId: fetched.initialChannelId};
      if (move === 'leaveTeam') {
        await handleKickFromTeam(serverUrl, now.teamId, next);
      } else if (move === 'leaveChannel') {
        await leaveChannel(serverUrl, {database, operator}, now.channelId, fetched);
      } else if (move !== 'stay') {
        await setCurrentTeamAndChannelId(operator, move.teamId, move.channelId);
      }
      return {};
    },
    options,
  );
}

/** Asks why the channel is no longer listed: the event about it was missed. A channel that can be read stays open. */
async function leaveChannel(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  channelId: string,
  {teamData, initialTeamId, initialChannelId}: SyncResult,
) {
  const asked = await fetchMyChannel(serverUrl, channelId, {fetchOnly: true});
  const isUnknown = 'error' in asked && isPassingFailure(asked.error);
  if (isUnknown || (await getCurrentChannelId(database)) !== channelId) {
    // The server could not tell, or the user has opened another channel. If this one is lost, it is deleted later.
    return;
  }
  const channel = 'error' in asked ? undefined : asked.channels[0];
  const isReadable = channel && (!channel.delete_at || (await canViewArchivedChannels(database)));
  const teamId = channel?.team_id || initialTeamId;
  // The user may have joined the team during the same gap in the events. Its other channels come later.
  orThrow(await processEntryModels(serverUrl, {teamData: onlyTeam(teamData, teamId)}));
  if (isReadable && (await getMyTeamById(database, teamId))) {
    // The channel was archived or moved to another team, or is a conversation that has just begun.
    await operator.handleChannel({channels: [channel], prepareRecordsOnly: false});
    await setCurrentTeamId(operator, teamId);
  } else {
    const event = channel?.delete_at ? Events.CHANNEL_ARCHIVED : Events.LEAVE_CHANNEL;
    await loseChannel(serverUrl, channelId, {event, next: initialChannelId});
  }
}

export function chooseMove(situation: Situation): Move {
  const {before, now, initialTeamId: teamId, initialChannelId, isTablet} = situation;
  if (!now.teamId) {
    return {teamId, channelId: isTablet ? initialChannelId : ''};
  }
  if (now.teamId !== before.teamId) {
    // The current team may be newer than the answers. A user who has lost it leaves it when its rows are deleted.
    return 'stay';
  }
  if (now.teamId !== teamId) {
    // Whoever has no other team leaves this one when its rows are deleted, too.
    return teamId ? 'leaveTeam' : 'stay';
  }
  if (!hasLostChannel(situation)) {
    return 'stay';
  }
  return isTablet || situation.isChannelInStack ? 'leaveChannel' : {teamId, channelId: initialChannelId};
}

function hasLostChannel({before, now: {channelId}, chData, initialChannelId, isReadingArchive}: Situation) {
  if (!channelId || !chData || isReadingArchive) {
    return false;
  }
  return channelId === before.channelId
    ? channelId !== initialChannelId
    : !chData.memberships.some((membership) => membership.channel_id === channelId);
}
