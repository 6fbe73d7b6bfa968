import {isRecord} from '@/utils/type_tests';

/** Tells this page's entries from those that were made before a reload. */
const page = performance.timeOrigin;

/** The screens of before a reload have lost their data, so the browser's Back and Forward pass them over. */
export function skipEarlierHistory(): void {
  for (const method of ['pushState', 'replaceState'] as const) {
    const write = history[method].bind(history);
    history[method] = (state, ...rest) => write({...state, page}, ...rest);
  }
  window.addEventListener('popstate', (event) => {
    if (!isRecord(event.state) || event.state.page !== page) {
      event.stopImmediatePropagation();
      history.back();
    }
  });
}
