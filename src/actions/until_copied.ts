// Many a server reads from copies of its database, which learn of a change a little later.

import {RETRY_DELAYS} from '@/constants/network';
import {isNotFound, isRefused} from '@/utils/errors';
import {delay} from '@/utils/promises';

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
