import {emptyFunction} from './functions';
import {withTimeLimit} from './promises';

/** Runs one piece of work after another, in the order of the calls. A failure does not hold up the rest. */
export function oneByOne() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(work: () => Promise<T>): Promise<T> => {
    const result = last.then(work);
    last = result.catch(emptyFunction);
    return result;
  };
}

/**
 * Like `oneByOne`, with a line of its own for each key: work under one key does not wait for work under others.
 * Neighbours that are all `together` run at the same time.
 */
export function inOrder() {
  type Line = {
    ended: Promise<unknown>;
    /** What the newest work has waited for, if others may join it. */
    joined?: Promise<unknown>;
  };
  const lines = new Map<string, Line>();
  return <T>(keyParts: readonly string[], work: () => Promise<T>, {together = false} = {}): Promise<T> => {
    const key = JSON.stringify(keyParts);
    const {ended = Promise.resolve(), joined = ended} = lines.get(key) ?? {};
    const before = together ? joined : ended;
    const result = before.then(work);
    const forget = () => lines.get(key) === line && lines.delete(key);
    const line: Line = {ended: Promise.allSettled([ended, result]).then(forget), joined: together ? before : undefined};
    lines.set(key, line);
    return result;
  };
}

/**
 * Runs at most `atOnce` pieces of work under one key at the same time. The others wait in the order of the calls, and
 * what nobody wants any more waits for all of them. What takes longer than `patienceMs` goes on, but no longer holds up
 * the others.
 */
export function fewInTurn(atOnce: number, patienceMs: number) {
  type Work = {begin: () => Promise<unknown>; isWanted: () => boolean};
  const lines = new Map<string, {running: number; waiting: Work[]}>();
  return <T>(key: string, work: () => Promise<T>, isWanted = () => true): Promise<T> => {
    const line = lines.get(key) ?? {running: 0, waiting: []};
    lines.set(key, line);
    const beginNext = () => {
      if (line.running < atOnce && line.waiting.length > 0) {
        const wanted = line.waiting.findIndex((waiting) => waiting.isWanted());
        const [next] = line.waiting.splice(Math.max(0, wanted), 1);
        line.running++;
        withTimeLimit(next.begin(), patienceMs).then(end, end);
      }
    };
    const end = () => {
      line.running--;
      beginNext();
    };
    return new Promise((resolve) => {
      const begin = () => {
        const result = work();
        resolve(result);
        return result;
      };
      line.waiting.push({begin, isWanted});
      beginNext();
    });
  };
}
