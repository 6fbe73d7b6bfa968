import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {observeIsNewsReadOnly} from '@/actions/remote/news_channels';
import {Permissions} from '@/constants/permissions';
import {observeChannel, observeIsReadOnlyChannel, observeMyChannelRoles} from '@/database/queries/channel';
import {observeDmPartner} from '@/database/queries/direct_partner';
import {observePermissionForChannel, queryRolesByNames} from '@/database/queries/role';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';

/** 'deactivated' is a direct channel with a deactivated user, 'unknown' a channel that is not stored. */
type WriteAccess = 'unknown' | 'deactivated' | 'archived' | 'readOnly' | 'open';

export function observeWriteAccess(serverUrl: string, database: Database, channelId: string): Observable<WriteAccess> {
  const channel$ = observeChannel(database, channelId);
  return combineLatest({
    channel: channel$,
    partner: observeDmPartner(database, channelId),
    isReadOnly: observeIsReadOnlyChannel(database, channelId),
    isNews: observeIsNewsReadOnly(serverUrl, channel$.pipe(map((channel) => channel?.name))),
    canPost: observeMyPermission(database, channelId, Permissions.CREATE_POST),
    areRolesDue: observeRolesDue(database, channelId),
  }).pipe(
    map(({channel, partner, isReadOnly, isNews, canPost, areRolesDue}): WriteAccess => {
      if (!channel) {
        return 'unknown';
      }
      if (partner?.deleteAt) {
        return 'deactivated';
      }
      if (channel.deleteAt) {
        return 'archived';
      }
      return isReadOnly || isNews || !(canPost || areRolesDue) ? 'readOnly' : 'open';
    }),
    distinctUntilChanged(),
  );
}

/** Allows what is not known yet, because the server has the last word. */
export function observeMyPermission(database: Database, channelId: string, permission: string): Observable<boolean> {
  return combineLatest([observeChannel(database, channelId), observeCurrentUser(database)]).pipe(
    switchMap(([channel, user]) => observePermissionForChannel(database, channel, user, permission, true)),
    distinctUntilChanged(),
  );
}

/**
 * True while it is not known what the user may do in the channel: right after a sign-in, and while all memberships are
 * fetched anew.
 */
function observeRolesDue(database: Database, channelId: string): Observable<boolean> {
  return observeMyChannelRoles(database, channelId).pipe(
    switchMap((names) =>
      names
        ? queryRolesByNames(database, names.split(' '))
            .observe()
            .pipe(map((roles) => roles.length === 0))
        : of(names === undefined),
    ),
  );
}
