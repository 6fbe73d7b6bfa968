import {startDetached} from './detached';

type ServerQueueOptions = {waitMs: number; send: (serverUrl: string, keys: string[]) => Promise<unknown>};

/**
 * Gathers the keys that many views ask for, each once, and sends them when the asking pauses.
 * A key of another server sends the waiting ones first.
 */
export function serverQueue({waitMs, send}: ServerQueueOptions): (serverUrl: string, key: string) => void {
  let waiting: {serverUrl: string; keys: Set<string>} | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function flush() {
    const batch = waiting;
    waiting = undefined;
    if (batch) {
      startDetached(send(batch.serverUrl, [...batch.keys]), 'A queued request');
    }
  }

  return (serverUrl, key) => {
    if (waiting?.serverUrl !== serverUrl) {
      flush();
    }
    waiting ??= {serverUrl, keys: new Set()};
    waiting.keys.add(key);
    clearTimeout(timer);
    timer = setTimeout(flush, waitMs);
  };
}
