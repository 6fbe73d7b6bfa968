import type {Observable} from 'rxjs';

import type {Model} from '@/database/records/model';
import type {Query} from '@/database/records/query';
import {select} from '@/utils/select';

export function observeCount<M extends Model>(query: Query<M>): Observable<number> {
  return select(query.observe(), (rows) => rows.length);
}
