// Many a server reads from copies of its database, which learn of a change a little later.

import {SECOND} from '@/constants/durations';
import {RETRY_DELAYS} from '@/constants/network';
import {isNotFound, isRefused} from '@/utils/errors';
import {perServer} from '@/utils/per_server';
import {delay} from '@/utils/promises';

import {inTurnOf, isOvertaken, NO_CHANNEL} from './turns';

/** After this time, the copies should have a change. Its event can come at once. */
export const LONGEST_LAG_MS = 2 * SECOND;

/** Whether what a synchronisation has stored must contain what an event told at the given time. */
export function isSynchronised(serverUrl: string, arrivedAt: number): boolean {
  return isOvertaken(serverUrl, arrivedAt + LONGEST_LAG_MS);
}

/**
 * Asks again for some seconds while the answer lacks what has just happened, or, without `isOld`, while it is a refusal.
 */
export async function untilCopied<T>(ask: () => Promise<T>, isOld: (answer: T) => boolean = isRefused): Promise<T> {
  for (const pause of RETRY_DELAYS) {
    const answer = await ask();
    if (!isOld(answer)) {
      return answer;
    }
    await delay(pause);
  }
  return ask();
}

/**
 * Deletes something, and asks again if the server does not find it: it may be gone, because only the answer to an earlier
 * request was lost, but it may also be too new to be found. There is no answer if it is gone.
 */
export async function untilGone<T>(remove: () => Promise<T>): Promise<T | undefined> {
  const removeIfThere = async () => {
    try {
      return {answer: await remove()};
    } catch (error) {
      if (!isNotFound(error)) {
        throw error;
      }
      return undefined;
    }
  };
  return (await untilCopied(removeIfThere, (removed) => !removed))?.answer;
}

/** For each thread or team, what will be fetched once more. */
const planned = perServer(() => new Map<string, () => Promise<unknown>>());

/**
 * Fetches once more what was fetched because of an event, as soon as the copies should have it: the first answer may have
 * lacked the change. After many events of the same thread or team, this happens once.
 */
export async function refetchOnceCopied(serverUrl: string, id: string, refetch: () => Promise<unknown>): Promise<void> {
  const refetches = planned.get(serverUrl).set(id, refetch);
  await delay(LONGEST_LAG_MS);
  if (refetches.get(id) === refetch) {
    refetches.delete(id);
    await inTurnOf(serverUrl, [NO_CHANNEL], refetch);
  }
}
