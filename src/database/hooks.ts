import {type DependencyList, useCallback, useMemo, useSyncExternalStore} from 'react';
import {combineLatest, type Observable, type ObservedValueOf, type Subscription} from 'rxjs';

import {emptyFunction} from '@/utils/functions';
import {logError} from '@/utils/log';

import {Model} from './records/model';

/** React tells nobody when it drops a drawing. One that is not on screen after this time counts as dropped. */
const DROPPED_AFTER_MS = 1000;

/**
 * The newest value of a stream, or what `read` makes of it; `undefined` until the first one, also after a change of
 * `deps`. So `deps` name what the view is about, never a list that changes. Every emission draws again, also one of the
 * same record, but not one of the same text, number or switch.
 */
export function useObserved<T>(create: () => Observable<T>, deps: DependencyList): T | undefined;
export function useObserved<T, Shown>(
  create: () => Observable<T>,
  deps: DependencyList,
  read: (value: T) => Shown,
): Shown | undefined;
export function useObserved<T>(create: () => Observable<T>, deps: DependencyList, read?: (value: T) => unknown) {
  // oxlint-disable-next-line react/exhaustive-deps, react/use-memo -- the caller's list is the list
  const {subscribe, getNewest} = useMemo(() => new Listening(create(), read), deps);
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
  const subscribe = useCallback((redraw: () => void) => stored?.onChange(redraw) ?? emptyFunction, [stored]);
  useSyncExternalStore(subscribe, () => stored?.version);
  return record;
}

/** Listens while React draws: listening only in an effect, a view would draw blank first even when its value is known. */
class Listening<T> {
  private newest: {value: unknown} | undefined;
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

  readonly getNewest = () => this.newest;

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

  /** For the stream. */
  next(emitted: T) {
    const value = this.read ? this.read(emitted) : emitted;
    // Nothing yet and nothing at all are the same to a view. A record changes in place.
    if (value !== this.newest?.value || value instanceof Object) {
      this.newest = {value};
      this.redraw?.();
    }
  }

  error(error: unknown) {
    logError('An observed value failed', error);
  }

  private start() {
    this.subscription ??= this.source.subscribe(this);
  }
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
