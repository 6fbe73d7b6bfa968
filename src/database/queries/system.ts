import {distinctUntilChanged, type Observable, of, switchMap} from 'rxjs';

import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {PUSH_PROXY_STATUS_UNKNOWN} from '@/constants/push_proxy';
import type {Database} from '@/database/records/database';

import {
  getSystemText,
  getSystemValue,
  observeSystemText,
  observeSystemValue,
  type SessionExpiration,
} from './system_value';

const KEY = SYSTEM_IDENTIFIERS;

// Where the user is

export const getCurrentUserId = (database: Database) => getSystemText(database, KEY.CURRENT_USER_ID);
export const getCurrentTeamId = (database: Database) => getSystemText(database, KEY.CURRENT_TEAM_ID);
export const getCurrentChannelId = (database: Database) => getSystemText(database, KEY.CURRENT_CHANNEL_ID);
const getLastUnreadChannelId = (database: Database) => getSystemText(database, KEY.LAST_UNREAD_CHANNEL_ID);

export const observeCurrentUserId = (database: Database) => observeSystemText(database, KEY.CURRENT_USER_ID);
export const observeCurrentTeamId = (database: Database) => observeSystemText(database, KEY.CURRENT_TEAM_ID);
export const observeCurrentChannelId = (database: Database) => observeSystemText(database, KEY.CURRENT_CHANNEL_ID);

/** The channel that the list of unread channels keeps showing while the user reads it. */
export function observeLastUnreadChannelId(database: Database): Observable<string> {
  return observeSystemText(database, KEY.LAST_UNREAD_CHANNEL_ID).pipe(
    switchMap((channelId) => (channelId ? of(channelId) : observeCurrentChannelId(database))),
    distinctUntilChanged(),
  );
}

export async function getCommonSystemValues(database: Database) {
  const [currentChannelId, currentTeamId, currentUserId, lastUnreadChannelId] = await Promise.all([
    getCurrentChannelId(database),
    getCurrentTeamId(database),
    getCurrentUserId(database),
    getLastUnreadChannelId(database),
  ]);
  return {currentChannelId, currentTeamId, currentUserId, lastUnreadChannelId};
}

// What the user has done lately

export const getTeamHistory = async (database: Database) => (await getSystemValue(database, KEY.TEAM_HISTORY)) ?? [];

export async function getRecentReactions(database: Database) {
  return (await getSystemValue(database, KEY.RECENT_REACTIONS)) ?? [];
}

export async function getRecentCustomStatuses(database: Database) {
  return (await getSystemValue(database, KEY.RECENT_CUSTOM_STATUS)) ?? [];
}

export async function getExpandedLinks(database: Database) {
  return (await getSystemValue(database, KEY.EXPANDED_LINKS)) || {};
}

export const observeRecentReactions = (database: Database) => observeSystemValue(database, KEY.RECENT_REACTIONS, []);
export const observeRecentMentions = (database: Database) => observeSystemValue(database, KEY.RECENT_MENTIONS, []);
export const observeExpandedLinks = (database: Database) => observeSystemValue(database, KEY.EXPANDED_LINKS, {});
export const observeOnlyUnreads = (database: Database) => observeSystemValue(database, KEY.ONLY_UNREADS, false);

export function observeRecentCustomStatus(database: Database) {
  return observeSystemValue(database, KEY.RECENT_CUSTOM_STATUS, []);
}

export function observeGlobalThreadsTab(database: Database) {
  return observeSystemValue(database, KEY.GLOBAL_THREADS_TAB, 'all');
}

export function observeLastDismissedAnnouncement(database: Database) {
  return observeSystemText(database, KEY.LAST_DISMISSED_BANNER);
}

// The line to the server

export async function getLastFullSync(database: Database): Promise<number> {
  return Number(await getSystemValue(database, KEY.WEBSOCKET)) || 0;
}

export async function getClaimedScheduledPosts(database: Database) {
  return (await getSystemValue(database, KEY.CLAIMED_SCHEDULED_POSTS)) ?? [];
}

export const getDraftsInDoubt = async (database: Database) =>
  (await getSystemValue(database, KEY.DRAFTS_IN_DOUBT)) ?? [];

export const getGivenUpPosts = async (database: Database) => (await getSystemValue(database, KEY.GIVEN_UP_POSTS)) ?? [];

export const getRunningCommands = async (database: Database) =>
  (await getSystemValue(database, KEY.RUNNING_COMMANDS)) ?? [];

export const getUnreportedReads = async (database: Database) =>
  (await getSystemValue(database, KEY.UNREPORTED_READS)) ?? [];

export const getPushVerificationStatus = (database: Database) => getSystemText(database, KEY.PUSH_VERIFICATION_STATUS);

export function observePushVerificationStatus(database: Database) {
  return observeSystemText(database, KEY.PUSH_VERIFICATION_STATUS, PUSH_PROXY_STATUS_UNKNOWN);
}

export async function getExpiredSession(database: Database): Promise<Partial<SessionExpiration> | undefined> {
  const session = await getSystemValue(database, KEY.SESSION_EXPIRATION);
  return session === '' ? {} : session;
}

export const getLicense = (database: Database) => getSystemValue(database, KEY.LICENSE);

// What may be kept, and how long. Here "no value" differs from 0.

export const getDisconnectedSince = (database: Database) => getSystemValue(database, KEY.DISCONNECTED_SINCE);
export const getOfflineSince = (database: Database) => getSystemValue(database, KEY.OFFLINE_SINCE);
export const getLastSeenTime = (database: Database) => getSystemValue(database, KEY.LAST_SEEN_TIME);

export function getGlobalDataRetentionPolicy(database: Database) {
  return getSystemValue(database, KEY.DATA_RETENTION_POLICIES);
}

export function getGranularDataRetentionPolicies(database: Database) {
  return getSystemValue(database, KEY.GRANULAR_DATA_RETENTION_POLICIES);
}

export function getLastGlobalDataRetentionRun(database: Database) {
  return getSystemValue(database, KEY.LAST_DATA_RETENTION_RUN);
}
