// Keeps each team's list of followed threads up to date. The team's sync row holds the span of time that is known.

import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import {
  prepareNothingUnread,
  prepareUnfollowed,
  processReceivedThreads,
  updateTeamThreadsSync,
} from '@/actions/local/thread';
import {inTurnOf, NO_CHANNEL} from '@/actions/turns';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {ThreadsPageOptions} from '@/client/rest/thread';
import {General} from '@/constants/general';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {ThreadModel} from '@/database/models/thread';
import {collectModels, removeDuplicatesModels} from '@/database/operator/models';
import type {TeamThreadsSync} from '@/database/operator/thread';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getConfigValue} from '@/database/queries/config';
import {getCurrentTeamId, getCurrentUserId} from '@/database/queries/system';
import {getTeamThreadsSyncData, getThreadsListEdges, queryThreads} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {RawThread} from '@/types/thread';
import {startDetached} from '@/utils/detached';
import {debounce} from '@/utils/functions';
import {chunk} from '@/utils/lists';
import {perServer} from '@/utils/per_server';

import {reportReadThreads} from './unreported_reads';

/** `Up` pages towards newer threads, `Down` towards older ones. */
const ThreadsListDirection = {Up: 0, Down: 1} as const;
type ThreadsListDirection = (typeof ThreadsListDirection)[keyof typeof ThreadsListDirection];

type SyncOptions = {
  excludeDirect?: boolean;
  /** Asks for all threads, not only for those that have changed. */
  refresh?: boolean;
  groupLabel?: RequestGroupLabel;
};

/** Threads to store, and what they tell of the team's known span. */
type Fetched = {
  threads: RawThread[];
  span: TeamThreadsSync;
  /** Whether `threads` holds all that the user follows in the team. */
  isWhole?: boolean;
  /** Stored as unread, but in no answer, so they have nothing unread any more. */
  nothingUnread?: ThreadModel[];
  /** Stored as followed, but missing from their place in the server's list, so the user has unfollowed them. */
  unfollowed?: ThreadModel[];
};

type PendingTeamThreadSync = {teamIds: Set<string>; postpone: () => void};

const {Up, Down} = ThreadsListDirection;

const BATCH_WAIT_MS = 500;
const TEAMS_IN_A_THREAD_SYNC = 15;

/** Fetches the newest page the first time, and later what has changed since. Fetches all unread threads each time. */
export function syncTeamThreads(
  serverUrl: string,
  teamId: string,
  options: SyncOptions = {},
): Promise<ActionResult<{models: Model[]}>> {
  return storeThreads('syncTeamThreads', serverUrl, async (database) => {
    const followed = await queryThreads(database, {teamId, includeDmGm: !options.excludeDirect}).fetch();
    const fetched = await fetchTeamThreads(serverUrl, database, teamId, options);
    const unlisted = missingFrom(fetched.threads, followed);
    const unfollowed = fetched.isWhole ? unlisted : await fetchUnfollowed(serverUrl, teamId, unlisted, options);
    return [{...fetched, unfollowed}];
  });
}

/**
 * For all teams but the first, whose answer already contains the threads of conversations.
 * Fetches a few teams at a time and stores them at once. Teams that fail are left out, and their error is given.
 */
export async function fetchTeamsThreads(
  serverUrl: string,
  teams: ReadonlyArray<{id: string}>,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  const results: ActionResult[] = [];
  for (const share of chunk(teams, TEAMS_IN_A_THREAD_SYNC)) {
    results.push(await syncThreadsIfNeeded(serverUrl, share, groupLabel));
  }
  return results.find((result) => 'error' in result) ?? {};
}

export function loadEarlierThreads(serverUrl: string, teamId: string, before: string) {
  return storeThreads('loadEarlierThreads', serverUrl, async () => {
    const {threads} = orThrow(await fetchThreads(serverUrl, teamId, {before}, Up, 1));
    return [{threads, span: {id: teamId, earliest: earliestOf(threads)}}];
  });
}

