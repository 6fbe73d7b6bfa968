// A socket brings only the events that happen while it is open. These functions fetch what happened before.

import {type ActionResult, orThrow} from '@/actions/frame';
import {saveTexts} from '@/actions/local/draft_text';
import {removeReadNotifications} from '@/actions/local/notification';
import {dataRetentionCleanup} from '@/actions/local/retention';
import {setLastFullSync} from '@/actions/local/system';
import {fetchClassificationBanner} from '@/actions/remote/classification';
import {readsFromCopies} from '@/actions/remote/copies';
import {autoUpdateTimezone, refetchCurrentUser} from '@/actions/remote/current_user';
import {forgetUnknownEmojis} from '@/actions/remote/custom_emoji';
import {fetchGivenUpPosts} from '@/actions/remote/given_up_posts';
import {forgetNobodysNames} from '@/actions/remote/post_authors';
import {openAllUnreadChannels} from '@/actions/remote/preference';
import {fetchScheduledPosts} from '@/actions/remote/scheduled_post';
import {hasUnreportedReads, reportReadChannels} from '@/actions/remote/unreported_reads';
import {ADMINISTRATION, hasEventSince} from '@/actions/turns';
import {LONGEST_LAG_MS} from '@/actions/until_copied';
import {repeatSettingsSince, resumeEvents} from '@/actions/websocket/handler';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {socketClients} from '@/client/websocket/registry';
import {openDatabases, type ServerDatabase} from '@/database/manager/open_databases';
import {getCurrentUserId, getLastFullSync} from '@/database/queries/system';
import {SessionAttributesManager} from '@/managers/session_attributes';
import {noteEverythingStored, noteSyncBegins, synchroniseAgain, synchroniseOnceMore} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import {handleAgentsReconnect} from '@/plugins/agents/reconnect';
import {refreshAppBindings} from '@/plugins/apps/bindings';
import {handleCallsReconnect} from '@/plugins/calls/reconnect';
import {unfollowAllRuns} from '@/plugins/tactoras/followed';
import {handleTactoraReconnect} from '@/plugins/tactoras/reconnect';
import {startDetached} from '@/utils/detached';
import {logDebug, logInfo} from '@/utils/log';
import {withTimeLimit} from '@/utils/promises';
import {toServerTime} from '@/utils/server_time';
import {whileTeamLoads} from '@/utils/team_loading';

import {handleEntryAfterLoadNavigation} from './after_load';
import {refetchCrossedPreferences} from './crossed_events';
import {deferredAppEntryActions} from './deferred';
import {getStoredIds} from './deletion';
import {setExtraSessionProps} from './device_session';
import {entry} from './fetch';
import {getCurrentTeamAndChannel} from './landing';
import {catchUpOpenPosts} from './open_posts';

const LONGEST_WAIT_MS = 500;

/** Resolves to nothing once the server's data is stored, else to the failure. */
export function handleFirstConnect(serverUrl: string, groupLabel?: RequestGroupLabel): Promise<unknown> {
  startDetached(autoUpdateTimezone(serverUrl, groupLabel), 'Updating the time zone');
  return handleReconnect(serverUrl, groupLabel);
}

/** Resolves to nothing once the server's data is stored, else to the failure. */
export async function handleReconnect(serverUrl: string, groupLabel = 'WebSocket Reconnect'): Promise<unknown> {
  const server = openDatabases.serverDatabases.get(serverUrl);
  if (!server || !openDatabases.appDatabase) {
    return new Error(`cannot find ${server ? 'app' : 'server'} database`);
  }
  startDetached(setExtraSessionProps(serverUrl, groupLabel), 'Registering the device');
  noteSyncBegins(serverUrl);
  resumeEvents(serverUrl);
  unfollowAllRuns(serverUrl);
  forgetUnknownEmojis(serverUrl);
  forgetNobodysNames(serverUrl);
  try {
    await SessionAttributesManager.refreshManifest(serverUrl);
    await whileTeamLoads(serverUrl, () => doReconnect(serverUrl, server, groupLabel));
    return undefined;
  } catch (error) {
    logDebug('The synchronisation failed', groupLabel, error);
    return error;
  }
}

/** For a socket that has opened without a synchronisation. Resolves to the reason if one is needed after all. */
export async function handleResumption(serverUrl: string): Promise<unknown> {
  const failure = await catchUpOpenPosts(serverUrl);
  return (
    failure ?? ((await hasUnreportedReads(serverUrl)) ? new Error('The server has to hear what was read') : undefined)
  );
}

