import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import type {Database} from '@/database/records/database';
import type {BurnOnReadConfig} from '@/types/draft';

import {observeConfigBooleanValue, observeConfigIntValue} from './config';
import {observeCurrentUser} from './user';

const TEN_MINUTES_IN_SECONDS = 600;
const A_WEEK_IN_SECONDS = 604_800;

export const observeIsPostPriorityEnabled = (database: Database) => observeConfigBooleanValue(database, 'PostPriority');
export const observeIsBoREnabled = (database: Database) => observeConfigBooleanValue(database, 'EnableBurnOnRead');

export function observeIsPostAcknowledgementsEnabled(database: Database): Observable<boolean> {
  return observeConfigBooleanValue(database, 'PostAcknowledgements');
}

/** The burn-on-read setting that a new message starts with. */
export function observeBoRConfig(database: Database): Observable<BurnOnReadConfig> {
  return combineLatest({
    borDurationSeconds: observeConfigIntValue(database, 'BurnOnReadDurationSeconds', TEN_MINUTES_IN_SECONDS),
    borMaximumTimeToLiveSeconds: observeConfigIntValue(
      database,
      'BurnOnReadMaximumTimeToLiveSeconds',
      A_WEEK_IN_SECONDS,
    ),
  }).pipe(map((times) => ({enabled: false, ...times})));
}

export function observePersistentNotificationsEnabled(database: Database): Observable<boolean> {
  return combineLatest([
    observeCurrentUser(database),
    observeConfigBooleanValue(database, 'AllowPersistentNotifications'),
    observeConfigBooleanValue(database, 'AllowPersistentNotificationsForGuests'),
  ]).pipe(
    map(([user, allowed, allowedForGuests]) => allowed && (allowedForGuests || !user?.isGuest)),
    distinctUntilChanged(),
  );
}