const pendingSyncs = perServer((serverUrl): PendingTeamThreadSync => ({
  teamIds: new Set(),
  postpone: debounce(() => runPendingSync(serverUrl), BATCH_WAIT_MS),
}));

/**
 * Fetches a team's threads anew after posts were deleted from this device, or when the user comes into a channel: they
 * may follow threads there from an earlier stay. Several calls in a row become one fetch. The empty team id means the
 * threads of conversations. They come only with a team's, so the current team is added.
 */
export function batchTeamThreadSync(serverUrl: string, teamId: string): Promise<ActionResult> {
  return localAction('batchTeamThreadSync', serverUrl, async ({database}) => {
    if (await getIsCRTEnabled(database)) {
      const currentTeamId = await getCurrentTeamId(database);
      const pending = pendingSyncs.get(serverUrl);
      pending.teamIds.add(teamId).add(teamId || currentTeamId);
      pending.postpone();
    }
    return {};
  });
}

/** Asks page after page, until one is not full or brings nothing new. Stores nothing. */
export function fetchThreads(
  serverUrl: string,
  teamId: string,
  {perPage = General.CRT_CHUNK_SIZE, deleted, unread, since, excludeDirect, ...start}: ThreadsPageOptions,
  direction: ThreadsListDirection = Up,
  maxPages = Infinity,
  groupLabel?: RequestGroupLabel,
) {
  const work = async ({client, database}: {client: Client; database: Database}) => {
    const [userId, serverVersion] = await Promise.all([
      getCurrentUserId(database),
      getConfigValue(database, 'Version'),
    ]);
    const filter = {perPage, deleted, unread, since, excludeDirect, serverVersion};
    const byId = new Map<string, RawThread>();
    let cursor = start;
    for (let count = 0; count < maxPages; count++) {
      const answer = await client.getThreads(userId, teamId, {...filter, ...cursor}, groupLabel);
      const page = answer.threads ?? [];
      const hasNews = page.some(({id}) => !byId.has(id));
      page.forEach((thread) => byId.set(thread.id, {...thread, is_following: thread.is_following ?? true}));
      if (page.length !== perPage || !hasNews) {
        break;
      }
      cursor = direction === Down ? {before: page.at(-1)?.id} : {after: page[0].id};
    }
    return {threads: [...byId.values()]};
  };
  return remoteAction('fetchThreads', serverUrl, work, {logoutCheck: 'off'});
}

async function syncThreadsIfNeeded(
  serverUrl: string,
  teams: ReadonlyArray<{id: string}>,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  const options = {excludeDirect: true, groupLabel};
  let failure: ActionResult = {};
  const stored = await storeThreads('syncThreadsIfNeeded', serverUrl, async (database) => {
    const answers = await Promise.allSettled(teams.map(({id}) => fetchTeamThreads(serverUrl, database, id, options)));
    return answers.flatMap((answer) => {
      if (answer.status === 'fulfilled') {
        return answer.value;
      }
      failure = {error: answer.reason};
      return [];
    });
  });
  return 'error' in stored ? stored : failure;
}

async function fetchTeamThreads(
  serverUrl: string,
  database: Database,
  teamId: string,
  {excludeDirect, refresh, groupLabel}: SyncOptions,
): Promise<Fetched> {
  const known = (await getTeamThreadsSyncData(database, teamId))?.latest ?? 0;
  const fetch = (options: ThreadsPageOptions, maxPages?: number) =>
    fetchThreads(serverUrl, teamId, {...options, excludeDirect}, Down, maxPages, groupLabel);
  const storedUnread = await queryThreads(database, {teamId, includeDmGm: !excludeDirect, onlyUnreads: true}).fetch();
  const [unread, recent] = await Promise.all([
    fetch({unread: true}),
    known ? fetch({deleted: true, since: refresh ? undefined : known + 1}) : fetch({}, 1),
  ]);
  // When this is not the first sync, the unread threads may be missing: the other answer has all that changed.
  const unreadThreads = known && 'error' in unread ? [] : orThrow(unread).threads;
  const {threads} = orThrow(recent);
  const recentIds = new Set(threads.map(({id}) => id));
  const answered = [...threads, ...unreadThreads.filter(({id}) => !recentIds.has(id))];
  const listed = await reportReadThreads(serverUrl, teamId, answered);
  return {
    threads: listed,
    nothingUnread: 'error' in unread ? [] : missingFrom(listed, storedUnread),
    isWhole: known > 0 && refresh,
    span: {id: teamId, latest: Math.max(known, latestOf(threads)), earliest: known ? undefined : earliestOf(threads)},
  };
}

