// Events, joining or leaving, and a synchronisation can all store the same channel at once. So they take turns here,
// and a synchronisation knows what happened since it began. Administration and preferences count as channels, too.

import {SECOND} from '@/constants/durations';
import {synchroniseAgain} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import {emptyFunction} from '@/utils/functions';
import {perServer} from '@/utils/per_server';
import {withTimeLimit} from '@/utils/promises';

/** The queue for events of threads, and for all others that name no channel. */
export const NO_CHANNEL = '';

/** The queue for what an administrator changes: teams, rights and settings. */
export const ADMINISTRATION = 'administration';

/** No queue: the events of preferences wait in that of `NO_CHANNEL`, and are only noted here. */
export const PREFERENCES = 'preferences';

const NOT_CHANNELS = [NO_CHANNEL, ADMINISTRATION, PREFERENCES];

/** After this time, the next turn begins. On a broken line, a request can take a minute and longer. */
export const LONGEST_TURN_MS = 15 * SECOND;

/** When the newest synchronisation that has stored its answers began. */
export const newestSync = perServer(() => ({beganAt: 0}));

const lastTurns = perServer(() => new Map<string, Promise<unknown>>());
const lastEventTimes = perServer(() => new Map<string, number>());

/**
 * Runs the work after the handlers of all events that these channels have had so far, and before those of later events:
 * what it stores may be older than these. Never await one call inside another: both would wait until the longest turn
 * is over.
 *
 * When the work takes longer than that, later events no longer wait, and it may undo them. Then a synchronisation
 * follows.
 */
export async function inTurnOf<T>(serverUrl: string, channelIds: string[], work: () => T): Promise<Awaited<T>> {
  const turns = lastTurns.get(serverUrl);
  const earlier = Promise.allSettled(channelIds.flatMap((id) => turns.get(id) ?? []));
  const result = earlier.then(async () => {
    const begunAt = preciseNow();
    try {
      return await work();
    } finally {
      const isLate = preciseNow() - begunAt >= LONGEST_TURN_MS;
      if (isLate && channelIds.some((id) => hasEventSince(serverUrl, id, begunAt))) {
        synchroniseAgain(serverUrl);
      }
    }
  });
  const turn = earlier.then(() => withTimeLimit(result, LONGEST_TURN_MS)).catch(emptyFunction);
  channelIds.forEach((id) => turns.set(id, turn));
  try {
    return await result;
  } finally {
    channelIds.filter((id) => turns.get(id) === turn).forEach((id) => turns.delete(id));
  }
}

/**
 * Like `inTurnOf`, for joining or leaving a channel here. A synchronisation that runs meanwhile has to notice that,
 * too.
 */
export function changeInTurn<T>(serverUrl: string, channelId: string, work: () => Promise<T>): Promise<T> {
  return inTurnOf(serverUrl, [channelId], () => work().finally(() => noteEvent(serverUrl, [channelId])));
}

export function noteEvent(serverUrl: string, channelIds: readonly string[]): void {
  channelIds.forEach((id) => lastEventTimes.get(serverUrl).set(id, preciseNow()));
}

/** Call this right before these channels are fetched: the answer contains what has happened in them so far. */
export function forgetEventsOf(serverUrl: string, channelIds: readonly string[]): void {
  channelIds.forEach((id) => lastEventTimes.get(serverUrl).delete(id));
}

/** `time` is by `preciseNow`, here and below. A wall clock that is set back would make old events new. */
export function channelsWithEventsSince(serverUrl: string, time: number): string[] {
  return [...lastEventTimes.get(serverUrl).keys()].filter(
    (id) => !NOT_CHANNELS.includes(id) && hasEventSince(serverUrl, id, time),
  );
}

export function hasEventSince(serverUrl: string, channelId: string, time: number): boolean {
  return (lastEventTimes.get(serverUrl).get(channelId) ?? -Infinity) >= time;
}

/** Whether what arrived or was asked for at the given time is older than what a synchronisation has stored. */
export function isOvertaken(serverUrl: string, time: number): boolean {
  return time < newestSync.get(serverUrl).beganAt;
}
