import {distinctUntilChanged, map, type Observable} from 'rxjs';

import type {Model} from '@/database/records/model';
import type {Query} from '@/database/records/query';

export function observeCount<M extends Model>(query: Query<M>): Observable<number> {
  return query.observe().pipe(
    map((rows) => rows.length),
    distinctUntilChanged(),
  );
}
