import {useSyncExternalStore} from 'react';
import {BehaviorSubject, type Observable} from 'rxjs';

import {perServer} from './per_server';

export type Store<T> = {
  get: () => T;
  /** Publishes a new value. The old one is never changed in place, so comparing by identity works. */
  set: (value: T) => void;
  /** Tells the value at once, and each later one. */
  observe: () => Observable<T>;
  useValue: () => T;
};

/** A value in memory that code and screens can follow. */
export function createStore<T>(initial: T): Store<T> {
  const subject = new BehaviorSubject(initial);
  const get = () => subject.value;
  const subscribe = (onChange: () => void) => {
    const subscription = subject.subscribe(onChange);
    return () => subscription.unsubscribe();
  };
  return {
    get,
    set: (value) => subject.next(value),
    observe: () => subject.asObservable(),
    useValue: () => useSyncExternalStore(subscribe, get),
  };
}

export type ServerStore<T> = {
  /** The store of a server, or of one thing on it. */
  of(serverUrl: string, id?: string): Store<T>;
  /** Puts all of the server's stores back to the initial value. Whoever follows one goes on following it. */
  removeServer(serverUrl: string): void;
};

export function createServerStore<T>(initial: T): ServerStore<T> {
  const servers = perServer(() => new Map<string, Store<T>>());
  return {
    of(serverUrl, id = '') {
      const stores = servers.get(serverUrl);
      const store = stores.get(id) ?? createStore(initial);
      stores.set(id, store);
      return store;
    },
    removeServer(serverUrl) {
      servers.peek(serverUrl)?.forEach((store) => store.set(initial));
    },
  };
}
