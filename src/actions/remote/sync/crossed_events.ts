import {orThrow} from '@/actions/frame';
import {fetchJoinedChannel, loseChannel} from '@/actions/remote/channel_join';
import {readsFromCopies} from '@/actions/remote/copies';
import {fetchMyPreferences} from '@/actions/remote/preference';
import {
  channelsWithEventsSince,
  hasEventSince,
  inTurnOf,
  LONGEST_TURN_MS,
  NO_CHANNEL,
  PREFERENCES,
} from '@/actions/turns';
import {LONGEST_LAG_MS, untilCopied} from '@/actions/until_copied';
import {repeatSettingsSince} from '@/actions/websocket/handler';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getIsCRTEnabled, processIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getConfig} from '@/database/queries/config';
import {isReadingChannel} from '@/managers/reading';
import {orSynchronise, synchroniseAgain} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import {startDetached} from '@/utils/detached';
import {isPassingFailure, isRefusal} from '@/utils/errors';
import {perServer} from '@/utils/per_server';

/** The channels that will be fetched once their events so far have been handled. */
const planned = perServer(() => new Set<string>());

/**
 * While a synchronisation waits for its answer, events go on arriving. An older answer would undo them, and a newer one
 * would count them twice. So the channels with such events are fetched once more.
 */
export async function refetchCrossedChannels(serverUrl: string, startedAt: number): Promise<void> {
  for (const channelId of channelsWithEventsSince(serverUrl, startedAt - LONGEST_LAG_MS)) {
    await refetchInTurn(serverUrl, channelId);
  }
}

/**
 * Fetches the channel once more, while its further events wait. Where the server reads from copies that lag, this
 * begins when they should have what the latest event told, or after some seconds. The stored unread counts stay if the
 * answer is late, or if the user is reading the channel.
 */
export async function refetchInTurn(serverUrl: string, channelId: string): Promise<void> {
  const ids = planned.get(serverUrl);
  if (ids.has(channelId)) {
    return;
  }
  ids.add(channelId);
  await untilKnown(serverUrl, channelId);
  await inTurnOf(serverUrl, [channelId], async () => {
    ids.delete(channelId);
    const askedAt = preciseNow();
    const isLate = () => preciseNow() - askedAt >= LONGEST_TURN_MS;
    const keepsCounts = () => isReadingChannel(serverUrl, channelId) || isLate();
    const result = await fetchJoinedChannel(serverUrl, channelId, 'refetchInTurn', {keepsCounts, mayBeLost: true});
    startDetached(repeatSettingsSince(serverUrl, askedAt), 'Repeating what was set meanwhile');
    if ('error' in result && isRefusal(result.error)) {
      await loseChannel(serverUrl, channelId);
    } else if ('error' in result ? isPassingFailure(result.error) : isLate()) {
      synchroniseAgain(serverUrl);
    }
  });
}

/** For an event that brings a channel. The first answer may be too old to have its latest name or messages. */
export async function fetchNewChannel(...[serverUrl, channelId, ...options]: Parameters<typeof fetchJoinedChannel>) {
  const joined = orThrow(await fetchJoinedChannel(serverUrl, channelId, ...options));
  startDetached(refetchInTurn(serverUrl, channelId), 'Fetching a new channel once more');
  return joined;
}

/**
 * Fetches all preferences once more if any has changed since. Repeating their events instead would show again each
 * theme that the user has tried, and undo a switch of collapsed threads, which starts a synchronisation of its own.
 */
export async function refetchCrossedPreferences(serverUrl: string, startedAt: number): Promise<void> {
  await untilKnown(serverUrl, PREFERENCES);
  await inTurnOf(serverUrl, [NO_CHANNEL], async () => {
    if (!hasEventSince(serverUrl, PREFERENCES, startedAt - LONGEST_LAG_MS)) {
      return;
    }
    const {preferences} = await orSynchronise(serverUrl, async () => orThrow(await fetchMyPreferences(serverUrl)));
    const {database, operator} = getServerDatabaseAndOperator(serverUrl);
    const {CollapsedThreads, FeatureFlagCollapsedThreads, Version} = await getConfig(database);
    const isCRTEnabled = processIsCRTEnabled(preferences, CollapsedThreads, FeatureFlagCollapsedThreads, Version);
    if (isCRTEnabled === (await getIsCRTEnabled(database))) {
      await operator.handlePreferences({preferences, sync: true, prepareRecordsOnly: false});
    } else {
      // All that depends on collapsed threads has to be fetched anew, and only a synchronisation does that.
      synchroniseAgain(serverUrl);
    }
  });
}

/** Where the server reads from copies, waits some seconds at most until they should have what the latest event told. */
async function untilKnown(serverUrl: string, channelId: string): Promise<void> {
  if (await readsFromCopies(serverUrl)) {
    await untilCopied(async () => hasEventSince(serverUrl, channelId, preciseNow() - LONGEST_LAG_MS), Boolean);
  }
}
