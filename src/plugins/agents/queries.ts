import {type Observable, of} from 'rxjs';

import type {Database} from '@/database/records/database';

// Not built yet.
export function observeIsAgentsEnabled(_database: Database): Observable<boolean> {
  return of(false);
}
