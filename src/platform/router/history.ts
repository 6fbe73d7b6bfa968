import {isRecord} from '@/utils/type_tests';

/** Tells this page's entries from those that were made before a reload. */
const page = performance.timeOrigin;

/**
 * Lets the browser's history lead only to screens that are still open. One that was closed, replaced, or open before
 * a reload has lost its data and perhaps its server: Forward returns from it, and Back passes it over.
 */
export function skipClosedScreens(canGoBack: () => boolean): void {
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  const go = history.go.bind(history);
  let shown = {depth: 0, state: {}, url: location.href};
  let isMovedByRouter = false;

  function write(how: typeof push, depth: number, state: object | null, url?: string | URL | null) {
    how({...state, page, depth}, '', url);
    shown = {depth, state: history.state, url: location.href};
  }
  history.pushState = (state, _title, url) => write(push, shown.depth + 1, state, url);
  history.replaceState = (state, _title, url) => write(replace, shown.depth, state, url);
  history.go = (steps) => {
    isMovedByRouter = true;
    go(steps);
  };

  window.addEventListener('popstate', (event) => {
    const depth = isRecord(event.state) && event.state.page === page ? Number(event.state.depth) : -1;
    const isOpen = depth >= 0 && depth < shown.depth && (isMovedByRouter || canGoBack());
    isMovedByRouter = false;
    if (isOpen) {
      shown = {depth, state: event.state, url: location.href};
      return;
    }
    event.stopImmediatePropagation();
    if (depth < shown.depth) {
      // Should nothing lie before this entry, the tab stays on it.
      replace(shown.state, '', shown.url);
    }
    if (depth !== shown.depth) {
      history.back();
    }
  });
}
