const UPPER_ENTRY = 'app';
const LONGEST_RETURN_MS = 500;

/**
 * Lets the browser's Back do what a phone's back key does: close the dialog, sheet, screen or tab that is on top.
 * The router's own history would know nothing of dialogs, and would lead to screens that have lost their data.
 *
 * So the app has just two entries, and stays on the upper one. Arriving on the lower one is a press of the key.
 */
export function makeBackTheBackKey(): void {
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  const isOnUpperEntry = () => history.state === UPPER_ENTRY;
  let address: string | URL | null | undefined;
  let returning: ReturnType<typeof setTimeout> | undefined;

  function showAddress() {
    clearTimeout(returning);
    returning = undefined;
    (isOnUpperEntry() ? replace : push)(UPPER_ENTRY, '', address);
  }

  history.go = () => {};
  history.pushState = history.replaceState = (_state, _title, url) => {
    address = url;
    if (!returning) {
      showAddress();
    }
  };

  window.addEventListener('popstate', (event) => {
    event.stopImmediatePropagation();
    if (isOnUpperEntry()) {
      showAddress();
    } else if (pressBackKey()) {
      // Not by a new entry: browsers pass over those that a page makes in answer to Back.
      history.forward();
      returning = setTimeout(showAddress, LONGEST_RETURN_MS);
    } else {
      history.back();
    }
  });
}

/** Whether somebody took it. */
function pressBackKey(): boolean {
  return !document.dispatchEvent(new KeyboardEvent('keydown', {key: 'Escape', cancelable: true}));
}
