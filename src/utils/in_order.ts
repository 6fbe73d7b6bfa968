import {emptyFunction} from './functions';

/** Runs one piece of work after another, in the order of the calls. A failure does not hold up the rest. */
export function oneByOne() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(work: () => Promise<T>): Promise<T> => {
    const result = last.then(work);
    last = result.catch(emptyFunction);
    return result;
  };
}

/** The same for each key: work under one key does not wait for work under others. */
export function inOrder() {
  const lastByKey = new Map<string, Promise<unknown>>();
  return <T>(keyParts: readonly string[], work: () => Promise<T>): Promise<T> => {
    const key = JSON.stringify(keyParts);
    const result = (lastByKey.get(key) ?? Promise.resolve()).then(work);
    const forget = () => lastByKey.get(key) === ended && lastByKey.delete(key);
    const ended: Promise<unknown> = result.then(forget, forget);
    lastByKey.set(key, ended);
    return result;
  };
}
