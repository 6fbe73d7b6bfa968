import {type ActionResult, localAction} from '@/actions/frame';
import {fetchMissingDirectChannelsInfo} from '@/actions/remote/channel_name';
import {autoUpdateTimezone} from '@/actions/remote/current_user';
import {fetchGroupsForMember} from '@/actions/remote/group';
import {fetchPostsForUnreadChannels} from '@/actions/remote/posts_of_channels';
import {fetchRoles} from '@/actions/remote/role';
import {fetchScheduledPosts} from '@/actions/remote/scheduled_post';
import {updateCanJoinTeams} from '@/actions/remote/team';
import {fetchTeamsThreads, syncTeamThreads} from '@/actions/remote/thread_sync';
import {updateAllUsersSince} from '@/actions/remote/user';
import {inTurnOf, NO_CHANNEL} from '@/actions/turns';
import {repeatSettingsSince} from '@/actions/websocket/handler';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {LOOKUPS_AT_ONCE} from '@/constants/network';
import {Preferences} from '@/constants/preference';
import {isReadingChannel} from '@/managers/reading';
import type {RawTeam} from '@/types/team';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {isErrorWithStatusCode, isPassingFailure} from '@/utils/errors';
import {DEFAULT_LOCALE} from '@/utils/locale';
import {delay, fewAtOnce} from '@/utils/promises';
import {sortTeamsByUserPreference} from '@/utils/team';
import {awaitsOtherTeamsOf} from '@/utils/team_loading';

import {refetchCrossedChannels} from './crossed_events';
import {type ChannelData, type SyncData, joinedTeams, onlyTeam} from './data';
import {processEntryModelsForDeletion, type StoredIds} from './deletion';
import {fetchChannelData} from './fetch';
import {processEntryModels} from './models';

type DeferredSync = SyncData & {
  initialTeamId: string;
  since: number;
  startedAt: number;
  storedBefore: StoredIds;
  groupLabel?: RequestGroupLabel;
};

/** By team id; nothing for a team whose channels could not be fetched or stored. */
type ChannelsByTeam = Map<string, ChannelData | undefined>;

/**
 * Fetches, on a later turn, all that the first screen does not need. Resolves to a failure only if channels or threads
 * are missing and another try may help.
 */
export function deferredAppEntryActions(serverUrl: string, sync: DeferredSync): Promise<ActionResult> {
  const awaitsOtherTeams = awaitsOtherTeamsOf(serverUrl);
  awaitsOtherTeams.set(joinedTeams(sync.teamData).length > 1);
  startDetached(autoUpdateTimezone(serverUrl, sync.groupLabel), 'Updating the time zone');
  return localAction('deferredAppEntryActions', serverUrl, async () => {
    await delay(0);
    const results = await restDeferredAppEntryActions(serverUrl, sync);
    return results.find((result) => 'error' in result && !isTurnedDown(result.error)) ?? {};
  }).finally(() => awaitsOtherTeams.set(false));
}

/** The server finds the request itself wrong, so repeating it with all the others would change nothing. */
function isTurnedDown(error: unknown): boolean {
  return isErrorWithStatusCode(error) && !isPassingFailure(error);
}

async function restDeferredAppEntryActions(serverUrl: string, sync: DeferredSync): Promise<ActionResult[]> {
  const {chData, initialTeamId, since, teamData} = sync;
  const groupLabel = deferredLabel(sync);
  const conversations = chData?.channels.filter(isDMorGM) ?? [];
  startDetached(
    Promise.all([
      conversations.length > 0 && fetchMissingDirectChannelsInfo(serverUrl, conversations, {groupLabel}),
      updateAllUsersSince(serverUrl, since, groupLabel),
      updateCanJoinTeams(serverUrl),
    ]),
    'Fetching the people',
  );

  const otherTeams = sortTeamsByPreferences(sync).filter(({id}) => id !== initialTeamId);
  const channelsByTeam: ChannelsByTeam = new Map([[initialTeamId, chData]]);
  const results: ActionResult[] = [];
  for (const {id} of otherTeams) {
    const fetched = await fetchChannelData(serverUrl, id, {since, groupLabel});
    const ofTeam = 'error' in fetched ? undefined : fetched;
    // The counts depend on whether threads are collapsed, which may have changed since the run began.
    const stored = await processEntryModels(serverUrl, {
      teamData: onlyTeam(teamData, id),
      chData: ofTeam && withoutOpenChannel(serverUrl, ofTeam),
    });
    channelsByTeam.set(id, 'error' in stored ? undefined : ofTeam);
    results.push(fetched, stored);
  }
  return [...results, ...(await processFinalInitializationTasks(serverUrl, sync, otherTeams, channelsByTeam))];
}

