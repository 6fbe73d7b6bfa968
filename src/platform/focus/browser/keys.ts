import {isComposing, isField, takesLetters} from '../../browser_field';
import {controlsIn, moveTo, rowOf, rowsIn, rowsInView, scrollerOf} from './controls';
import {type Direction, neighbourOf} from './neighbour';
import {tabStop} from './tab_order';

/** Gives the control to go to. If it gives none, the key does what it does in any page. */
type Move = (from: HTMLElement, event: KeyboardEvent) => HTMLElement | undefined;

const DIALOG = '[role="dialog"], [role="alertdialog"]';
const PAGE_SHARE = 0.85;
/** A list draws the rows that it has scrolled to within this time. */
const DRAWING_MS = 150;

const FROM_CONTROL: Partial<Record<string, Move>> = {
  ArrowDown: (from) => (from.matches(DIALOG) ? controlsIn(from).at(0) : rowBeyond(rowOf(from), 'down')),
  ArrowLeft: (from) => stepInRow(from, -1) ?? nearestInView(rowOf(from), 'left'),
  ArrowRight: (from) => stepInRow(from, 1) ?? nearestInView(rowOf(from), 'right'),
  ArrowUp: (from) => rowBeyond(rowOf(from), 'up'),
  End: (from) => scrollAlong(from, Infinity),
  Home: (from) => scrollAlong(from, -Infinity),
  PageDown: (from) => scrollAlong(from, PAGE_SHARE),
  PageUp: (from) => scrollAlong(from, -PAGE_SHARE),
  Tab: tabStop,
};

const FROM_FIELD: Partial<Record<string, Move>> = {
  ArrowDown: (from) => (needsArrows(from) ? undefined : rowBeyond(from, 'down')),
  ArrowUp: (from) => (needsArrows(from) ? undefined : rowBeyond(from, 'up')),
  PageUp: (from) => rowBeyond(from, 'up'),
  Tab: tabStop,
};

/** Takes only the keys that no control has taken. */
export function moveFocusByKeys(signal: AbortSignal): void {
  window.addEventListener('keydown', (event) => !takesLetters(event.target) && move(event, FROM_CONTROL), {signal});
  // Key events of a field do not get any further up than this element.
  const root = document.getElementById('root');
  root?.addEventListener('keydown', (event) => isField(event.target) && move(event, FROM_FIELD), {signal});
}

function move(event: KeyboardEvent, moves: Partial<Record<string, Move>>) {
  const from = document.activeElement;
  const isModified = event.ctrlKey || event.altKey || event.metaKey || (event.shiftKey && event.key !== 'Tab');
  if (event.defaultPrevented || isModified || isComposing(event) || !(from instanceof HTMLElement)) {
    return;
  }
  const to = moves[event.key]?.(from, event);
  if (to) {
    event.preventDefault();
    if (to !== from) {
      moveTo(to);
    }
  }
}

/** Whether the field needs the arrow keys itself, for its lines or for the parts of a date. */
function needsArrows(field: HTMLElement) {
  return field.matches('textarea:not(:placeholder-shown), [type*="date"], [type="time"], [type="range"]');
}

/** The next row. Undefined if the rest of a high row, or of the list, has to be scrolled into view first. */
function rowBeyond(row: HTMLElement, direction: 'up' | 'down') {
  const scroller = scrollerOf(row);
  if (!scroller) {
    return nearestInView(row, direction);
  }
  const [box, view] = [row.getBoundingClientRect(), scroller.getBoundingClientRect()];
  const unseen = direction === 'up' ? view.top - box.top : box.bottom - view.bottom;
  if (box.height > view.height && unseen > 1) {
    return undefined;
  }
  const {scrollTop, scrollHeight, clientHeight} = scroller;
  const isAtEnd = (direction === 'up' ? scrollTop : scrollHeight - clientHeight - scrollTop) <= 1;
  return neighbourOf(row, direction, rowsIn(scroller)) ?? (isAtEnd ? nearestInView(row, direction) : undefined);
}

function nearestInView(row: HTMLElement, direction: Direction) {
  return neighbourOf(row, direction, rowsInView(row.closest('[role="alertdialog"]') ?? document.body));
}

function stepInRow(from: HTMLElement, step: number): HTMLElement | undefined {
  const row = rowOf(from);
  const controls = [row, ...controlsIn(row)];
  return controls[controls.indexOf(from) + step];
}

/** Scrolls by that many screens, and moves the focus to the first or last visible row. */
function scrollAlong(from: HTMLElement, screens: number) {
  const scroller = scrollerOf(from);
  const area = scroller ?? from.closest(`${DIALOG}, [role="tablist"]`);
  if (!area) {
    return undefined;
  }
  const edgeRow = () => {
    const rows = rowsInView(area);
    const messages = rows.filter(({role}) => role === 'article');
    return (messages.length > 0 ? messages : rows).at(screens < 0 ? 0 : -1);
  };
  const {scrollTop, scrollHeight, clientHeight} = area;
  area.scrollTop = Math.max(0, Math.min(scrollTop + screens * clientHeight, scrollHeight));
  if (area.scrollTop === scrollTop) {
    return edgeRow();
  }
  const follow = () => edgeRow()?.focus({preventScroll: true});
  follow();
  const followed = document.activeElement;
  setTimeout(() => [followed, document.body].includes(document.activeElement) && follow(), DRAWING_MS);
  return from;
}
