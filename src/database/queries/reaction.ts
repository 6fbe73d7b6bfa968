import {combineLatest, distinctUntilChanged, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Permissions} from '@/constants/permissions';
import type {Database} from '@/database/records/database';

import {observeChannel, observeIsReadOnlyChannel} from './channel';
import {observePermissionForPost} from './role';
import {observeCurrentUser} from './user';

const {REACTION} = QX_TABLES.SERVER;

export function queryReactionsForPost(database: Database, postId: string) {
  return database.table(REACTION).where({postId});
}

export function observeReactionsForPost(database: Database, postId: string) {
  return queryReactionsForPost(database, postId).observe();
}

export function queryReaction(database: Database, emojiName: string, postId: string, userId: string) {
  return queryReactionsForPost(database, postId).where({emojiName, userId});
}

/** What the current user may do with reactions in the channel: nothing where it is archived or read-only. */
export function observeReactionRights(database: Database, channelId: string) {
  return combineLatest([
    observeCurrentUser(database),
    observeChannel(database, channelId),
    observeIsReadOnlyChannel(database, channelId),
  ]).pipe(
    switchMap(([user, channel, isReadOnly]) => {
      const may = (permission: string) =>
        isReadOnly || channel?.deleteAt
          ? of(false)
          : observePermissionForPost(database, {channelId}, user, permission, true);
      return combineLatest({canAdd: may(Permissions.ADD_REACTION), canRemove: may(Permissions.REMOVE_REACTION)});
    }),
    distinctUntilChanged((a, b) => a.canAdd === b.canAdd && a.canRemove === b.canRemove),
  );
}
