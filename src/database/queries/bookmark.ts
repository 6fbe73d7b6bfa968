/*
 * Reads the bookmarks of a channel and tells whether the current user may add, edit or delete
 * them. The three rights differ only in the pair of permissions that they hand to
 * `observeBookmarkRight`, which follows the channel, the user and the server version and answers
 * anew when one of them changes.
 */
import {combineLatest, distinctUntilChanged, type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Permissions} from '@/constants/permissions';
import type {Database} from '@/database/records/database';
import {isDMorGM} from '@/utils/channel';
import {isMinimumServerVersion} from '@/utils/server_version';

import {observeChannel} from './channel';
import {observeConfigValue} from './config';
import {findOrNothing} from './find';
import {type ChannelRight, observePermissionForChannel, permissionIn} from './role';
import {observeCurrentUser} from './user';

const {CHANNEL_BOOKMARK} = QX_TABLES.SERVER;

export function queryBookmarks(database: Database, channelId: string) {
  return database.table(CHANNEL_BOOKMARK).where({channelId, deleteAt: 0}).sortBy('sortOrder');
}

export function observeBookmarks(database: Database, channelId: string) {
  return queryBookmarks(database, channelId).observe(['updateAt', 'sortOrder']);
}

/**
 * Does not look at `deleteAt`, unlike `queryBookmarks`, so a caller that needs a live bookmark has
 * to check that itself.
 */
export function getChannelBookmarkById(database: Database, bookmarkId: string) {
  return findOrNothing(database, CHANNEL_BOOKMARK, bookmarkId);
}

export function observeCanAddBookmarks(database: Database, channelId: string) {
  return observeBookmarkRight(database, channelId, {
    inPublic: Permissions.ADD_BOOKMARK_PUBLIC_CHANNEL,
    inPrivate: Permissions.ADD_BOOKMARK_PRIVATE_CHANNEL,
  });
}

export function observeCanEditBookmarks(database: Database, channelId: string) {
  return observeBookmarkRight(database, channelId, {
    inPublic: Permissions.EDIT_BOOKMARK_PUBLIC_CHANNEL,
    inPrivate: Permissions.EDIT_BOOKMARK_PRIVATE_CHANNEL,
  });
}

export function observeCanDeleteBookmarks(database: Database, channelId: string) {
  return observeBookmarkRight(database, channelId, {
    inPublic: Permissions.DELETE_BOOKMARK_PUBLIC_CHANNEL,
    inPrivate: Permissions.DELETE_BOOKMARK_PRIVATE_CHANNEL,
  });
}

/**
 * Emits nothing until the channel, the user and the version have each arrived once. A change in
 * one of them drops the running permission check for a new one, and an answer equal to the last is
 * not repeated.
 */
function observeBookmarkRight(database: Database, channelId: string, right: ChannelRight): Observable<boolean> {
  return combineLatest([
    observeChannel(database, channelId),
    observeCurrentUser(database),
    observeConfigValue(database, 'Version'),
  ]).pipe(
    switchMap(([channel, user, version]) => {
      // These cases are refused before permissions are looked at: an archived channel, a guest, or
      // a server below 9.4, so 9.3 gives false and 9.4 goes on.
      if (!channel || !user || channel.deleteAt !== 0 || user.isGuest || !isMinimumServerVersion(version, 9, 4)) {
        return of(false);
      }
      // Direct and group messages need no permission, and the pair covers only public and private
      // channels.
      return isDMorGM(channel)
        ? of(true)
        : observePermissionForChannel(database, channel, user, permissionIn(right, channel), true);
    }),
    distinctUntilChanged(),
  );
}
