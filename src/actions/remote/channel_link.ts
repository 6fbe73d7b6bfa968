import type {IntlShape} from 'react-intl';

import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {DeepLink} from '@/constants/deep_links';
import {General} from '@/constants/general';
import {getChannelById, getChannelByName, getMyChannel} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById, getTeamById, getTeamByName} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {openAnswer} from '@/managers/choice';
import {privateChannelJoinPrompt} from '@/managers/navigation/join_prompt';
import {tellingFailure} from '@/managers/snack_bar';
import {isArchived} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {isPassingFailure} from '@/utils/errors';
import {logDebug, logInfo} from '@/utils/log';

import {fetchChannelById, fetchChannelByName} from './channel';
import {joinChannel} from './channel_join';
import {switchToChannelById} from './channel_switch';
import {fetchTeamById, fetchTeamByName} from './team';
import {joinLinkedTeam} from './team_member';
import {removeCurrentUserFromTeam} from './team_switch';

/** A team or channel, by its id or else by its name. */
type LinkTarget = {id?: string; name?: string};

/** Opens a linked channel, and joins it and its team if necessary. If that fails, leaves the joined team again. */
export async function joinIfNeededAndSwitchToChannel(
  serverUrl: string,
  channel: LinkTarget,
  team: LinkTarget,
  onError: (intl: IntlShape) => void,
  intl: IntlShape,
): Promise<ActionResult> {
  const result = await openAnswer(
    (isWanted) => joinIfNeeded(serverUrl, channel, team, intl, isWanted),
    ({channelId, teamId}) => switchToChannelById(serverUrl, channelId, {teamId}),
  );
  if ('error' in result && isPassingFailure(result.error)) {
    // That the server does not answer says nothing of the channel.
    return tellingFailure(result);
  }
  if ('error' in result) {
    onError(intl);
  }
  return result;
}

async function joinIfNeeded(
  serverUrl: string,
  channel: LinkTarget,
  team: LinkTarget,
  intl: IntlShape,
  isWanted: () => boolean,
) {
  let joinedTeamId: string | undefined;
  const result = await localAction(
    'joinIfNeededAndSwitchToChannel',
    serverUrl,
    async ({database}) => {
      let teamId = await findMyTeamId(database, team);
      if (teamId === undefined) {
        ({teamId, joinedTeamId} = await joinTeam(serverUrl, team));
      }
      const channelId =
        (await findMyChannelId(database, teamId, channel)) ??
        (await joinLinkedChannel(serverUrl, teamId, channel, intl, isWanted));
      return {channelId, teamId};
    },
    {log: logDebug},
  );
  if ('error' in result && joinedTeamId) {
    startDetached(removeCurrentUserFromTeam(serverUrl, joinedTeamId), 'Leaving the team again');
  }
  return result;
}

async function findMyTeamId(database: Database, {id, name = ''}: LinkTarget): Promise<string | undefined> {
  if (name === DeepLink.Redirect) {
    return getCurrentTeamId(database);
  }
  const team = await (id ? getTeamById(database, id) : getTeamByName(database, name));
  return team && (await getMyTeamById(database, team.id))?.id;
}

async function joinTeam(serverUrl: string, {id, name = ''}: LinkTarget) {
  const {team} = orThrow(await (id ? fetchTeamById(serverUrl, id) : fetchTeamByName(serverUrl, name)));
  if (team.delete_at) {
    throw new Error('The team is archived');
  }
  const {isNewcomer} = orThrow(await joinLinkedTeam(serverUrl, team.id));
  return {teamId: team.id, joinedTeamId: isNewcomer ? team.id : undefined};
}

async function findMyChannelId(database: Database, teamId: string, {id, name = ''}: LinkTarget) {
  const channel = await (id ? getChannelById(database, id) : getChannelByName(database, teamId, name));
  return channel && (await getMyChannel(database, channel.id))?.id;
}

async function joinLinkedChannel(
  serverUrl: string,
  teamId: string,
  {id, name = ''}: LinkTarget,
  intl: IntlShape,
  isWanted: () => boolean,
): Promise<string> {
  const {channel} = orThrow(await (id ? fetchChannelById(serverUrl, id) : fetchChannelByName(serverUrl, teamId, name)));
  // An archived channel opens only for its members, so there is nothing to ask.
  const mustAsk = channel.type === General.PRIVATE_CHANNEL && !isArchived(channel);
  if (mustAsk && !(isWanted() && (await privateChannelJoinPrompt(channel.display_name, intl)).join)) {
    throw new Error('Refused to join Private channel');
  }
  logInfo('joining channel', channel.id, 'type', channel.type);
  orThrow(await joinChannel(serverUrl, teamId, id, name));
  return channel.id;
}
