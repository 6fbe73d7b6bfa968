import {General} from '@/constants/general';
import {Preferences} from '@/constants/preference';
import {isTeamScreen} from '@/constants/screens';
import {getCurrentChannelId, getCurrentTeamId} from '@/database/queries/system';
import {getTeamChannelHistory} from '@/database/queries/team_history';
import type {Database} from '@/database/records/database';
import type {ClientConfig} from '@/types/config';
import {isDefaultChannel, isDMorGM, sortChannelsByDisplayName} from '@/utils/channel';
import {DEFAULT_LOCALE} from '@/utils/locale';
import {getPreferenceValue} from '@/utils/preference';
import {selectDefaultTeam} from '@/utils/team';

import {type ChannelData, type SyncData, joinedTeams} from './data';

/** Where a user is in a server. Either may be empty. */
export type TeamAndChannel = {teamId: string; channelId: string};

export async function getCurrentTeamAndChannel(database: Database): Promise<TeamAndChannel> {
  const [teamId, channelId] = await Promise.all([getCurrentTeamId(database), getCurrentChannelId(database)]);
  return {teamId, channelId};
}

/** The wanted team while the user is in it, else their default one. Empty for a user without teams. */
export function entryInitialTeamId(
  wantedId: string,
  {teamData, preferences, user}: {user: {locale: string}} & Pick<SyncData, 'teamData' | 'preferences'>,
  config: ClientConfig,
): string {
  const teams = joinedTeams(teamData);
  if (teams.some(({id}) => id === wantedId)) {
    return wantedId;
  }
  const order = getPreferenceValue(preferences, Preferences.CATEGORIES.TEAMS_ORDER, '');
  return selectDefaultTeam(teams, user.locale || DEFAULT_LOCALE, order, config.ExperimentalPrimaryTeam)?.id ?? '';
}

/** The wanted channel, else the last one visited, else the team's default one, else its first public one. */
export async function entryInitialChannelId(
  database: Database,
  wanted: TeamAndChannel,
  initialTeamId: string,
  locale: string,
  {channels, memberships}: ChannelData,
): Promise<string> {
  const joinedIds = new Set(memberships.map((membership) => membership.channel_id));
  const joined = channels.filter(({id}) => joinedIds.has(id));
  const wantedChannel = joined.find(({id}) => id === wanted.channelId);
  if (wantedChannel && (initialTeamId === wanted.teamId || isDMorGM(wantedChannel))) {
    return wantedChannel.id;
  }

  const history = await getTeamChannelHistory(database, initialTeamId);
  const visitedId = history.find((id) => joinedIds.has(id) || isTeamScreen(id));
  if (visitedId) {
    return visitedId;
  }

  const ofTeam = joined.filter((channel) => channel.team_id === initialTeamId);
  const open = ofTeam.filter(({type}) => type === General.OPEN_CHANNEL);
  const channel =
    ofTeam.find(isDefaultChannel) ??
    open.sort((a, b) => sortChannelsByDisplayName(locale || DEFAULT_LOCALE, a, b)).at(0);
  return channel?.id ?? '';
}