/** The user may have opened the channel after the server wrote this answer, which would make it unread again. */
function withoutOpenChannel(serverUrl: string, {memberships, ...others}: ChannelData): ChannelData {
  return {...others, memberships: memberships.filter(({channel_id}) => !isReadingChannel(serverUrl, channel_id))};
}

async function processFinalInitializationTasks(
  serverUrl: string,
  sync: DeferredSync,
  otherTeams: RawTeam[],
  channelsByTeam: ChannelsByTeam,
): Promise<ActionResult[]> {
  const results: ActionResult[] = [];
  const {teamData, user, initialTeamId, since, storedBefore, isCRTEnabled} = sync;
  const groupLabel = deferredLabel(sync);
  const chData = combineChannelsData(channelsByTeam);
  // Conversations that have begun since the first answer are only in the later ones, and have no names either.
  const known = new Set(sync.chData?.channels.map(({id}) => id));
  const newConversations = chData.channels.filter((channel) => isDMorGM(channel) && !known.has(channel.id));
  startDetached(fetchMissingDirectChannelsInfo(serverUrl, newConversations, {groupLabel}), 'Naming the conversations');
  const failedTeamIds = [...channelsByTeam.keys()].filter((id) => !channelsByTeam.get(id));
  startDetached(
    fetchRoles(serverUrl, teamData.memberships, chData.memberships, user, {force: true, groupLabel: sync.groupLabel}),
    'Fetching the roles',
  );
  // If this fails, the next synchronisation finds the same rows to delete.
  await processEntryModelsForDeletion(serverUrl, {storedBefore, teamData, chData, failedTeamIds});
  startDetached(repeatSettingsSince(serverUrl, sync.startedAt), 'Repeating what was set meanwhile');
  const recounting = refetchCrossedChannels(serverUrl, sync.startedAt);
  startDetached(recounting, 'Fetching the channels that changed meanwhile');

  if (initialTeamId) {
    if (isCRTEnabled) {
      results.push(await syncTeamThreads(serverUrl, initialTeamId, {groupLabel}));
    }
    const teams = [...onlyTeam(teamData, initialTeamId).teams, ...otherTeams];
    startDetached(
      fetchPostsForUnreadChannels(serverUrl, teams, chData.channels, chData.memberships, {isCRTEnabled, groupLabel}),
      'Fetching the unread posts',
    );
  }
  const threads = isCRTEnabled ? fetchTeamsThreads(serverUrl, otherTeams, groupLabel) : undefined;
  // In turn with the events of groups, which the older answer would undo.
  await inTurnOf(serverUrl, [NO_CHANNEL], () => fetchGroupsForMember(serverUrl, user.id, groupLabel));
  // The first synchronisation has fetched the scheduled posts already: see `fetchShortcuts`.
  if (initialTeamId && since) {
    await fetchScheduledPosts(serverUrl, initialTeamId, {
      includeDirectChannelPosts: true,
      groupLabel: sync.groupLabel,
    });
  }
  startDetached(
    fewAtOnce(otherTeams, LOOKUPS_AT_ONCE, ({id}) => fetchScheduledPosts(serverUrl, id, {groupLabel})),
    "Fetching the other teams' scheduled posts",
  );
  const ofThreads = (await threads) ?? {};
  // A recount that fails asks for another synchronisation. If this one ended before that, the pauses would not grow.
  await Promise.allSettled([recounting]);
  return [...results, ofThreads];
}

function deferredLabel({groupLabel}: DeferredSync) {
  return groupLabel && `${groupLabel} Deferred`;
}

function sortTeamsByPreferences({teamData, preferences}: SyncData): RawTeam[] {
  const order = preferences.find(({category}) => category === Preferences.CATEGORIES.TEAMS_ORDER);
  return sortTeamsByUserPreference(joinedTeams(teamData), DEFAULT_LOCALE, order?.value);
}

/** Direct and group conversations are part of each team's answer. The latest answer counts. */
function combineChannelsData(channelsByTeam: ChannelsByTeam): ChannelData {
  const answers = [...channelsByTeam.values()];
  const channels = answers.flatMap((answer) => answer?.channels ?? []);
  const memberships = answers.flatMap((answer) => answer?.memberships ?? []);
  return {
    channels: [...new Map(channels.map((channel) => [channel.id, channel])).values()],
    memberships: [...new Map(memberships.map((membership) => [membership.channel_id, membership])).values()],
  };
}
