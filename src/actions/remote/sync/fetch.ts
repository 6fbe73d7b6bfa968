import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {noteCounted} from '@/actions/local/counted_posts';
import {fetchMyChannelsForTeam} from '@/actions/remote/channel';
import {fetchMissingDirectChannelsInfo} from '@/actions/remote/channel_name';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {fetchMe} from '@/actions/remote/current_user';
import {fetchMyPreferences} from '@/actions/remote/preference';
import {fetchDataRetentionPolicy} from '@/actions/remote/retention';
import {fetchRoles} from '@/actions/remote/role';
import {fetchMyTeam, fetchMyTeams} from '@/actions/remote/team';
import {keepReadChannels, reportReadChannels} from '@/actions/remote/unreported_reads';
import {forgetEventsOf, isOvertaken, newestSync} from '@/actions/turns';
import {untilCopied} from '@/actions/until_copied';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {socketClients} from '@/client/websocket/registry';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getIsCRTEnabled, processIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getIsDataRetentionEnabled} from '@/database/queries/config';
import {isActiveServer} from '@/database/queries/servers';
import {getLastFullSync} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import type {Model} from '@/database/records/model';
import {preciseNow} from '@/platform/time';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {isRefusal} from '@/utils/errors';
import {logDebug} from '@/utils/log';

import {handleAutotranslationChanges} from './autotranslation';
import {type ChannelData, joinedTeams, onlyTeam, type SyncData} from './data';
import {entryInitialChannelId, entryInitialTeamId, type TeamAndChannel} from './landing';
import {prepareEntryModels} from './models';
import {truncateCrtRelatedTables} from './truncate';

export type SyncResult = SyncData & {
  /** Prepared and not yet written. */
  models: Model[];
  initialTeamId: string;
  /** May also be the screen of the followed threads or of the drafts. */
  initialChannelId: string;
};

/** About as many as the list shows. Each costs a request, so the others get their names later. */
const CONVERSATIONS_NAMED_AT_ONCE = 20;

const NO_CHANNELS: ChannelData = {channels: [], memberships: [], categories: []};

/** Fetches what the first screen needs: settings, user, teams, and the channels of the team that the user lands in. */
export async function entry(
  serverUrl: string,
  current: TeamAndChannel,
  since = 0,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<SyncResult>> {
  const options = {logText: `entryRest ${groupLabel}`};
  return localAction(
    'entry',
    serverUrl,
    async ({database}) => {
      const result = await entryRest(serverUrl, current, since || (await getLastFullSync(database)), groupLabel);
      if (await getIsDataRetentionEnabled(database)) {
        startDetached(fetchDataRetentionPolicy(serverUrl, groupLabel), 'Fetching the retention policy');
      }
      return result;
    },
    options,
  );
}

async function entryRest(serverUrl: string, current: TeamAndChannel, since: number, groupLabel?: RequestGroupLabel) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const beganAt = preciseNow();
  const {config, preferences, isCRTEnabled, wasReset} = await fetchSettings(serverUrl, beganAt, groupLabel);
  const collapsedAtFirst = await getIsCRTEnabled(database);
  const [teams, me] = await Promise.all([
    fetchMyTeams(serverUrl, groupLabel),
    fetchMe(serverUrl, {fetchOnly: true, groupLabel}),
  ]);
  const teamData = orThrow(teams);
  const {user} = orThrow(me);
  if (joinedTeams(teamData).length === 0) {
    await confirmLossOfTeams(serverUrl);
  }
  const initialTeamId = entryInitialTeamId(current.teamId, {teamData, preferences, user}, config);

  const startsAnew = wasReset && (await isActiveServer(serverUrl));
  const channels = initialTeamId
    ? await fetchChannelData(serverUrl, initialTeamId, {since: startsAnew ? 0 : since, groupLabel})
    : NO_CHANNELS;
  const chData = 'error' in channels ? undefined : channels;
  if (since === 0 && chData) {
    // A new device has no roles either, and menus without them lack most of what the user may do.
    await Promise.all([
      nameLatestConversations(serverUrl, chData, groupLabel),
      fetchRoles(serverUrl, teamData.memberships, chData.memberships, user, {groupLabel}),
    ]);
  }
  const initialChannelId = await entryInitialChannelId(
    database,
    current,
    initialTeamId,
    user.locale,
    chData ?? NO_CHANNELS,
  );

  // Two synchronisations run at once where the line breaks: a new socket starts the second while the first still waits
  // for an answer. The first that ends is stored in any case, so that a bad line does not leave the device empty.
  if (isOvertaken(serverUrl, beganAt)) {
    throw new Error('A newer synchronisation has stored its answers already');
  }
  if (collapsedAtFirst !== (await getIsCRTEnabled(database))) {
    throw new Error('Collapsed threads were switched meanwhile, which begins another synchronisation');
  }
  if (chData) {
    // If this answer lacks the channels, those of an older synchronisation are still worth storing.
    newestSync.get(serverUrl).beganAt = beganAt;
    noteCounted(serverUrl, chData.channels);
  }

  const data = {teamData, chData, preferences, user, isCRTEnabled};
  const startedAt = Date.now();
  orThrow(await handleAutotranslationChanges(serverUrl, data));
  // The other teams are stored later, each together with its channels.
  const storedTeams = initialTeamId ? onlyTeam(teamData, initialTeamId) : teamData;
  const models = await prepareEntryModels(operator, {...data, teamData: storedTeams});
  logDebug('Preparing the records of a synchronisation took', groupLabel, models.length, `${Date.now() - startedAt}ms`);
  return {...data, models, initialTeamId, initialChannelId};
}

