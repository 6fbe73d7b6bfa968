import {filter, firstValueFrom, merge, type Observable, onErrorResumeNextWith, timer} from 'rxjs';

/** Settles with the first value that passes the test, or when the time is up: the caller goes on either way. */
export async function waitForValue<T>(
  source$: Observable<T>,
  test: (value: T) => boolean,
  limitMs: number,
): Promise<void> {
  await firstValueFrom(merge(source$.pipe(filter(test), onErrorResumeNextWith()), timer(limitMs)));
}
