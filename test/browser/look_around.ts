export type Control = {name: string; x: number; y: number};

/**
 * Runs in the page. Gives the controls that a press can reach, and what is wrong no matter what the page shows. While
 * the page still moves, some of that can be so for a moment.
 */
export function lookAround(): {controls: Control[]; faults: string[]} {
  const CONTROLS = 'button, a, input, textarea, [tabindex="0"], [role="option"]';
  const HIDDEN = '[inert], [aria-hidden="true"]';
  const controls: Control[] = [];
  const faults: string[] = [];

  function report(fault: string, element: Element) {
    const place = element.closest('[data-testid]')?.getAttribute('data-testid');
    faults.push(`${fault}: "${(element.ariaLabel ?? element.textContent ?? '').slice(0, 60)}" in ${place}`);
  }

  /** The middle of the part that the window shows, if a press there reaches the element. */
  function spotOf(element: Element) {
    const {left, right, top, bottom} = element.getBoundingClientRect();
    const x = (Math.max(left, 0) + Math.min(right, innerWidth)) / 2;
    const y = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
    const hit = left < x && x < right && top < y && y < bottom ? document.elementFromPoint(x, y) : null;
    return element.contains(hit) ? {x, y} : undefined;
  }

  for (const element of document.querySelectorAll<HTMLElement>(CONTROLS)) {
    const spot = element.closest(HIDDEN) ? undefined : spotOf(element);
    if (spot) {
      const named = element.querySelector('[aria-label]');
      const name = element.ariaLabel || element.innerText || element.getAttribute('placeholder') || named?.ariaLabel;
      controls.push({name: name?.trim() ?? '', ...spot});
      if (!name?.trim()) {
        report('Has no name', element);
      }
    }
  }
  if (controls.length === 0) {
    report(
      'Nothing can be pressed beside',
      document.elementFromPoint(innerWidth / 2, innerHeight / 2) ?? document.body,
    );
  }

  for (const element of document.querySelectorAll<HTMLElement>('body *')) {
    const {overflowX, overflowY} = getComputedStyle(element);
    const isMoved = (element.scrollTop && overflowY === 'hidden') || (element.scrollLeft && overflowX === 'hidden');
    if (isMoved && !element.matches('input, textarea')) {
      report('Was scrolled though nobody can scroll it back', element);
    }
    if (element.matches('[role="progressbar"], [aria-label="Loading"]') && spotOf(element)) {
      report('Loads without end', element);
    }
  }
  // Once the browser has translated a text, React can change it only if it has an element to itself.
  const texts = document.createNodeIterator(document.body, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (text.parentElement && text.textContent?.trim() && Object.keys(text).some((key) => key.startsWith('__react'))) {
      report('Cannot change when it is translated', text.parentElement);
    }
  }
  // The focus may stay on what a mouse has hidden by a press.
  const focused = document.querySelector(':focus-visible');
  if (focused?.closest(HIDDEN)) {
    report('Has the focus though it is hidden', focused);
  }
  if (document.body.innerText.includes("Couldn't show this screen")) {
    faults.push('A screen has failed');
  }
  return {controls, faults};
}
