import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {General} from '@/constants/general';
import type {UserModel} from '@/database/models/user';
import type {Database} from '@/database/records/database';
import {getUserIdFromChannelName} from '@/utils/user';

import {observeChannel} from './channel';
import {observeCurrentUserId} from './system';
import {observeUser} from './user';

/** The other user of a direct channel; nobody in a conversation with oneself. */
export function observeDmPartner(database: Database, channelId: string): Observable<UserModel | undefined> {
  return combineLatest([observeDmUser(database, channelId), observeCurrentUserId(database)]).pipe(
    map(([user, myId]) => (user?.id === myId ? undefined : user)),
  );
}

/** Whom a direct channel is named after: the other user, or in a conversation with oneself the current one. */
export function observeDmUser(database: Database, channelId: string): Observable<UserModel | undefined> {
  return combineLatest([observeChannel(database, channelId), observeCurrentUserId(database)]).pipe(
    map(([channel, myId]) =>
      channel?.type === General.DM_CHANNEL ? getUserIdFromChannelName(myId, channel.name) : '',
    ),
    distinctUntilChanged(),
    switchMap((userId) => (userId ? observeUser(database, userId) : of(undefined))),
  );
}
