import type {Subscription} from '@/platform/types';
import {logError} from '@/utils/log';

type Listener<Payload extends unknown[]> = (...payload: Payload) => void;
type Entry<Payload extends unknown[]> = {listener: Listener<Payload>; once: boolean};

/** Tells those who listen at the moment of an event, at once. A listener that throws is logged and stops nobody. */
export class Emitter<Events extends Record<keyof Events, unknown[]>> {
  // A list is replaced, never changed, so that an emission is not disturbed by what its listeners do.
  private entries: {[N in keyof Events]?: Entry<Events[N]>[]} = Object.create(null);

  on<N extends keyof Events>(name: N, listener: Listener<Events[N]>): Subscription {
    return this.add(name, {listener, once: false});
  }

  once<N extends keyof Events>(name: N, listener: Listener<Events[N]>): Subscription {
    return this.add(name, {listener, once: true});
  }

  off<N extends keyof Events>(name: N, listener: Listener<Events[N]>): void {
    this.drop(name, (entry) => entry.listener === listener);
  }

  emit<N extends keyof Events>(name: N, ...payload: Events[N]): void {
    const entries = this.entries[name] ?? [];
    this.drop(name, (entry) => entry.once);
    for (const {listener} of entries) {
      try {
        listener(...payload);
      } catch (error) {
        logError(`A listener of ${String(name)} failed`, error);
      }
    }
  }

  removeAllListeners(name?: keyof Events): void {
    if (name === undefined) {
      this.entries = Object.create(null);
    } else {
      delete this.entries[name];
    }
  }

  private add<N extends keyof Events>(name: N, entry: Entry<Events[N]>): Subscription {
    this.entries[name] = [...(this.entries[name] ?? []), entry];
    return {remove: () => this.drop(name, (other) => other === entry)};
  }

  private drop<N extends keyof Events>(name: N, isDropped: (entry: Entry<Events[N]>) => boolean) {
    this.entries[name] = this.entries[name]?.filter((entry) => !isDropped(entry));
  }
}
