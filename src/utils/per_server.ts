import {onServerForgotten} from './server_memory';

type PerServer<T> = {
  /** The server's value, made on first use. */
  get(serverUrl: string): T;
  /** The server's value if it has one; makes none. */
  peek(serverUrl: string): T | undefined;
  remove(serverUrl: string): void;
  serverUrls(): string[];
};

/**
 * One value for each server, until its session ends. `end` sees a value as it is removed, to clear its timers and
 * subscriptions.
 */
export function perServer<T>(make: (serverUrl: string) => T, end?: (value: T) => void): PerServer<T> {
  const values = new Map<string, T>();
  const remove = (serverUrl: string) => {
    const value = values.get(serverUrl);
    values.delete(serverUrl);
    if (value !== undefined) {
      end?.(value);
    }
  };
  onServerForgotten(remove);
  return {
    get(serverUrl) {
      const value = values.get(serverUrl) ?? make(serverUrl);
      values.set(serverUrl, value);
      return value;
    },
    peek: (serverUrl) => values.get(serverUrl),
    remove,
    serverUrls: () => [...values.keys()],
  };
}
