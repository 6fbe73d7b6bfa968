import {useCallback, useSyncExternalStore} from 'react';

import {Emitter} from './events/emitter';
import type {Subscription} from './types';

export type Listen<Payload extends unknown[]> = (listener: (...payload: Payload) => void) => Subscription;

type Signal<Payload extends unknown[]> = {on: Listen<Payload>; emit: (...payload: Payload) => void};

/** One kind of event of a driver. The name stands in the log when a listener throws. */
export function createSignal<Payload extends unknown[] = []>(name: string): Signal<Payload> {
  const emitter = new Emitter<Record<string, Payload>>();
  return {on: (listener) => emitter.on(name, listener), emit: (...payload) => emitter.emit(name, ...payload)};
}

export type Fact<Value> = {get: () => Value; set: (value: Value) => void; onChange: Listen<[Value]>};

/** A value of the device that tells its listeners of real changes only. */
export function createFact<Value>(name: string, initial: Value): Fact<Value> {
  const changed = createSignal<[Value]>(name);
  let current = initial;
  return {
    get: () => current,
    set(value) {
      if (value !== current) {
        current = value;
        changed.emit(value);
      }
    },
    onChange: changed.on,
  };
}

/** What `read` answers, drawn again at each signal. `listen` must be the same function at every drawing. */
export function useSignal<Value>(listen: (listener: () => void) => Subscription, read: () => Value): Value {
  const subscribe = useCallback(
    (listener: () => void) => {
      const subscription = listen(listener);
      return () => subscription.remove();
    },
    [listen],
  );
  return useSyncExternalStore(subscribe, read);
}
