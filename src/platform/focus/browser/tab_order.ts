import {isField} from '../../browser_field';
import {controlsIn, isScrolledAway, rowOf, rowsInView, scrollerOf} from './controls';

/** `RecycledCell` sets this mark. */
const RECYCLED_CELL = '[data-recycled]';

/** An element before and one after the content of the toolkit's dialogs, which only turn the focus back. */
const EDGE = '[role="presentation"]';

/** Where Tab goes if the browser's own order would leave a dialog, lose the place in a list, or be long. */
export function tabStop(from: HTMLElement, {shiftKey: isBack}: KeyboardEvent): HTMLElement | undefined {
  const inOrder = (controls: HTMLElement[]) => (isBack ? controls.reverse() : controls);
  const cells = from.closest(RECYCLED_CELL)?.parentElement;
  const inCells = cells ? inOrder(topDown(controlsIn(cells))) : [];
  const controls = inOrder(controlsIn(document.body).filter((control) => !control.matches(EDGE)));
  const ahead = isBack ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const next =
    inCells.at(inCells.indexOf(from) + 1) ??
    controls.find((control) => from.compareDocumentPosition(control) & ahead && !cells?.contains(control));
  if (!next) {
    const isInDialog = controls.some((control) => control.closest('[role="dialog"]'));
    return isInDialog || cells ? controls[0] : undefined;
  }

  const list = scrollerOf(next);
  if (list && !list.contains(from) && (isScrolledAway(next) || next.closest(RECYCLED_CELL))) {
    return rowsInView(list).at(isBack ? -1 : 0);
  }
  // Backwards, a message is one stop and not one for each of its links.
  const row = rowOf(next);
  if (row !== next && !row.contains(from)) {
    return row;
  }
  // Firefox would stop at each list that scrolls, too. Fields are left to the browser, which selects their text.
  const isListPassed = scrollerOf(from) !== list && !isField(from) && !isField(next);
  return cells || isListPassed ? next : undefined;
}

/** A recycling list moves its rows by position, and leaves their order in the document as it was. */
function topDown(controls: HTMLElement[]) {
  const topOf = (control: HTMLElement) => control.closest<HTMLElement>(RECYCLED_CELL)?.offsetTop ?? 0;
  return controls.sort((one, other) => topOf(one) - topOf(other));
}
