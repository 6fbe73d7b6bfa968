// Keeps each team's list of followed threads in step. The team's sync row holds the span of time that is known.

import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import {processReceivedThreads, updateTeamThreadsSync} from '@/actions/local/thread';
import {writeOrThrow} from '@/actions/local/write';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {General} from '@/constants/general';
import type {ServerDatabase} from '@/database/manager/open_databases';
import {collectModels, removeDuplicatesModels} from '@/database/operator/models';
import type {TeamThreadsSync} from '@/database/operator/thread';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getConfigValue} from '@/database/queries/config';
import {getCurrentUserId} from '@/database/queries/system';
import {getTeamThreadsSyncData, getThreadsListEdges} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {RawThread} from '@/types/thread';
import {startDetached} from '@/utils/detached';
import {debounce} from '@/utils/functions';
import {perServer} from '@/utils/per_server';
import {settled} from '@/utils/promises';

/** `Up` pages towards newer threads, `Down` towards older ones. */
const ThreadsListDirection = {Up: 0, Down: 1} as const;
export type ThreadsListDirection = (typeof ThreadsListDirection)[keyof typeof ThreadsListDirection];

export type ThreadsPageOptions = {
  before?: string;
  after?: string;
  perPage?: number;
  deleted?: boolean;
  unread?: boolean;
  since?: number;
  excludeDirect?: boolean;
};

type SyncOptions = {
  excludeDirect?: boolean;
  fetchOnly?: boolean;
  /** Asks for all threads, not only for those that have changed. */
  refresh?: boolean;
  groupLabel?: RequestGroupLabel;
};

/** Threads to store, and what they tell of the team's known span. */
type Fetched = {threads: RawThread[]; span: TeamThreadsSync};

type PendingTeamThreadSync = {teamIds: Set<string>; postpone: () => void};

const {Up, Down} = ThreadsListDirection;
const BATCH_WAIT_MS = 500;

/** The first time, the newest page; later, all that has changed since. Both times with all unread threads. */
export function syncTeamThreads(
  serverUrl: string,
  teamId: string,
  options: SyncOptions = {},
): Promise<ActionResult<{models: Model[]}>> {
  return storeThreads('syncTeamThreads', serverUrl, options.fetchOnly, async (database) => [
    await fetchTeamThreads(serverUrl, database, teamId, options),
  ]);
}

/** For the teams besides the first, which has brought the threads of conversations. A team that fails is left out. */
export function syncThreadsIfNeeded(
  serverUrl: string,
  isCRTEnabled: boolean,
  teams: ReadonlyArray<{id: string}> = [],
  fetchOnly = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<{models: Model[]}>> {
  const options = {excludeDirect: true, groupLabel};
  return storeThreads('syncThreadsIfNeeded', serverUrl, fetchOnly, (database) =>
    settled(isCRTEnabled ? teams.map(({id}) => fetchTeamThreads(serverUrl, database, id, options)) : []),
  );
}

export function loadEarlierThreads(serverUrl: string, teamId: string, before: string, fetchOnly = false) {
  return storeThreads('loadEarlierThreads', serverUrl, fetchOnly, async () => {
    const {threads} = orThrow(await fetchThreads(serverUrl, teamId, {before}, Up, 1));
    return [{threads, span: {id: teamId, earliest: earliestOf(threads)}}];
  });
}

const pendingSyncs = perServer((serverUrl): PendingTeamThreadSync => ({
  teamIds: new Set(),
  postpone: debounce(() => runPendingSync(serverUrl), BATCH_WAIT_MS),
}));

/**
 * Fetches a team's threads anew after posts were cleared from this device, once for a burst of calls.
 * The empty team id asks for the threads of conversations, which come along with the first team.
 */
export function batchTeamThreadSync(serverUrl: string, teamId: string): Promise<ActionResult> {
  return localAction('batchTeamThreadSync', serverUrl, async ({database}) => {
    if (await getIsCRTEnabled(database)) {
      const pending = pendingSyncs.get(serverUrl);
      pending.teamIds.add(teamId);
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
    const [userId, version] = await Promise.all([getCurrentUserId(database), getConfigValue(database, 'Version')]);
    const filter = [perPage, deleted, unread, since, false, version, excludeDirect] as const;
    const byId = new Map<string, RawThread>();
    let cursor = start;
    for (let count = 0; count < maxPages; count++) {
      const answer = await client.getThreads(userId, teamId, cursor.before, cursor.after, ...filter, groupLabel);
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

async function fetchTeamThreads(
  serverUrl: string,
  database: Database,
  teamId: string,
  {excludeDirect, refresh, groupLabel}: SyncOptions,
): Promise<Fetched> {
  const known = (await getTeamThreadsSyncData(database, teamId))?.latest ?? 0;
  const fetch = (options: ThreadsPageOptions, maxPages?: number) =>
    fetchThreads(serverUrl, teamId, {...options, excludeDirect}, Down, maxPages, groupLabel);
  const [unread, recent] = await Promise.all([
    fetch({unread: true}),
    known ? fetch({deleted: true, since: refresh ? undefined : known + 1}) : fetch({}, 1),
  ]);
  // A later sync can do without the unread ones: whatever has changed is in the other answer.
  const unreadThreads = known && 'error' in unread ? [] : orThrow(unread).threads;
  const {threads} = orThrow(recent);
  const recentIds = new Set(threads.map(({id}) => id));
  return {
    threads: [...threads, ...unreadThreads.filter(({id}) => !recentIds.has(id))],
    span: {id: teamId, latest: Math.max(known, latestOf(threads)), earliest: known ? undefined : earliestOf(threads)},
  };
}

function latestOf(threads: readonly RawThread[]): number {
  const {latestThread: thread} = getThreadsListEdges(threads);
  return thread ? Math.max(thread.last_reply_at, thread.last_viewed_at ?? 0, thread.post?.create_at ?? 0) : 0;
}

/** By the time that the list is sorted and bounded by, so that all of these threads show in it. */
function earliestOf(threads: readonly RawThread[]): number | undefined {
  const times = threads.flatMap((thread) => thread.last_reply_at || thread.post?.create_at || []);
  return times.length > 0 ? Math.min(...times) : undefined;
}

function storeThreads(
  name: string,
  serverUrl: string,
  fetchOnly: boolean | undefined,
  fetch: (database: Database) => Promise<Fetched[]>,
) {
  const work = async ({database, operator}: ServerDatabase) => {
    const teams = (await fetch(database)).filter(({threads}) => threads.length > 0);
    const changes = teams.flatMap(({threads, span}) => [
      processReceivedThreads(serverUrl, threads, span.id, true).then((result) => orThrow(result).models),
      updateTeamThreadsSync(serverUrl, span, true).then((result) => orThrow(result).models),
    ]);
    const models = removeDuplicatesModels(await collectModels(database, changes));
    if (!fetchOnly) {
      await writeOrThrow(operator, models, name);
    }
    return {models, threads: teams.flatMap(({threads}) => threads)};
  };
  return remoteAction(name, serverUrl, work, {logoutCheck: 'off'});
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
