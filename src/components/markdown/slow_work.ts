import {useEffect, useState} from 'react';

import {startDetached} from '@/utils/detached';
import {oneByOne} from '@/utils/in_order';
import {delay} from '@/utils/promises';

const MOST_KEPT = 200;

/** Work runs one piece at a time, with a pause before each, because a message may contain a hundred formulas. */
const inTurn = oneByOne();

/**
 * Makes a hook for work that is too slow for a drawing, or must load its code first. The hook gives `undefined` until
 * the result is there. The latest results are kept, so that a row that scrolls in again has them at once.
 */
export function slowWork<Args extends unknown[], Result>(work: (...args: Args) => Promise<Result>) {
  const kept = new Map<string, Result>();

  async function resultOf(key: string): Promise<Result> {
    const args: Args = JSON.parse(key);
    const result = kept.get(key) ?? (await work(...args));
    kept.set(key, result);
    if (kept.size > MOST_KEPT) {
      const [oldest] = kept.keys();
      kept.delete(oldest);
    }
    return result;
  }

  return function useSlowWork(...args: Args): Result | undefined {
    const key = JSON.stringify(args);
    const [done, setDone] = useState(() => ({key, result: kept.get(key)}));
    const result = done.key === key ? done.result : undefined;

    useEffect(() => {
      let isWanted = result === undefined;
      const turn = inTurn(async () => {
        if (isWanted) {
          await delay(0);
          const found = await resultOf(key);
          setDone((before) => (isWanted ? {key, result: found} : before));
        }
      });
      startDetached(turn, 'Preparing a part of a message');
      return () => {
        isWanted = false;
      };
    }, [key, result]);

    return result;
  };
}
