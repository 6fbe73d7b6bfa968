import {type DependencyList, useCallback, useMemo, useSyncExternalStore} from 'react';
import {combineLatest, type Observable, type ObservedValueOf, type Subscription} from 'rxjs';

import {logError} from '@/utils/log';

import {Model} from './records/model';

/** React tells nobody when it drops a drawing. One that is not on screen after this time counts as dropped. */
const DROPPED_AFTER_MS = 1000;

/**
 * The newest value of a stream; `undefined` until the first one, also after a change of `deps`. So `deps` name what
 * the view is about, never a list that changes. Every emission draws again, also one of the same record.
 */
export function useObserved<T>(create: () => Observable<T>, deps: DependencyList): T | undefined {
  // oxlint-disable-next-line react/exhaustive-deps, react/use-memo -- the caller's list is the list
  const {subscribe, getNewest} = useMemo(() => listenTo(create()), deps);
  return useSyncExternalStore(subscribe, getNewest)?.value;
}

/** The values of all sources once each of them has spoken, for whatever takes a starting state from stored values. */
export function useObservedAll<Sources extends Record<string, Observable<unknown>>>(
  createSources: () => Sources,
  deps: DependencyList,
): {[Name in keyof Sources]: ObservedValueOf<Sources[Name]>} | undefined {
  return useObserved(() => combineLatest(createSources()), deps);
}

/** Gives the record back, and draws again on each change of a stored one. */
export function useRecord<T>(record: T): T {
  const stored = record instanceof Model ? record : undefined;
  const subscribe = useCallback(
    (redraw: () => void) => {
      const subscription = stored?.observe().subscribe(redraw);
      return () => subscription?.unsubscribe();
    },
    [stored],
  );
  useSyncExternalStore(subscribe, () => stored?.version);
  return record;
}

/** Listens while React draws: listening only in an effect, a view would draw blank first even when its value is known. */
function listenTo<T>(source: Observable<T>) {
  let newest: {value: T} | undefined;
  let redraw: (() => void) | undefined;
  let subscription: Subscription | undefined;

  function start() {
    subscription ??= source.subscribe({
      next(value) {
        // Nothing yet and nothing at all are the same to a view.
        if (value === undefined && newest?.value === undefined) {
          return;
        }
        newest = {value};
        redraw?.();
      },
      error: (error: unknown) => logError('An observed value failed', error),
    });
  }

  function stop() {
    subscription?.unsubscribe();
    subscription = redraw = undefined;
  }

  start();
  const begun = stopWhenDropped(stop);

  return {
    getNewest: () => newest,
    subscribe: (onChange: () => void) => {
      begun.stop = undefined;
      redraw = onChange;
      start();
      return stop;
    },
  };
}

type Begun = {stop?: () => void};

/** The streams of the drawing that is being made. They share one timer: a list can begin a hundred at once. */
let begunTogether: Begun[] = [];

/** What is shown takes its `stop` back. A browser keeps a timer's function long after its time, with all it can reach. */
function stopWhenDropped(stop: () => void): Begun {
  if (begunTogether.length === 0) {
    const together = begunTogether;
    setTimeout(() => together.forEach((begun) => begun.stop?.()), DROPPED_AFTER_MS);
    queueMicrotask(() => {
      begunTogether = [];
    });
  }
  const begun = {stop};
  begunTogether.push(begun);
  return begun;
}
