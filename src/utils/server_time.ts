// This device's clock may be wrong. So times that are compared with a server's are converted to its clock.

import {SECOND} from '@/constants/durations';

import {perServer} from './per_server';

/** How far each server's clock is ahead of this device's. */
const leads = perServer(() => ({ms: 0}));

/** `date` is a header of the answer. It has whole seconds, and was set at some time between the request and the answer. */
export function noteServerTime(
  serverUrl: string,
  date: string | undefined,
  asked: {startTime: number; endTime: number},
) {
  const second = Date.parse(date ?? '');
  if (!Number.isNaN(second)) {
    const least = second - asked.endTime;
    const most = second + SECOND - asked.startTime;
    leads.get(serverUrl).ms = Math.max(least, 0) || Math.min(most, 0);
  }
}

export function toServerTime(serverUrl: string, time: number): number {
  return time + (leads.peek(serverUrl)?.ms ?? 0);
}

export function serverNow(serverUrl: string): number {
  return toServerTime(serverUrl, Date.now());
}
