import {combineLatest, distinctUntilChanged, map, type Observable, of, startWith, switchMap} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {findServerDatabase, serverDatabaseOpened} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {observePushBadgeTotal, type PushBadgeTotal} from '@/database/queries/push_badge';
import {observeAllServers} from '@/database/queries/servers';
import {sum} from '@/utils/lists';

export type ServerBadges = {mentions: number; unread: boolean};

/** Limits what is counted. By default, that is everything on all servers with a signed-in user. */
type BadgeScope = {
  onlyServer?: string;
  exceptServer?: string;
  exceptChannelId?: string;
  /** The address of the server whose threads are left out. */
  exceptThreadsOf?: string;
};

const NOTHING: ServerBadges = {mentions: 0, unread: false};

export function useServerBadges({onlyServer, exceptServer, exceptChannelId, exceptThreadsOf}: BadgeScope = {}) {
  const badges = useObserved(
    () => observeServerBadges({onlyServer, exceptServer, exceptChannelId, exceptThreadsOf}),
    [onlyServer, exceptServer, exceptChannelId, exceptThreadsOf],
  );
  return badges ?? NOTHING;
}

/** The props for `Badge`: the number of mentions, or a dot if there are only unread messages. */
export function badgeProps({mentions, unread}: ServerBadges) {
  return {value: mentions || -1, visible: mentions > 0 || unread};
}

function observeServerBadges(scope: BadgeScope): Observable<ServerBadges> {
  return combineLatest([observeAllServers(), serverDatabaseOpened.pipe(startWith(undefined))]).pipe(
    map(([servers]) => countedAmong(servers, scope)),
    distinctUntilChanged(
      (before, now) => before.length === now.length && before.every((one, at) => one.database === now[at]?.database),
    ),
    switchMap((counted) => {
      const totals = counted.map(({url, database}) =>
        observePushBadgeTotal(database, {
          includeDmGm: true,
          includeThreads: url !== scope.exceptThreadsOf,
          excludeChannelId: scope.exceptChannelId,
        }),
      );
      return totals.length > 0 ? combineLatest(totals) : of([]);
    }),
    map(getTotalMentionsAndUnread),
    distinctUntilChanged((before, now) => before.mentions === now.mentions && before.unread === now.unread),
  );
}

function countedAmong(servers: ServersModel[], {onlyServer, exceptServer}: BadgeScope) {
  return servers.flatMap(({url, lastActiveAt}) => {
    const database = findServerDatabase(url);
    const isInScope = url !== exceptServer && url === (onlyServer ?? url);
    return database && lastActiveAt > 0 && isInScope ? [{url, database}] : [];
  });
}

function getTotalMentionsAndUnread(totals: PushBadgeTotal[]): ServerBadges {
  return {mentions: sum(totals.map(({count}) => count)), unread: totals.some(({unread}) => unread)};
}
