import {startDetached} from '@/utils/detached';

import {startTimer, whenIdle} from '../time';
import type {Timer} from '../types';

/** The user may press Back this many times before the app has handled the first press. */
const SPARE_ENTRIES = 4;
const SERIES_ENDS_MS = 500;

/**
 * Lets the browser's Back do what a phone's back key does: close the dialog, sheet, screen or tab that is on top.
 * The router's own history would know nothing of dialogs, and would lead to screens that have lost their data.
 *
 * So the app has a few entries that are all alike, and stays on the uppermost. Arriving on a lower one is a press of the
 * key. With only one lower entry, the second of two quick presses would leave the app on a slow phone.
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

  function showAddress() {
    replace(entry, '', address);
    while (!returning && entry < SPARE_ENTRIES) {
      push(++entry, '', address);
    }
  }

  function stopReturning() {
    returning?.cancel();
    returning = undefined;
  }

  async function goBack(presses: number) {
    stopReturning();
    // Goes forward and adds no new entries, because browsers skip those that a page adds in answer to Back.
    const returnToTop = () => go(SPARE_ENTRIES - entry);
    // A press during the return would count twice or not at all. So the return waits until no more presses follow,
    // unless hardly any entry is left for them.
    returning = entry > 1 ? startTimer(SERIES_ENDS_MS, returnToTop) : whenIdle(returnToTop);
    for (let press = 0; press < presses; press++) {
      if (!pressBackKey()) {
        stopReturning();
        leave();
        return;
      }
      // What this press has uncovered must be there before the next one is handled.
      await Promise.resolve();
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
    showAddress();
  };

  window.addEventListener('popstate', (event) => {
    if (!event.isTrusted) {
      // This event is meant for the router: nobody has pressed Back.
      return;
    }
    event.stopImmediatePropagation();
    const presses = entry - currentEntry();
    entry = currentEntry();
    if (presses > 0) {
      replace(entry, '', address);
      startDetached(goBack(presses), 'Going back');
    } else if (entry === SPARE_ENTRIES) {
      stopReturning();
      showAddress();
    }
  });
}

/** Tells whether anything has handled the key. */
function pressBackKey(): boolean {
  return !document.dispatchEvent(new KeyboardEvent('keydown', {key: 'Escape', cancelable: true}));
}
