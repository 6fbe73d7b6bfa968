import {useSyncExternalStore} from 'react';
import {BehaviorSubject, type Observable} from 'rxjs';

import {onServerForgotten} from './server_memory';

export type Store<T> = {
  get: () => T;
  /** Publishes a new value. The old one is never changed in place, so comparing by identity works. */
  set: (value: T) => void;
  /** Tells the value at once, and each later one. */
  observe: () => Observable<T>;
  /** With `read`, only a part of the value: the view is not drawn again for the rest. */
  useValue: {(): T; <Part>(read: (value: T) => Part): Part};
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
    useValue: <Part>(read?: (value: T) => Part) => useSyncExternalStore(subscribe, () => (read ? read(get()) : get())),
  };
}

export type ServerStore<T> = {
  /** The store of a server, or of one thing on it. */
  of(serverUrl: string, id?: string): Store<T>;
  /** Puts all of the server's stores back to the initial value. Whoever follows one goes on following it. */
  removeServer(serverUrl: string): void;
};

/** Keeps values until the server's session ends. */
export function createServerStore<T>(initial: T): ServerStore<T> {
  const servers = new Map<string, Map<string, Store<T>>>();
  const removeServer = (serverUrl: string) => servers.get(serverUrl)?.forEach((store) => store.set(initial));
  onServerForgotten(removeServer);
  return {
    of(serverUrl, id = '') {
      const stores = servers.get(serverUrl) ?? new Map<string, Store<T>>();
      servers.set(serverUrl, stores);
      const store = stores.get(id) ?? createStore(initial);
      stores.set(id, store);
      return store;
    },
    removeServer,
  };
}