async function doReconnect(serverUrl: string, {database, operator}: ServerDatabase, groupLabel: RequestGroupLabel) {
  // What changes on the server during this run is fetched again by the next one.
  const startDate = Date.now();
  const startedAt = preciseNow();
  // A database that was wiped or repaired, or that lives in memory, does not know its user.
  if (!(await getCurrentUserId(database))) {
    orThrow(await refetchCurrentUser(serverUrl));
  }
  const [lastSync, place, storedBefore] = await Promise.all([
    getLastFullSync(database),
    getCurrentTeamAndChannel(database),
    getStoredIds(database),
  ]);
  // The last answers may have lacked what had just happened.
  const since = Math.max(0, lastSync - LONGEST_LAG_MS);
  const fetched = orThrow(await entry(serverUrl, place, since, groupLabel));
  const writingAt = Date.now();
  await operator.batchRecords(fetched.models, 'doReconnect');
  // What was typed on a full device waits for room, and now there is some.
  startDetached(saveTexts(serverUrl), 'Saving the drafts');
  logInfo('WEBSOCKET RECONNECT MODELS BATCHING TOOK', `${Date.now() - writingAt}ms`);
  // Only now that all is stored: the channel to open may be one that the user has joined during the gap.
  await handleEntryAfterLoadNavigation(serverUrl, place, fetched);
  startDetached(repeatSettingsSince(serverUrl, startedAt), 'Repeating what was set meanwhile');
  startDetached(refetchCrossedPreferences(serverUrl, startedAt), 'Fetching the preferences that changed meanwhile');

  const [failure] = await Promise.all([
    catchUpOpenPosts(serverUrl, groupLabel),
    since ? undefined : fetchShortcuts(serverUrl, fetched.initialTeamId, groupLabel),
  ]);
  startDetached(fetchClassificationBanner(serverUrl, {force: true}), 'Fetching the classification');
  startDetached(catchUpPlugins(serverUrl, groupLabel), "The plugins' catch-up");
  const rest = deferredAppEntryActions(serverUrl, {...fetched, since, startedAt, storedBefore, groupLabel});
  if (failure || !fetched.chData) {
    // What has arrived stays stored. After a failure the run is repeated: nothing else would fetch the rest.
    throw failure ?? new Error('The channels could not be fetched');
  }
  // Reports once more: the server may not have taken all, and the user may have left a channel that was open before.
  await reportReadChannels(serverUrl, fetched.chData);
  const knownUntil = toServerTime(serverUrl, startDate);
  await setLastFullSync(operator, knownUntil);
  startDetached(followRest(serverUrl, rest, {startedAt, knownUntil}), 'Following the deferred requests');
  startDetached(tidyUp(serverUrl, groupLabel), 'Tidying up');
}

async function followRest(
  serverUrl: string,
  rest: Promise<ActionResult>,
  {startedAt, knownUntil}: {startedAt: number; knownUntil: number},
) {
  const result = await rest;
  if ('error' in result || hasEventSince(serverUrl, ADMINISTRATION, startedAt - LONGEST_LAG_MS)) {
    synchroniseAgain(serverUrl);
  } else if (
    startedAt < (socketClients.get(serverUrl)?.gapEndedAt ?? -Infinity) + LONGEST_LAG_MS &&
    (await readsFromCopies(serverUrl, {ifUnknown: true}))
  ) {
    // What happened right before the end of a gap has come in no event, and these answers may lack it, too.
    synchroniseOnceMore(serverUrl);
  }
  if (!('error' in result)) {
    noteEverythingStored(serverUrl, startedAt);
    await removeReadNotifications(serverUrl, knownUntil);
  }
}

/**
 * Fetches what adds rows above the channels. On a new device this comes before they show, or it would push them down.
 */
async function fetchShortcuts(serverUrl: string, teamId: string, groupLabel: RequestGroupLabel) {
  const fetching = Promise.all([
    handleTactoraReconnect(serverUrl),
    handleAgentsReconnect(serverUrl),
    teamId && fetchScheduledPosts(serverUrl, teamId, {includeDirectChannelPosts: true, groupLabel}),
  ]);
  await withTimeLimit(fetching, LONGEST_WAIT_MS).catch((error) => logDebug('The shortcuts come later', error));
}

function catchUpPlugins(serverUrl: string, groupLabel: RequestGroupLabel) {
  return Promise.all([
    handleTactoraReconnect(serverUrl),
    handleAgentsReconnect(serverUrl),
    handleCallsReconnect(serverUrl, groupLabel),
    refreshAppBindings(serverUrl, groupLabel),
  ]);
}

function tidyUp(serverUrl: string, groupLabel: RequestGroupLabel) {
  return Promise.all([
    openAllUnreadChannels(serverUrl, groupLabel),
    dataRetentionCleanup(serverUrl),
    fetchGivenUpPosts(serverUrl),
  ]);
}