/**
 * Throws unless the server refuses each stored team by itself. Only then may an empty list of teams delete them all.
 */
async function confirmLossOfTeams(serverUrl: string) {
  for (const id of await queryMyTeams(getServerDatabaseAndOperator(serverUrl).database).fetchIds()) {
    const asked = await fetchMyTeam(serverUrl, id, {fetchOnly: true});
    if ('error' in asked ? !isRefusal(asked.error) : joinedTeams(asked).length > 0) {
      throw new Error('The server listed no team by mistake');
    }
  }
}

/** Stores nothing. */
export async function fetchChannelData(
  serverUrl: string,
  teamId: string,
  options: {since: number; groupLabel?: RequestGroupLabel},
): Promise<ActionResult<ChannelData>> {
  await socketClients.get(serverUrl)?.waitForFirstConnection();
  const askedAt = preciseNow();
  const answer = await fetchMyChannelsForTeam(serverUrl, teamId, options);
  if ('error' in answer) {
    return answer;
  }
  // A report that fails holds nothing up: it is repeated once the answers are stored.
  const reportedIds: string[] = await reportReadChannels(serverUrl, answer).catch(() => []);
  // The reports come back as events, which the next answer contains, or a later one.
  forgetEventsOf(serverUrl, reportedIds);
  // A new time of the last view shows that an answer knows of the report. Where nothing was unread, the server may
  // leave the time as it was.
  const unread = answer.memberships.filter(
    ({channel_id, msg_count}) =>
      reportedIds.includes(channel_id) &&
      answer.channels.some(({id, total_msg_count}) => id === channel_id && total_msg_count > msg_count),
  );
  const isOld = ({memberships}: ChannelData) =>
    unread.some(({channel_id, last_viewed_at}) =>
      memberships.some((member) => member.channel_id === channel_id && member.last_viewed_at === last_viewed_at),
    );
  const newest =
    reportedIds.length > 0 || isOvertaken(serverUrl, askedAt)
      ? await untilCopied(
          () => fetchMyChannelsForTeam(serverUrl, teamId, options),
          (next) => !('error' in next) && isOld(next),
        )
      : answer;
  return 'error' in newest ? newest : keepReadChannels(serverUrl, newest);
}

/** The server sends conversations without their names. On a new device, none are stored either. */
function nameLatestConversations(serverUrl: string, {channels}: ChannelData, groupLabel?: RequestGroupLabel) {
  const latest = channels
    .filter(isDMorGM)
    .sort((one, other) => other.last_post_at - one.last_post_at)
    .slice(0, CONVERSATIONS_NAMED_AT_ONCE);
  return fetchMissingDirectChannelsInfo(serverUrl, latest, {fetchOnly: true, groupLabel});
}

async function fetchSettings(serverUrl: string, beganAt: number, groupLabel?: RequestGroupLabel) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const wasCRTEnabled = await getIsCRTEnabled(database);
  const [fetchedSettings, fetchedPreferences] = await Promise.all([
    fetchConfigAndLicense(serverUrl, {groupLabel}),
    fetchMyPreferences(serverUrl, groupLabel),
  ]);
  const {config} = orThrow(fetchedSettings);
  const {CollapsedThreads, FeatureFlagCollapsedThreads, Version} = config;
  // The configuration is stored by now, so the next run sees no change: this one must react, even without preferences.
  const isCRTEnabled =
    'error' in fetchedPreferences
      ? await getIsCRTEnabled(database)
      : processIsCRTEnabled(fetchedPreferences.preferences, CollapsedThreads, FeatureFlagCollapsedThreads, Version);

  // Compares the modes in force: an administrator may overrule the user's preference, or change the mode for everybody.
  const wasReset = isCRTEnabled !== wasCRTEnabled;
  if (wasReset) {
    // The reset also deletes what a newer synchronisation has stored. An older one may store nothing more: its counts
    // are of the other mode.
    newestSync.get(serverUrl).beganAt = beganAt;
    if ('error' in (await truncateCrtRelatedTables(serverUrl))) {
      throw new Error(`Resetting CRT on ${serverUrl} failed`);
    }
  }
  const {preferences} = orThrow(fetchedPreferences);
  return {config, preferences, isCRTEnabled, wasReset};
}
