import {wroteLast} from '@/utils/hands';

import {titleIn} from './panels';

/** By then the page has its title, and the focus its place. */
const SETTLED_MS = 200;
/** Screen readers ask later what a change was, on a busy machine much later. */
const HEARD_MS = 300;

let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Has screen readers say the title of the page that opens, and then what has the focus there. When the page before it
 * goes, they can have found the new focus by themselves and say nothing of it. The focus itself stays where it is.
 */
export function sayPage(): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    const holder = document.activeElement;
    const title = holder && titleAround(holder);
    // The field of a list points to the chosen row. Whoever writes already knows where.
    if (title && !holder.ariaActiveDescendantElement && !wroteLast()) {
      holder.ariaActiveDescendantElement = title;
      setTimeout(() => {
        // By now a list may have put its chosen row there.
        if (holder.ariaActiveDescendantElement === title) {
          holder.ariaActiveDescendantElement = null;
        }
      }, HEARD_MS);
    }
  }, SETTLED_MS);
}

function titleAround({parentElement}: Element): HTMLElement | undefined {
  return parentElement ? (titleIn(parentElement) ?? titleAround(parentElement)) : undefined;
}
