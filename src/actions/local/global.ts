import {GLOBAL_IDENTIFIERS} from '@/constants/database';
import {getAppDatabaseAndOperator} from '@/database/manager/open_databases';
import type {GlobalModel} from '@/database/models/app/global';
import {queryGlobalValue} from '@/database/queries/global';
import {getActiveServerUrl} from '@/database/queries/servers';
import {oneByOne} from '@/utils/in_order';
import {logError} from '@/utils/log';

type Stored = Promise<GlobalModel[] | {error: unknown}>;

/** Stores a value that belongs to the device rather than to a server. */
export async function storeGlobal(id: string, value: unknown): Stored {
  try {
    const {operator} = getAppDatabaseAndOperator();
    return await operator.handleGlobal({globals: [{id, value}], prepareRecordsOnly: false});
  } catch (error) {
    logError('storeGlobal', error);
    return {error};
  }
}

export function storeDeviceToken(token: string): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.DEVICE_TOKEN, token);
}

export function storeVoIPDeviceToken(token: string): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.VOIP_DEVICE_TOKEN, token);
}

export function storeOnboardingViewedValue(value = true): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.ONBOARDING, value);
}

export function storeDontAskForReview(): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.DONT_ASK_FOR_REVIEW, true);
}

export function storeLastAskForReview(): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.LAST_ASK_FOR_REVIEW, Date.now());
}

export function storeFirstLaunch(): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.FIRST_LAUNCH, Date.now());
}

export function storeLastViewedTeamIdAndServer(teamId: string): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_TEAM, {team_id: teamId});
}

export function storeLastViewedChannelIdAndServer(channelId: string): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_CHANNEL, {channel_id: channelId});
}

export function storeLastViewedThreadIdAndServer(threadId: string): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_THREAD, {thread_id: threadId});
}

export function removeLastViewedTeamIdAndServer(): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_TEAM, null);
}

export function removeLastViewedChannelIdAndServer(): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_CHANNEL, null);
}

export function removeLastViewedThreadIdAndServer(): Stored {
  return storeLastViewed(GLOBAL_IDENTIFIERS.LAST_VIEWED_THREAD, null);
}

/** Call this before a session ends. If the app is closed in the middle of that, its next start does the rest. */
export function noteSessionEnds(serverUrl: string, {removeServer = false} = {}): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.ENDING_SESSION + serverUrl, removeServer);
}

/** Takes back `noteSessionEnds`, when the session's end is complete or the session goes on after all. */
export async function forgetSessionEnds(serverUrl: string): Promise<void> {
  await queryGlobalValue(GLOBAL_IDENTIFIERS.ENDING_SESSION + serverUrl)?.destroyAllPermanently();
}

/** `serverKey` is `urlSafeBase64Encode` of the server's URL. */
export function storePushDisabledInServerAcknowledged(serverKey: string): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.PUSH_DISABLED_ACK + serverKey, true);
}

export function removePushDisabledInServerAcknowledged(serverKey: string): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.PUSH_DISABLED_ACK + serverKey, null);
}

export function storePushSigningKey(serverUrl: string, key: string): Stored {
  return storeGlobal(GLOBAL_IDENTIFIERS.PUSH_SIGNING_KEY + serverUrl, key);
}

/** Never fails: a public key that is left behind does no harm. */
export async function removePushSigningKey(serverUrl: string): Promise<Record<string, never>> {
  await queryGlobalValue(GLOBAL_IDENTIFIERS.PUSH_SIGNING_KEY + serverUrl)
    ?.destroyAllPermanently()
    .catch(() => undefined);
  return {};
}

const inTurn = oneByOne();

/**
 * Notes what was opened last, or with null that nothing is open. In order: storing first looks up the active server, so
 * a removal that follows at once would overtake it.
 */
function storeLastViewed(id: string, place: Record<string, string> | null): Stored {
  const store = async () => storeGlobal(id, place && {server_url: await getActiveServerUrl(), ...place});
  return inTurn(store).catch((error: unknown) => {
    logError('storeLastViewed', error);
    return {error};
  });
}
