import {socketClients} from '@/client/websocket/registry';
import {MINUTE} from '@/constants/durations';
import {preciseNow} from '@/platform/time';
import {isPassingFailure} from '@/utils/errors';
import {perServer} from '@/utils/per_server';
import {pauseAfter} from '@/utils/promises';

type Resync = {failures: number; failedAt: number; storedAt: number; timer?: ReturnType<typeof setTimeout>};

const resyncs = perServer(
  (): Resync => ({failures: 0, failedAt: 0, storedAt: 0}),
  ({timer}) => clearTimeout(timer),
);

/**
 * Call this when something from the server could not be stored. Another synchronisation follows, at first soon, and
 * then after longer and longer pauses until everything is stored.
 */
export function synchroniseAgain(serverUrl: string): void {
  const resync = resyncs.get(serverUrl);
  const now = preciseNow();
  // What fails again within a minute may do so for good, as when a proxy refuses a route that only events need.
  if (resync.storedAt > resync.failedAt && now > resync.storedAt + MINUTE) {
    resync.failures = 0;
  }
  resync.failedAt = now;
  if (!resync.timer) {
    const pause = pauseAfter(resync.failures);
    resync.failures += 1;
    resync.timer = setTimeout(() => {
      resync.timer = undefined;
      socketClients.get(serverUrl)?.noteGap();
    }, pause);
  }
}

/** For work that fetches what an event tells of: if that fails for now, a synchronisation brings it. */
export async function orSynchronise<T>(serverUrl: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (isPassingFailure(error)) {
      synchroniseAgain(serverUrl);
    }
    throw error;
  }
}

/** For events that were dropped: until the next synchronisation begins, so are all others. Earlier failures do not count. */
export function synchroniseSoon(serverUrl: string): void {
  stopSynchronisingAgain(serverUrl);
  synchroniseAgain(serverUrl);
}

/** Cancels the planned synchronisation, because the one that begins now fetches the same. */
export function noteSyncBegins(serverUrl: string): void {
  const resync = resyncs.get(serverUrl);
  clearTimeout(resync.timer);
  resync.timer = undefined;
}

/** For a synchronisation that began at that time. */
export function noteEverythingStored(serverUrl: string, startedAt: number): void {
  resyncs.get(serverUrl).storedAt = startedAt;
}

export function stopSynchronisingAgain(serverUrl: string): void {
  resyncs.remove(serverUrl);
}
