const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex]';
export const OUT_OF_REACH = '[aria-hidden="true"], [inert]';
/** Leaves room for a section's heading, which can stick to the top of its list. */
const ROOM_FOR_HEADING = '32px';

/** Where the Tab key stops, in the order of the document. */
export function controlsIn(area: Element): HTMLElement[] {
  const all = area.querySelectorAll<HTMLElement>(FOCUSABLE);
  return [...all].filter((control) => control.tabIndex >= 0 && isReachable(control) && control.offsetWidth > 0);
}

/** The controls that stand in no other: a message, but not its links and reactions. */
export function rowsIn(area: Element): HTMLElement[] {
  return controlsIn(area).filter((control) => rowOf(control) === control);
}

export function rowOf(control: HTMLElement): HTMLElement {
  const outer = control.parentElement?.closest<HTMLElement>('[tabindex="0"]');
  return outer ? rowOf(outer) : control;
}

export function isReachable(element: HTMLElement): boolean {
  return !element.closest(OUT_OF_REACH) && !element.matches(':disabled') && element.getClientRects().length > 0;
}

/** The list or page that scrolls the element up and down. */
export function scrollerOf({parentElement}: HTMLElement): HTMLElement | undefined {
  if (!parentElement) {
    return undefined;
  }
  return /auto|scroll/.test(getComputedStyle(parentElement).overflowY) ? parentElement : scrollerOf(parentElement);
}

export function isScrolledAway(element: HTMLElement): boolean {
  const view = scrollerOf(element)?.getBoundingClientRect();
  const {top, bottom} = element.getBoundingClientRect();
  return view !== undefined && (bottom <= view.top + 1 || top >= view.bottom - 1);
}

/** The visible rows from top to bottom. A recycling list has them in any order. */
export function rowsInView(area: Element): HTMLElement[] {
  const topOf = (row: HTMLElement) => row.getBoundingClientRect().top;
  return rowsIn(area)
    .filter((row) => !isScrolledAway(row))
    .sort((one, other) => topOf(one) - topOf(other));
}

/** Focuses the control and scrolls only as far as necessary. The browser would move it to the middle. */
export function moveTo(control: HTMLElement): void {
  control.focus({preventScroll: true});
  if (scrollerOf(control)) {
    control.style.scrollMarginBlock = ROOM_FOR_HEADING;
    control.scrollIntoView({block: 'nearest', inline: 'nearest'});
  }
}
