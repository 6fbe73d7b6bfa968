import {filter, firstValueFrom, interval, merge, type Observable, onErrorResumeNextWith, skip} from 'rxjs';

const STEPS = 10;

/**
 * Waits for the first value that passes the test, or until the time is up: the caller goes on either way. The time is
 * counted in steps. Otherwise, a device that has stood still would find the time up before it could do what is waited
 * for.
 */
export async function waitForValue<T>(
  source$: Observable<T>,
  test: (value: T) => boolean,
  limitMs: number,
): Promise<void> {
  const timeIsUp$ = interval(limitMs / STEPS).pipe(skip(STEPS - 1));
  await firstValueFrom(merge(source$.pipe(filter(test), onErrorResumeNextWith()), timeIsUp$));
}
