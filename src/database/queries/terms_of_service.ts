import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {DAY} from '@/constants/durations';
import type {Database} from '@/database/records/database';

import {observeConfigBooleanValue, observeConfigIntValue, observeConfigValue} from './config';
import {observeCurrentUser} from './user';

/** Whether the user has yet to accept the server's terms, or must do so again. Without a period, once is enough. */
export function observeShowToS(database: Database): Observable<boolean> {
  return combineLatest([
    observeConfigBooleanValue(database, 'EnableCustomTermsOfService'),
    observeConfigValue(database, 'CustomTermsOfServiceId'),
    observeConfigIntValue(database, 'CustomTermsOfServiceReAcceptancePeriod'),
    observeCurrentUser(database),
  ]).pipe(
    map(([isEnabled, termsId, periodInDays, user]) => {
      const hasExpired = periodInDays > 0 && Date.now() - (user?.termsOfServiceCreateAt ?? 0) > periodInDays * DAY;
      return isEnabled && (user?.termsOfServiceId !== termsId || hasExpired);
    }),
    distinctUntilChanged(),
  );
}
