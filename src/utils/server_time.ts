// This device's clock may be wrong. So times that are compared with a server's are converted to its clock.

import {distinctUntilChanged, type Observable} from 'rxjs';

import {MINUTE, SECOND} from '@/constants/durations';

import {createServerStore} from './store';

/** By how many milliseconds each server's clock is ahead of this device's. */
const leads = createServerStore(0);

/**
 * Notes how far the server's clock is from the device's. `date` is a header of the answer. It has whole seconds, and
 * was set between the request and the answer.
 */
export function noteServerTime(
  serverUrl: string,
  date: string | undefined,
  asked: {startTime: number; endTime: number},
) {
  const second = Date.parse(date ?? '');
  if (!Number.isNaN(second)) {
    const least = second - asked.endTime;
    const most = second + SECOND - asked.startTime;
    leads.of(serverUrl).set(Math.max(least, 0) || Math.min(most, 0));
  }
}

export function toServerTime(serverUrl: string, time: number): number {
  return time + leads.of(serverUrl).get();
}

export function serverNow(serverUrl: string): number {
  return toServerTime(serverUrl, Date.now());
}

/**
 * Whether the time is still to come, as that of some imported messages. It says nothing about what was written or read
 * until now.
 */
export function isToCome(serverUrl: string, time: number): boolean {
  return time > latestPresent(serverUrl);
}

/** The latest time that counts as the present. Clocks differ, so what is new may bear a time a little ahead. */
export function latestPresent(serverUrl: string): number {
  return serverNow(serverUrl) + MINUTE;
}

/**
 * Whether the time is less than ten seconds ago. What was made since then may exist though an answer lacks it: a server
 * may read from a copy of its database that does not have it yet. What is older and missing was deleted.
 */
export function isRecent(serverUrl: string, time: number): boolean {
  return time > serverNow(serverUrl) - 10 * SECOND;
}

/** Tells when the device's clock turns out to be wrong, as at the first answer after a start. */
export function observeCorrections(serverUrl: string): Observable<unknown> {
  const isAlike = (before: number, lead: number) => Math.abs(lead - before) < MINUTE;
  return leads.of(serverUrl).observe().pipe(distinctUntilChanged(isAlike));
}
