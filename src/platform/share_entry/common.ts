import {sessionValue} from '@/platform/session_value';
import {createSignal} from '@/platform/signal';

import type {SharedItem, ShareEntryDriver} from './index';

const sharedItems = sessionValue<SharedItem[]>('shared items');
const opened = createSignal('share opened');

/** The share that is open where no other app hands one over. */
export const openShare: Omit<ShareEntryDriver, 'stepBack'> = {
  isOpen: () => sharedItems.get() !== undefined,
  onOpen: opened.on,
  async getSharedData() {
    const items = sharedItems.get() ?? [];
    if (!items.every(({isString, value}) => isString || /^(blob|data):/.test(value))) {
      throw new Error("A share that could name the app's own files was refused.");
    }
    return items;
  },
  clear: () => sharedItems.set(undefined),
};

export function share(items: SharedItem[]): void {
  sharedItems.set(items);
  opened.emit();
}
