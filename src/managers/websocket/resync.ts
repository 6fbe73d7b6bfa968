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
 * Call this when something from the server could not be fetched or stored. A synchronisation follows after 3 seconds.
 * The pause doubles each time that something fails again.
 */
export function synchroniseAgain(serverUrl: string): void {
  const resync = resyncs.get(serverUrl);
  const now = preciseNow();
  // A proxy may refuse a route that only events need. Each synchronisation succeeds then, and the next event fails
  // again: the pauses become short again only after a minute without a failure.
  if (resync.storedAt > resync.failedAt && now > resync.storedAt + MINUTE) {
    resync.failures = 0;
  }
  resync.failedAt = now;
  if (!resync.timer) {
    planSync(serverUrl, pauseAfter(resync.failures));
    resync.failures += 1;
  }
}

/**
 * Call this when nothing has failed, but the answers may have been too old. A synchronisation follows after 3 seconds,
 * however often this happens.
 */
export function synchroniseOnceMore(serverUrl: string): void {
  if (!resyncs.get(serverUrl).timer) {
    planSync(serverUrl, pauseAfter(0));
  }
}

function planSync(serverUrl: string, pause: number) {
  const resync = resyncs.get(serverUrl);
  resync.timer = setTimeout(() => {
    resync.timer = undefined;
    socketClients.get(serverUrl)?.noteGap();
  }, pause);
}

/** Runs the work, which fetches what an event tells of. If it fails for now, a synchronisation follows. */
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

/** Call this when too many events have come. All are dropped until a synchronisation begins, so that must not wait. */
export function synchroniseSoon(serverUrl: string): void {
  stopSynchronisingAgain(serverUrl);
  synchroniseAgain(serverUrl);
}

/** Call this when a synchronisation begins. It takes the place of the planned one. */
export function noteSyncBegins(serverUrl: string): void {
  const resync = resyncs.get(serverUrl);
  clearTimeout(resync.timer);
  resync.timer = undefined;
}

/** Call this when the synchronisation that began at `startedAt` has stored everything. */
export function noteEverythingStored(serverUrl: string, startedAt: number): void {
  resyncs.get(serverUrl).storedAt = startedAt;
}

export function stopSynchronisingAgain(serverUrl: string): void {
  resyncs.remove(serverUrl);
}
