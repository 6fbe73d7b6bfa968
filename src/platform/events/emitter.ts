import type {Subscription} from '@/platform/types';
import {logError} from '@/utils/log';

type Listener<Payload extends unknown[]> = (...payload: Payload) => void;
type Entry<Payload extends unknown[]> = {listener: Listener<Payload>};

/** Calls the present listeners at once. If one of them throws, the error is logged and the others still run. */
export class Emitter<Events extends Record<keyof Events, unknown[]>> {
  // Lists are replaced and never changed, so that listeners can come and go during an event.
  private entries: {[N in keyof Events]?: Entry<Events[N]>[]} = Object.create(null);

  on<N extends keyof Events>(name: N, listener: Listener<Events[N]>): Subscription {
    const entry = {listener};
    this.entries[name] = [...(this.entries[name] ?? []), entry];
    return {
      remove: () => {
        this.entries[name] = this.entries[name]?.filter((other) => other !== entry);
      },
    };
  }

  emit<N extends keyof Events>(name: N, ...payload: Events[N]): void {
    for (const {listener} of this.entries[name] ?? []) {
      try {
        listener(...payload);
      } catch (error) {
        logError(`A listener of ${String(name)} failed`, error);
      }
    }
  }

  removeAllListeners(): void {
    this.entries = Object.create(null);
  }
}
