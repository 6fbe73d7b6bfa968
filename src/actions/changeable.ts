import {inOrder} from '@/utils/in_order';
import {createServerStore} from '@/utils/store';

import type {ActionResult} from './frame';

/**
 * Something that the user can change again before the server has answered, such as whether a post is pinned. Changes of
 * one thing go to the server one after another, and what was changed again before its turn is not sent. So the last one
 * holds, whichever answer is late.
 */
export function createChangeable<Value>() {
  type Change = {value: Value};
  /** The changes under way, by the id of the thing. */
  const underWay = createServerStore<ReadonlyMap<string, Change>>(new Map());
  const inTurn = inOrder();
  const orStored = (change: Change | undefined, stored: Value) => (change ? change.value : stored);

  return {
    /** What the user has chosen last: the value that is under way to the server, or else the stored one. */
    latest: (serverUrl: string, id: string, stored: Value) => orStored(underWay.of(serverUrl).get().get(id), stored),

    useLatest: (serverUrl: string, id: string, stored: Value) =>
      orStored(
        underWay.of(serverUrl).useValue((changes) => changes.get(id)),
        stored,
      ),

    /** All that is under way, by id. For a list, so that its rows need not listen. */
    useAll: (serverUrl: string) => underWay.of(serverUrl).useValue(),

    /** The ids under way that start with `beginning`, without it and joined by blanks. */
    useIds: (serverUrl: string, beginning: string) =>
      underWay.of(serverUrl).useValue((changes) =>
        [...changes.keys()]
          .filter((id) => id.startsWith(beginning))
          .map((id) => id.slice(beginning.length))
          .join(' '),
      ),

    /**
     * `send` tells the server and stores the value. Gives its result, or a plain success once a newer change has taken
     * over.
     */
    change(serverUrl: string, id: string, value: Value, send: () => Promise<ActionResult>): Promise<ActionResult> {
      const store = underWay.of(serverUrl);
      const change = {value};
      const isLatest = () => store.get().get(id) === change;
      store.set(new Map(store.get()).set(id, change));
      return inTurn([serverUrl, id], async () => {
        const result = isLatest() ? await send() : {};
        if (!isLatest()) {
          return {};
        }
        store.set(new Map([...store.get()].filter(([key]) => key !== id)));
        return result;
      });
    },
  };
}
