import {QX_TABLES} from '@/constants/database';
import type {TeamThreadsSyncModel} from '@/database/models/team_threads_sync';
import type {ThreadModel} from '@/database/models/thread';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawThread} from '@/types/thread';
import {ensureNumber} from '@/utils/type_tests';

import type {HandlerArgs, PrepareOption} from './base';
import {isId, keepStorable, received, recordsIn, setGiven} from './input';
import {joinIds} from './keys';
import {collectModels} from './models';
import {hasDeleteTime, never, prepareDeletes, prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {TEAM_THREADS_SYNC, THREAD, THREADS_IN_TEAM, THREAD_PARTICIPANT} = QX_TABLES.SERVER;

/** `lastFetchedAt` is set on this device: the replies have been fetched up to that time. */
export type ReceivedThread = Omit<RawThread, 'last_reply_at' | 'reply_count'> &
  Partial<Pick<RawThread, 'last_reply_at' | 'reply_count'>> & {lastFetchedAt?: number};

/** A bound that is missing or 0 stays as it is stored. */
export type TeamThreadsSync = {id: string; earliest?: number; latest?: number};

type ParticipantsOfThread = {thread_id: string; participants: ReadonlyArray<{id: string; thread_id?: string}>};
type ThreadsByTeam = Record<string, ReadonlyArray<{id: string}>>;

const THREADS: RecordRules<typeof THREAD, ReceivedThread> = {
  tableName: THREAD,
  transformer: transformThreadRecord,
  skipUnchanged: true,
};

const PARTICIPANTS: RecordRules<typeof THREAD_PARTICIPANT, {threadId: string; userId: string}> = {
  tableName: THREAD_PARTICIPANT,
  rowId: ({threadId, userId}) => joinIds(threadId, userId),
  transformer: Object.assign,
  shouldUpdate: never,
};

const TEAM_LINKS: RecordRules<typeof THREADS_IN_TEAM, {threadId: string; teamId: string}> = {
  tableName: THREADS_IN_TEAM,
  rowId: ({threadId, teamId}) => joinIds(threadId, teamId),
  transformer: Object.assign,
  shouldUpdate: never,
};

export class ThreadHandler extends ServerDataOperatorBase {
  /**
   * Stores threads. With a `teamId` it is noted that the server lists them for that team. With `askedAt` they come from
   * a page of posts that was asked for then, and are left as they are if their replies have been counted since. Those
   * that were deleted on the server are removed at once, in a write of their own, whatever `prepareRecordsOnly` says.
   */
  async handleThreads({
    threads,
    teamId,
    askedAt,
    prepareRecordsOnly,
  }: HandlerArgs<'threads', ReceivedThread> & {teamId?: string; askedAt?: number}) {
    const {database} = this;
    const given = keepStorable(received('handleThreads', {threads}), THREAD, ({id}) => isId(id));
    const deletedIds = new Set(given.filter(hasDeleteTime).map(({id}) => id));
    const live = given.filter((thread) => !deletedIds.has(thread.id) && !this.isPostDeleted(thread));
    const isNewest = ({id}: {id: string}) => !askedAt || !this.haveRepliesBeenCountedSince(id, askedAt);
    const participants = live
      .filter(isNewest)
      .flatMap((thread) =>
        Array.isArray(thread.participants) ? {thread_id: thread.id, participants: thread.participants} : [],
      );

    if (!askedAt) {
      this.noteRepliesCounted(live.flatMap(({id, reply_count}) => (reply_count === undefined ? [] : id)));
    }
    await destroyThreads(database, [...deletedIds]);
    const changes = collectModels(database, [
      prepareRecords(database, {...THREADS, shouldUpdate: (_stored, thread) => isNewest(thread)}, live),
      prepareParticipants(database, participants),
      teamId ? prepareTeamLinks(database, {[teamId]: live}) : [],
    ]);
    return this.finish('handleThreads', prepareRecordsOnly, changes);
  }

  /** Each list is all that its thread has, unless `skipSync` is set: then participants are only added. */
  handleThreadParticipants({
    threadsParticipants = [],
    skipSync = false,
    prepareRecordsOnly,
  }: HandlerArgs<'threadsParticipants', ParticipantsOfThread> & {skipSync?: boolean}) {
    const changes = prepareParticipants(this.database, threadsParticipants, {skipSync});
    return this.finish('handleThreadParticipants', prepareRecordsOnly, changes);
  }

  handleThreadInTeam({threadsMap, prepareRecordsOnly}: PrepareOption & {threadsMap: ThreadsByTeam}) {
    return this.finish('handleThreadInTeam', prepareRecordsOnly, prepareTeamLinks(this.database, threadsMap));
  }

  handleTeamThreadsSync({data, prepareRecordsOnly}: HandlerArgs<'data', TeamThreadsSync>) {
    return this.handleRecords('handleTeamThreadsSync', {data}, prepareRecordsOnly, {
      tableName: TEAM_THREADS_SYNC,
      transformer: transformTeamThreadsSyncRecord,
    });
  }
}

async function destroyThreads(database: Database, ids: readonly string[]) {
  if (ids.length === 0) {
    return;
  }
  const threadId = oneOf(ids);
  const rows = await Promise.all([
    database.table(THREAD).findAll(ids),
    database.table(THREAD_PARTICIPANT).where({threadId}).fetch(),
    database.table(THREADS_IN_TEAM).where({threadId}).fetch(),
  ]);
  await database.write(prepareDeletes(rows.flat()));
}

async function prepareParticipants(
  database: Database,
  lists: readonly ParticipantsOfThread[],
  {skipSync = false} = {},
) {
  if (lists.length === 0) {
    return [];
  }
  const participants = lists.flatMap((list) =>
    recordsIn(list.participants, THREAD_PARTICIPANT).map(({id}) => ({threadId: list.thread_id, userId: id})),
  );
  const ofTheseThreads = database
    .table(THREAD_PARTICIPANT)
    .where({threadId: oneOf(lists.map((list) => list.thread_id))});
  return prepareRecords(database, PARTICIPANTS, participants, skipSync ? undefined : ofTheseThreads);
}

function prepareTeamLinks(database: Database, threadsByTeam: ThreadsByTeam) {
  const links = Object.entries(threadsByTeam).flatMap(([teamId, threads]) =>
    threads.map(({id}) => ({threadId: id, teamId})),
  );
  return prepareRecords(database, TEAM_LINKS, links);
}

/** A thread made from its root post knows less than one from the thread list, and must not wipe the rest. */
function transformThreadRecord(row: Editable<ThreadModel>, thread: ReceivedThread) {
  const lastFetchedAt = ensureNumber(thread.lastFetchedAt);
  setGiven(row, {
    lastReplyAt: thread.last_reply_at || row.lastReplyAt || thread.post?.create_at,
    lastViewedAt: thread.last_viewed_at,
    replyCount: thread.reply_count,
    isFollowing: thread.is_following,
    unreadReplies: thread.unread_replies,
    unreadMentions: thread.unread_mentions,
    lastFetchedAt: lastFetchedAt > row.lastFetchedAt ? lastFetchedAt : null,
  });
}

function transformTeamThreadsSyncRecord(row: Editable<TeamThreadsSyncModel>, {earliest, latest}: TeamThreadsSync) {
  setGiven(row, {earliest: earliest || null, latest: latest || null});
}
