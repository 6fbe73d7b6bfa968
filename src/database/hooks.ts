import {type DependencyList, useCallback, useMemo, useSyncExternalStore} from 'react';
import {combineLatest, type Observable, type ObservedValueOf, type Subscription} from 'rxjs';

import {emptyFunction} from '@/utils/functions';
import {logError} from '@/utils/log';

import {Model} from './records/model';

/** React does not tell when it discards a render. A view that is not on screen after this time counts as discarded. */
const DROPPED_AFTER_MS = 1000;

/**
 * Returns the newest value of a stream, or what `read` makes of it. It is `undefined` until the first value comes, and
 * again after each change of `deps`: put in `deps` what the view is about, never a list that changes. The view is drawn
 * again for every record or list that the stream emits, and for a text, number or boolean only when it differs. A
 * stream that fails before its first value fails the view, which the nearest `ErrorBoundary` replaces.
 */
export function useObserved<T>(create: () => Observable<T>, deps: DependencyList): T | undefined;
export function useObserved<T, Shown>(
  create: () => Observable<T>,
  deps: DependencyList,
  read: (value: T) => Shown,
): Shown | undefined;
export function useObserved<T>(create: () => Observable<T>, deps: DependencyList, read?: (value: T) => unknown) {
  // oxlint-disable-next-line react/exhaustive-deps, react/use-memo -- the caller lists the dependencies
  const {subscribe, getNewest} = useMemo(() => new Listening(create(), read), deps);
  return useSyncExternalStore(subscribe, getNewest)?.value;
}

/** The values of all sources, once each has emitted one. For views that take their initial state from stored values. */
export function useObservedAll<Sources extends Record<string, Observable<unknown>>>(
  createSources: () => Sources,
  deps: DependencyList,
): {[Name in keyof Sources]: ObservedValueOf<Sources[Name]>} | undefined {
  return useObserved(() => combineLatest(createSources()), deps);
}

/** Returns the record itself, and draws the view again after each change of a stored one. */
export function useRecord<T>(record: T): T {
  const stored = record instanceof Model ? record : undefined;
  const subscribe = useCallback((redraw: () => void) => stored?.onChange(redraw) ?? emptyFunction, [stored]);
  useSyncExternalStore(subscribe, () => stored?.version);
  return record;
}

/** Subscribes while React renders. An effect would be too late: the view would first be drawn without a known value. */
class Listening<T> {
  private newest: {value: unknown} | undefined;
  private failure: {error: unknown} | undefined;
  private redraw: (() => void) | undefined;
  private subscription: Subscription | undefined;
  private readonly begun: Begun;

  constructor(
    private readonly source: Observable<T>,
    private readonly read?: (value: T) => unknown,
  ) {
    this.start();
    this.begun = stopWhenDropped(this.stop);
  }

  /** Throws where a view would wait for ever, and stay blank without a word. */
  readonly getNewest = () => {
    if (this.failure && !this.newest) {
      throw this.failure.error;
    }
    return this.newest;
  };

  readonly subscribe = (redraw: () => void) => {
    this.begun.stop = undefined;
    this.redraw = redraw;
    this.start();
    return this.stop;
  };

  readonly stop = () => {
    this.subscription?.unsubscribe();
    this.subscription = this.redraw = undefined;
  };

  /** The stream calls this and `error`. */
  next(emitted: T) {
    const value = this.read ? this.read(emitted) : emitted;
    // A view draws the same for `undefined` as for no value yet. An object may be the same and yet have changed.
    if (value !== this.newest?.value || value instanceof Object) {
      this.newest = {value};
      this.redraw?.();
    }
  }

  error(error: unknown) {
    logError('An observed value failed', error);
    this.failure = {error};
    this.redraw?.();
  }

  private start() {
    this.subscription ??= this.source.subscribe(this);
  }
}

type Begun = {stop?: () => void};

/** The streams that the current render has started. They share one timer, since a list can start a hundred at once. */
let begunTogether: Begun[] = [];

/**
 * Calls `stop` later, unless the view has come on screen and removed it. It is removed rather than ignored because a
 * browser keeps a timer's function, with all that it can reach, long after it has run.
 */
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
