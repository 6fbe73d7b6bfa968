import {type Observable, of} from 'rxjs';

import type {Database} from '@/database/records/database';

export type ClassificationBannerState = {visible: boolean; levelName: string; color: string};

// Not built yet.
export function observeClassificationBannerState(_database: Database): Observable<ClassificationBannerState> {
  return of({visible: false, levelName: '', color: ''});
}
