// Computes the numbers on badges. What a channel or followed thread adds depends on its push level and the user's.
import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import type {MyChannelModel} from '@/database/models/my_channel';
import type {ThreadModel} from '@/database/models/thread';
import {above, anyOf, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {ChannelNotifyProps} from '@/types/channel';
import {isDMorGM} from '@/utils/channel';
import {sum} from '@/utils/lists';
import {channelBadgeCount, threadBadgeCount} from '@/utils/push_badge';
import {select} from '@/utils/select';

import {
  isMuted,
  observeChannelSettings,
  observeNotifyPropsByChannels,
  queryAllChannels,
  queryChannelsById,
  queryMyChannelsOf,
} from './channel';
import {observeIsCRTEnabled} from './collapsed_threads';
import {queryPostsById} from './post';
import {queryThreads, type UnreadsAndMentions} from './thread';
import {observeCurrentUser} from './user';

export type PushBadgeTotal = {unread: boolean; count: number};

type PushBadgeOptions = Scope & {excludeChannelId?: string; includeThreads: boolean};

/** Without a team: all teams. */
type Scope = {teamId?: string; includeDmGm: boolean};

type UserLevels = {userPush?: string; userPushThreads?: string};
type Levels = ReturnType<typeof levelsOf>;

const NO_THREADS: UnreadsAndMentions = {unreads: false, mentions: 0};

/** A muted channel still shows its mentions on its own row. */
export function observeChannelPushBadge(
  database: Database,
  channel: {id: string; type: string},
  myChannel$: Observable<MyChannelModel | undefined>,
): Observable<number> {
  const settings$ = observeChannelSettings(database, channel.id);
  const count$ = combineLatest([myChannel$, settings$, observeUserPushProps(database)]).pipe(
    map(([myChannel, settings, user]) => {
      if (!myChannel) {
        return 0;
      }
      const levels = levelsOf(user, isDMorGM(channel), settings?.notifyProps);
      return levels.isMuted ? myChannel.mentionsCount : countChannel(myChannel, levels);
    }),
  );
  // Most channels have nothing to count, and need not read their settings.
  return select(myChannel$, (myChannel) => Boolean(myChannel?.isUnread || myChannel?.mentionsCount)).pipe(
    switchMap((hasNews) => (hasNews ? count$ : of(0))),
    distinctUntilChanged(),
  );
}

export function observeThreadsPushBadge(database: Database, teamId: string, includeDmGm: boolean) {
  return observeThreadsBadge(database, {teamId, includeDmGm}, 'mentions');
}

/** The total of a team or of the whole server. Muted channels do not count. */
export function observePushBadgeTotal(
  database: Database,
  {excludeChannelId = '', includeThreads, ...scope}: PushBadgeOptions,
): Observable<PushBadgeTotal> {
  return combineLatest([
    observeChannelsTotal(database, scope, excludeChannelId),
    includeThreads ? observeThreadsBadge(database, scope, 'exclude') : of(NO_THREADS),
  ]).pipe(
    map(([channels, threads]) => ({
      unread: channels.unread || threads.unreads,
      count: channels.count + threads.mentions,
    })),
    distinctUntilChanged((before, now) => before.unread === now.unread && before.count === now.count),
  );
}

function observeChannelsTotal(database: Database, scope: Scope, excludedId: string): Observable<PushBadgeTotal> {
  return queryMyChannelsOf(database, queryChannelsIn(database, scope).where({id: not(excludedId)}))
    .where(anyOf({isUnread: true}, {mentionsCount: above(0)}))
    .observe(['isUnread', 'mentionsCount', 'messageCount'])
    .pipe(
      switchMap((myChannels) =>
        observeLevels(
          database,
          myChannels.map(({id}) => id),
        ).pipe(
          map((levelsIn) => ({
            unread: myChannels.some(({id, isUnread}) => isUnread && !levelsIn(id).isMuted),
            count: sum(myChannels.map((myChannel) => countChannel(myChannel, levelsIn(myChannel.id)))),
          })),
        ),
      ),
    );
}

function queryChannelsIn(database: Database, {teamId, includeDmGm}: Scope) {
  const live = queryAllChannels(database).where({deleteAt: 0});
  if (teamId) {
    return live.where({teamId: oneOf(includeDmGm ? [teamId, ''] : [teamId])});
  }
  return includeDmGm ? live : live.where({teamId: not('')});
}

function observeThreadsBadge(
  database: Database,
  scope: Scope,
  mutedThreads: 'mentions' | 'exclude',
): Observable<UnreadsAndMentions> {
  function countThread({unreadReplies, unreadMentions}: ThreadModel, levels: Levels) {
    return levels.isMuted && mutedThreads === 'mentions'
      ? unreadMentions
      : threadBadgeCount({...levels, unreadReplies, unreadMentions});
  }
  function observeBadgeOf(threads: ThreadModel[]) {
    return observeThreadLevels(database, threads).pipe(
      map((levelsIn) => ({
        unreads: true,
        mentions: sum(threads.map((thread) => countThread(thread, levelsIn(thread.id)))),
      })),
    );
  }

  const unread = queryThreads(database, {...scope, onlyUnreads: true});
  return observeIsCRTEnabled(database).pipe(
    switchMap((isCRTEnabled) => (isCRTEnabled ? unread.observe(['unreadReplies', 'unreadMentions']) : of([]))),
    switchMap((threads) => (threads.length > 0 ? observeBadgeOf(threads) : of(NO_THREADS))),
    distinctUntilChanged((before, now) => before.unreads === now.unreads && before.mentions === now.mentions),
  );
}

/** A thread has the levels of the channel of its root post. */
function observeThreadLevels(database: Database, threads: ThreadModel[]): Observable<(threadId: string) => Levels> {
  const rootIds = threads.map(({id}) => id);
  return queryPostsById(database, rootIds)
    .observe()
    .pipe(
      switchMap((roots) => {
        const channelIds = new Map(roots.map(({id, channelId}) => [id, channelId]));
        return observeLevels(database, [...channelIds.values()]).pipe(
          map((levelsIn) => (threadId: string) => levelsIn(channelIds.get(threadId) ?? '')),
        );
      }),
    );
}

function observeLevels(database: Database, channelIds: string[]): Observable<(channelId: string) => Levels> {
  return combineLatest([
    queryChannelsById(database, channelIds).observe(['type']),
    observeNotifyPropsByChannels(
      database,
      channelIds.map((id) => ({id})),
    ),
    observeUserPushProps(database),
  ]).pipe(
    map(([channels, notifyProps, user]) => {
      const directIds = new Set(channels.filter(isDMorGM).map(({id}) => id));
      return (channelId: string) => levelsOf(user, directIds.has(channelId), notifyProps.get(channelId));
    }),
  );
}

function observeUserPushProps(database: Database): Observable<UserLevels> {
  return observeCurrentUser(database).pipe(
    map((user) => ({userPush: user?.notifyProps?.push, userPushThreads: user?.notifyProps?.push_threads})),
    distinctUntilChanged(
      (before, now) => before.userPush === now.userPush && before.userPushThreads === now.userPushThreads,
    ),
  );
}

function levelsOf(user: UserLevels, isDirect: boolean, props?: ChannelNotifyProps) {
  return {
    ...user,
    isDirect,
    isMuted: isMuted(props),
    channelPush: props?.push,
    channelPushThreads: props?.push_threads,
  };
}

function countChannel({isUnread, messageCount, mentionsCount}: MyChannelModel, levels: Levels) {
  return channelBadgeCount({...levels, unread: isUnread ? messageCount : 0, mentions: mentionsCount});
}
