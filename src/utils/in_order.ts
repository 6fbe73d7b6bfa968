import {groupBy, mergeMap, Subject} from 'rxjs';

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
 * The same for each key: work under one key does not wait for work under others. Neighbours that are all `together` run at
 * the same time.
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
 * Runs at most so many pieces of work with the same key at once, and the others after them in the order of the calls. What
 * takes longer than `patienceMs` goes on, but no longer holds up the others.
 */
export function fewInTurn(atOnce: number, patienceMs: number) {
  const line = new Subject<{key: string; begin: () => Promise<unknown>}>();
  const ofEachKey = line.pipe(groupBy(({key}) => key));
  ofEachKey.pipe(mergeMap((same) => same.pipe(mergeMap(({begin}) => begin(), atOnce)))).subscribe();
  return <T>(key: string, work: () => Promise<T>) =>
    new Promise<T>((resolve) => {
      const begin = () => {
        const result = work();
        resolve(result);
        return withTimeLimit(result, patienceMs).catch(emptyFunction);
      };
      line.next({key, begin});
    });
}
