import {startDetached} from '@/utils/detached';

import {whenIdle} from '../time';
import type {Timer} from '../types';

/** The user may press Back this many times without a click in between. */
const SPARE_ENTRIES = 10;

/**
 * Lets the browser's Back do what a phone's back key does: close the dialog, sheet, screen or tab that is on top.
 * The router's own history would know nothing of dialogs, and would lead to screens that have lost their data.
 *
 * So the app has some entries that are all alike. Arriving on a lower one is a press of the key. The next click puts
 * new entries above it, and not the press itself: browsers skip those that a page adds in answer to Back.
 */
export function makeBackTheBackKey(): void {
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  const go = history.go.bind(history);
  const currentEntry = () => Number(history.state) || 0;
  // A reload in the first moments keeps the number of the uppermost entry, but not the entries below it.
  let entry = Math.min(currentEntry(), window.navigation?.currentEntry?.index ?? history.length - 1);
  let address: string | URL | null | undefined;
  let returning: Timer | undefined;

  function addEntries() {
    returning?.cancel();
    while (entry < SPARE_ENTRIES) {
      push(++entry, '', address);
    }
  }

  async function goBack(presses: number) {
    returning?.cancel();
    for (let press = 0; press < presses; press++) {
      if (!pressBackKey()) {
        leave();
        return;
      }
      // What this press has uncovered must be there before the next one is handled.
      await Promise.resolve();
    }
    if (entry < 2) {
      // Somebody uses the keys alone. The upper entries are still there, but a press during this move would be lost.
      returning = whenIdle(() => go(SPARE_ENTRIES - entry));
    }
  }

  /** Goes to the lowest entry first. A larger step at once would do nothing if there is no other page below. */
  function leave() {
    if (entry > 0) {
      go(-entry);
    } else {
      history.back();
    }
  }

  // The router steps back when a screen closes, and keeps a listener until it hears of that.
  history.go = () => window.dispatchEvent(new PopStateEvent('popstate'));
  history.pushState = history.replaceState = (_state, _title, url) => {
    address = url;
    replace(entry, '', address);
  };

  window.addEventListener('popstate', (event) => {
    if (!event.isTrusted) {
      // This event is meant for the router: nobody has pressed Back.
      return;
    }
    event.stopImmediatePropagation();
    const presses = entry - currentEntry();
    entry = currentEntry();
    replace(entry, '', address);
    if (presses > 0) {
      startDetached(goBack(presses), 'Going back');
    }
  });

  replace(entry, '');
  addEntries();
  window.addEventListener('click', ({isTrusted}) => isTrusted && addEntries(), true);
}

/** Tells whether anything has handled the key. */
function pressBackKey(): boolean {
  return !document.dispatchEvent(new KeyboardEvent('keydown', {key: 'Escape', cancelable: true}));
}
