import {wroteLast} from '@/utils/hands';

import {isField} from '../../browser_field';
import {hiddenFieldIsThere} from '../../composer_input/browser_hidden_field';
import {enterPanel, titleIn} from './panels';

/** After this time the page has its title, and the focus its place. */
const SETTLED_MS = 200;
/** Screen readers ask later what a change was, on a busy machine much later. */
const HEARD_MS = 300;

let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Has screen readers say the title of the page that opens, and then what has the focus there. By themselves they would
 * often say neither, because the focus was there before the last page had gone.
 *
 * For a moment, the focused element names the title as the one that is active in it. The focus itself stays, unless it
 * was led into the given page by keys.
 */
export function sayPage(page?: unknown): void {
  clearTimeout(timer);
  // The hidden field, which takes the letters until the page has its own, has said the name of what was pressed.
  if (!hiddenFieldIsThere()) {
    timer = setTimeout(() => {
      enterPanel(page);
      pointToTitle();
    }, SETTLED_MS);
  }
}

function pointToTitle() {
  const holder = document.activeElement;
  const title = titleIn(holder?.closest('[role="dialog"], [data-beside]') ?? document.body);
  // The field above a list names the chosen row in this way. And whoever writes already knows where they are.
  if (!holder || !title || holder.ariaActiveDescendantElement || wroteLast()) {
    return;
  }
  holder.ariaActiveDescendantElement = title;
  if (isField(holder)) {
    // The title must pass for a field, too, or Orca takes the next letters as commands. But no Tab or press may lead
    // there.
    title.contentEditable = 'true';
    title.tabIndex = -1;
    title.style.pointerEvents = 'none';
  }
  setTimeout(() => {
    title.removeAttribute('contenteditable');
    title.removeAttribute('tabindex');
    title.style.pointerEvents = '';
    // By now a list may have named its chosen row instead.
    if (holder.ariaActiveDescendantElement === title) {
      holder.ariaActiveDescendantElement = null;
    }
  }, HEARD_MS);
}
