import type {KeyboardEvent} from 'react';

/** A recycling list moves its rows by position, while the Tab key goes by their order in the document. */
export const topDownTabOrder = {
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Tab') {
      return;
    }
    const inDocument = [...event.currentTarget.querySelectorAll<HTMLElement>('[tabindex="0"]')];
    const topDown = [...inDocument].sort(
      (one, other) => one.getBoundingClientRect().top - other.getBoundingClientRect().top,
    );
    const place = topDown.findIndex((control) => control === event.target);
    if (place < 0) {
      return;
    }
    const next: HTMLElement | undefined = topDown[place + (event.shiftKey ? -1 : 1)];
    if (next) {
      event.preventDefault();
      next.focus();
    } else {
      // From the end of the document's order, the browser leaves the list by itself.
      inDocument.at(event.shiftKey ? 0 : -1)?.focus({preventScroll: true});
    }
  },
};
