import {map, type Observable} from 'rxjs';

import {QX_TABLES, type SystemIdentifier} from '@/constants/database';
import type {DraftModel} from '@/database/models/draft';
import type {Database} from '@/database/records/database';
import type {ClientLicense} from '@/types/config';
import type {GlobalRetentionPolicy, GranularRetentionPolicies} from '@/types/retention';
import type {RawScheduledPost} from '@/types/scheduled_post';
import type {UserCustomStatus} from '@/types/user';
import {safeParseJSON} from '@/utils/json';
import {select} from '@/utils/select';

import {findOrNothing} from './find';

const {SYSTEM} = QX_TABLES.SERVER;

/** A channel or thread that was read here, which the server does not know yet. */
export type UnreportedRead = {
  /** The id of the channel, or of the thread's first post. */
  id: string;
  /** The time of the newest post that could be read. */
  until: number;
  /** When it was read, by the server's clock. */
  at: number;
};

/** A scheduled post that the user wanted to send now, while it is not known whether the server has let it go. */
export type ClaimedScheduledPost = {
  id: string;
  channelId: string;
  rootId: string;
  scheduledAt: number;
  message: string;
  draft: Pick<DraftModel, 'files' | 'message' | 'metadata'>;
};

/** What was sent as a command and has no answer yet. */
export type RunningCommand = Pick<ClaimedScheduledPost, 'channelId' | 'draft' | 'id' | 'rootId'>;

/** A draft that was to be scheduled, while it is not known whether the server has done that. */
export type DraftInDoubt = {
  /** The content of the post, which serves as the id. */
  id: string;
  post: Partial<RawScheduledPost>;
  draft: ClaimedScheduledPost['draft'];
  draftId?: string;
  askedAt: number;
  /**
   * Whether the user has been told that it failed. If the text has left the draft since, they no longer want the post.
   */
  isTold?: boolean;
};

/** A message that the user has deleted as unsent, while it is not known whether it arrives. */
export type GivenUpPost = {
  /** The message's pending id. */
  id: string;
  channelId: string;
  rootId: string;
  at: number;
};

export type SessionExpiration = {id: string; notificationId: string; expiresAt: number};

/** What each row of the System table holds. The rows not named here hold a text: see `getSystemText`. */
export type SystemValues = {
  CLAIMED_SCHEDULED_POSTS: ClaimedScheduledPost[];
  /** When the server was last seen to read from copies of its database that lag, or 0 if it never was. */
  COPIES_SEEN_AT: number;
  DATA_RETENTION_POLICIES: GlobalRetentionPolicy;
  DISCONNECTED_SINCE: number;
  DRAFTS_IN_DOUBT: DraftInDoubt[];
  /** From a short link to where it leads. */
  EXPANDED_LINKS: Record<string, string>;
  GIVEN_UP_POSTS: GivenUpPost[];
  GLOBAL_THREADS_TAB: 'all' | 'unreads';
  GRANULAR_DATA_RETENTION_POLICIES: GranularRetentionPolicies;
  LAST_DATA_RETENTION_RUN: number;
  LAST_SEEN_TIME: number;
  LAST_SERVER_VERSION_CHECK: number;
  LICENSE: ClientLicense;
  OFFLINE_SINCE: number;
  ONLY_UNREADS: boolean;
  /** Up to when the changes of all stored users have been fetched. */
  PEOPLE_KNOWN_UNTIL: number;
  RECENT_CUSTOM_STATUS: UserCustomStatus[];
  RECENT_MENTIONS: string[];
  RECENT_REACTIONS: string[];
  RUNNING_COMMANDS: RunningCommand[];
  /** The empty string once the notification is cancelled. */
  SESSION_EXPIRATION: SessionExpiration | '';
  TEAM_HISTORY: string[];
  UNREPORTED_READS: UnreportedRead[];
  /** When the last completed synchronisation began. */
  WEBSOCKET: number;
};

type TextKey = Exclude<SystemIdentifier, keyof SystemValues>;

function querySystemValue(database: Database, key: SystemIdentifier) {
  return database.table(SYSTEM).where({id: key}).take(1);
}

export async function getSystemValue<Key extends keyof SystemValues>(database: Database, key: Key) {
  return valueOf<Key>(await findOrNothing(database, SYSTEM, key));
}

export function observeSystemValue<Key extends keyof SystemValues>(
  database: Database,
  key: Key,
  fallback: SystemValues[Key],
): Observable<SystemValues[Key]> {
  return querySystemValue(database, key)
    .observeFirst()
    .pipe(map((row) => valueOf<Key>(row) ?? fallback));
}

/** The empty string when there is no such row. */
export async function getSystemText(database: Database, key: TextKey): Promise<string> {
  return textOf(await findOrNothing(database, SYSTEM, key)) ?? '';
}

export function observeSystemText(database: Database, key: TextKey, fallback = ''): Observable<string> {
  return select(querySystemValue(database, key).observeFirst(), (row) => textOf(row) ?? fallback);
}

/** The text as `getSystemText` returns it after it was stored: one that happens to be JSON loses its spaces. */
export function asSystemText(text: string): string {
  return textOf({value: safeParseJSON(text)}) ?? '';
}

function valueOf<Key extends keyof SystemValues>(row?: {value: unknown}) {
  return (row?.value ?? undefined) as SystemValues[Key] | undefined;
}

/** A stored text that happens to be JSON, like "2024" or "2.3", reads back as that value. */
function textOf(row?: {value: unknown}): string | undefined {
  const value = row?.value ?? undefined;
  return value === undefined || typeof value === 'string' ? value : JSON.stringify(value);
}