/** The server does not name unfollowed threads. They can only be recognised by their absence from the newest page. */
async function fetchUnfollowed(
  serverUrl: string,
  teamId: string,
  stored: ThreadModel[],
  {excludeDirect, groupLabel}: SyncOptions,
): Promise<ThreadModel[]> {
  if (stored.length === 0) {
    return [];
  }
  const page = await fetchThreads(serverUrl, teamId, {excludeDirect}, Down, 1, groupLabel);
  if ('error' in page) {
    return [];
  }
  const earliest = page.threads.length < General.CRT_CHUNK_SIZE ? undefined : earliestOf(page.threads);
  return missingFrom(page.threads, stored).filter(({lastReplyAt}) => !earliest || lastReplyAt > earliest);
}

function missingFrom(answer: readonly RawThread[], stored: ThreadModel[]): ThreadModel[] {
  const listedIds = new Set(answer.map(({id}) => id));
  return stored.filter(({id}) => !listedIds.has(id));
}

function latestOf(threads: readonly RawThread[]): number {
  const {latestThread: thread} = getThreadsListEdges(threads);
  return thread ? Math.max(thread.last_reply_at, thread.last_viewed_at ?? 0, thread.post?.create_at ?? 0) : 0;
}

/**
 * The earliest time of these threads: the one by which their list is sorted and limited, so that all of them show in
 * it.
 */
function earliestOf(threads: readonly RawThread[]): number | undefined {
  const times = threads.flatMap((thread) => thread.last_reply_at || thread.post?.create_at || []);
  return times.length > 0 ? Math.min(...times) : undefined;
}

/**
 * Stores the fetched threads, in turn with their events: one that came meanwhile would be undone by the older answer.
 */
function storeThreads(name: string, serverUrl: string, fetch: (database: Database) => Promise<Fetched[]>) {
  const work = async ({database, operator}: ServerDatabase) => {
    const fetched = await fetch(database);
    const teams = fetched.filter(({threads}) => threads.length > 0);
    const changes = teams.flatMap(({threads, span}) => [
      processReceivedThreads(serverUrl, threads, span.id, {prepareRecordsOnly: true}).then(
        (result) => orThrow(result).models,
      ),
      updateTeamThreadsSync(serverUrl, span, {prepareRecordsOnly: true}).then((result) => orThrow(result).models),
    ]);
    const gone = fetched.flatMap(({nothingUnread = [], unfollowed = []}) => [
      ...nothingUnread.filter((thread) => !unfollowed.includes(thread)).map(prepareNothingUnread),
      ...unfollowed.map(prepareUnfollowed),
    ]);
    const models = removeDuplicatesModels(await collectModels(database, [...changes, gone]));
    await operator.batchRecords(models, name);
    return {models, threads: teams.flatMap(({threads}) => threads)};
  };
  return inTurnOf(serverUrl, [NO_CHANNEL], () => remoteAction(name, serverUrl, work, {logoutCheck: 'off'}));
}

function runPendingSync(serverUrl: string) {
  const {teamIds} = pendingSyncs.get(serverUrl);
  pendingSyncs.remove(serverUrl);
  const includeDirect = teamIds.delete('');
  [...teamIds].forEach((teamId, place) => {
    const excludeDirect = place > 0 || !includeDirect;
    startDetached(
      syncTeamThreads(serverUrl, teamId, {refresh: true, excludeDirect}).then(orThrow),
      'batchTeamThreadSync',
    );
  });
}
