import {distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import type {ChannelModel} from '@/database/models/channel';
import {above, atLeast, has, type Match, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {RawThread} from '@/types/thread';

import {observeChannel} from './channel';
import {findOrNothing} from './find';
import {observePost} from './post';

const {CHANNEL, POST, TEAM_THREADS_SYNC, THREAD, THREAD_PARTICIPANT, USER} = QX_TABLES.SERVER;

/** Without a team: all teams. Direct and group conversations count only with `includeDmGm`. */
type Scope = {teamId?: string; includeDmGm?: boolean};

type ThreadFilter = {
  onlyUnreads?: boolean;
  hasReplies?: boolean;
  isFollowing?: boolean;
  /** The newest reply first. */
  sort?: boolean;
  earliest?: number;
};

export type UnreadsAndMentions = {unreads: boolean; mentions: number};

export function getThreadById(database: Database, threadId: string) {
  return findOrNothing(database, THREAD, threadId);
}

export function observeThreadById(database: Database, threadId: string) {
  return database.table(THREAD).where({id: threadId}).observeFirst();
}

export function observeTeamIdByThreadId(database: Database, threadId: string): Observable<string | undefined> {
  return observePost(database, threadId).pipe(
    switchMap((root) => (root ? observeChannel(database, root.channelId) : of(undefined))),
    map((channel) => channel?.teamId),
    distinctUntilChanged(),
  );
}

export function observeTeamIdByThread(database: Database, thread: {id: string}) {
  return observeTeamIdByThreadId(database, thread.id);
}

/** The threads that the user follows. */
export function queryThreads(database: Database, {onlyUnreads, ...scope}: Scope & {onlyUnreads?: boolean} = {}) {
  return queryThreadsOfLiveChannels(database, channelsIn(scope), {onlyUnreads, isFollowing: true, hasReplies: true});
}

/**
 * The threads that show in a team. Those of conversations belong to every team, though the server has listed them for
 * one.
 */
export function queryThreadsInTeam(database: Database, teamId: string, filter: ThreadFilter = {}) {
  return queryThreadsOfLiveChannels(database, channelsIn({teamId, includeDmGm: true}), filter);
}

export function queryThreadParticipants(database: Database, threadId: string) {
  return database.table(USER).where(has(database.table(THREAD_PARTICIPANT).where({threadId})));
}

export function queryTeamThreadsSync(database: Database, teamId: string) {
  return database.table(TEAM_THREADS_SYNC).where({id: teamId});
}

export function getTeamThreadsSyncData(database: Database, teamId: string) {
  return queryTeamThreadsSync(database, teamId).fetchFirst();
}

/** The threads of a page that were active first and last. */
export function getThreadsListEdges(threads: readonly RawThread[]) {
  const activeAt = (thread: RawThread) =>
    Math.max(thread.last_reply_at, thread.last_viewed_at ?? 0, thread.post?.create_at ?? 0);
  const sorted = [...threads].sort((a, b) => activeAt(a) - activeAt(b));
  return {earliestThread: sorted.at(0), latestThread: sorted.at(-1)};
}

function queryThreadsOfLiveChannels(database: Database, channels: Match<ChannelModel>, filter: ThreadFilter) {
  const roots = database.table(POST).where(has(database.table(CHANNEL).where({...channels, deleteAt: 0})));
  const threads = database.table(THREAD).where(has(roots), {
    ...(filter.isFollowing && {isFollowing: true}),
    ...(filter.hasReplies && {replyCount: above(0)}),
    ...(filter.onlyUnreads && {unreadReplies: above(0)}),
    ...(filter.earliest && {lastReplyAt: atLeast(filter.earliest)}),
  });
  return filter.sort ? threads.sortBy('lastReplyAt', 'desc') : threads;
}

function channelsIn({teamId, includeDmGm}: Scope): Match<ChannelModel> {
  if (teamId) {
    return {teamId: oneOf(includeDmGm ? [teamId, ''] : [teamId])};
  }
  return includeDmGm ? {} : {teamId: not('')};
}
