import {inOrder} from '@/utils/in_order';
import {createServerStore} from '@/utils/store';

import type {ActionResult} from './frame';

/**
 * Something that the user can change again before the server has answered, such as whether a post is pinned. Changes of
 * one thing go to the server one after another, and what was changed again before its turn is not sent. So the last one
 * holds, whichever answer is late.
 */
export function createChangeable<Value>() {
  const underWay = createServerStore<{value: Value} | undefined>(undefined);
  const inTurn = inOrder();
  const orStored = (change: {value: Value} | undefined, stored: Value) => (change ? change.value : stored);

  return {
    /** What the user has chosen last: the value that is under way to the server, or else the stored one. */
    latest: (serverUrl: string, id: string, stored: Value) => orStored(underWay.of(serverUrl, id).get(), stored),

    useLatest: (serverUrl: string, id: string, stored: Value) =>
      orStored(underWay.of(serverUrl, id).useValue(), stored),

    /** `send` tells the server and stores. Gives its result, but a plain success once a newer change has taken over. */
    change(serverUrl: string, id: string, value: Value, send: () => Promise<ActionResult>): Promise<ActionResult> {
      const store = underWay.of(serverUrl, id);
      const change = {value};
      const isLatest = () => store.get() === change;
      store.set(change);
      return inTurn([serverUrl, id], async () => {
        const result = isLatest() ? await send() : {};
        if (!isLatest()) {
          return {};
        }
        store.set(undefined);
        return result;
      });
    },
  };
}
