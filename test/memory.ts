// Import this before the app's modules, which register their memories as they load.

import type * as PerServerModule from '@/utils/per_server';
import type * as StoreModule from '@/utils/store';

type Read = (serverUrl: string) => unknown;

const mockMemory = {
  /** The values of `createStore`, which belong to no server. */
  shared: new Array<() => unknown>(),
  /** The values of `createServerStore` that are no longer the initial ones. */
  ofServers: new Array<Read>(),
  /** What `perServer` holds. Every handler leaves something there, even if nothing has changed for the user. */
  workings: new Array<Read>(),
};

/** All that the app's modules remember. Lint forbids other ways to remember something about a server. */
export const memory = mockMemory;

jest.mock('@/utils/store', () => {
  const actual = jest.requireActual<typeof StoreModule>('@/utils/store');
  return {
    ...actual,
    createStore(initial: unknown) {
      const store = actual.createStore(initial);
      mockMemory.shared.push(store.get);
      return store;
    },
    createServerStore(initial: unknown) {
      const servers = actual.createServerStore(initial);
      const ids = new Map<string, Set<string>>();
      mockMemory.ofServers.push((url) =>
        [...(ids.get(url) ?? [])].flatMap((id) => {
          const value = servers.of(url, id).get();
          return value === initial ? [] : [[id, value]];
        }),
      );
      return {
        ...servers,
        of(url: string, id = '') {
          ids.set(url, (ids.get(url) ?? new Set()).add(id));
          return servers.of(url, id);
        },
      };
    },
  };
});

jest.mock('@/utils/per_server', () => {
  const actual = jest.requireActual<typeof PerServerModule>('@/utils/per_server');
  return {
    perServer(make: Read, end?: (value: unknown) => void) {
      const servers = actual.perServer((url) => {
        const count = mockMemory.shared.length;
        const value = make(url);
        // Stores that were created meanwhile belong to the server, not to the shared ones.
        mockMemory.shared.length = count;
        return value;
      }, end);
      mockMemory.workings.push((url) => servers.peek(url));
      return servers;
    },
  };
});
