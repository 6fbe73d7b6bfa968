import {filter, type Observable, skip} from 'rxjs';

import {createServerStore} from './store';

const answeredAt = createServerStore(0);

/** Call this when a server has done what a request asked for. */
export function noteAnswer(serverUrl: string): void {
  answeredAt.of(serverUrl).set(Date.now());
}

/** Tells of each answer from now on. */
export function observeAnswers(serverUrl: string): Observable<number> {
  return answeredAt.of(serverUrl).observe().pipe(skip(1), filter(Boolean));
}
