import {wroteLast} from '@/utils/hands';

import {isField} from '../../browser_field';
import {hiddenFieldIsThere} from '../../composer_input/browser_hidden_field';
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
  // The field that took letters meanwhile is named after what was pressed. Its name was said, and they follow it on.
  if (!hiddenFieldIsThere()) {
    timer = setTimeout(pointToTitle, SETTLED_MS);
  }
}

function pointToTitle() {
  const holder = document.activeElement;
  const title = titleIn(holder?.closest('[role="dialog"], [data-beside]') ?? document.body);
  // The field of a list points to the chosen row. Whoever writes already knows where.
  if (!holder || !title || holder.ariaActiveDescendantElement || wroteLast()) {
    return;
  }
  holder.ariaActiveDescendantElement = title;
  if (isField(holder)) {
    // From a title that can only be read, Orca would take the letters for the field as commands. But no Tab or press may lead there.
    title.contentEditable = 'true';
    title.tabIndex = -1;
    title.style.pointerEvents = 'none';
  }
  setTimeout(() => {
    title.removeAttribute('contenteditable');
    title.removeAttribute('tabindex');
    title.style.pointerEvents = '';
    // By now a list may have put its chosen row there.
    if (holder.ariaActiveDescendantElement === title) {
      holder.ariaActiveDescendantElement = null;
    }
  }, HEARD_MS);
}
