import {combineLatest, distinctUntilChanged, type Observable, of, shareReplay, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Permissions} from '@/constants/permissions';
import type {Database} from '@/database/records/database';
import {oncePer} from '@/utils/functions';

import {observeChannel, observeIsReadOnlyChannel} from './channel';
import {observePermissionForPost} from './role';
import {observeCurrentUser} from './user';

const {REACTION} = QX_TABLES.SERVER;

type ReactionRights = {canAdd: boolean; canRemove: boolean};

/** All posts of a channel share one stream, which asks for a dozen rows. */
const rightsByChannel = oncePer((_database: Database) => new Map<string, Observable<ReactionRights>>());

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
export function observeReactionRights(database: Database, channelId: string): Observable<ReactionRights> {
  const streams = rightsByChannel(database);
  const stream =
    streams.get(channelId) ??
    followReactionRights(database, channelId).pipe(shareReplay({bufferSize: 1, refCount: true}));
  streams.set(channelId, stream);
  return stream;
}

function followReactionRights(database: Database, channelId: string): Observable<ReactionRights> {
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
