import type {TooltipsDriver} from '.';

export const driver: TooltipsDriver = {nameIcons};

/** Shorter texts are not words: two letters are a team's initials. */
const WORD = /\p{L}{3}/u;

function nameIcons() {
  document.addEventListener('mouseover', setTitle);
  return () => document.removeEventListener('mouseover', setTitle);
}

/** Done each time that the mouse arrives, because labels change and lists reuse their rows. */
function setTitle({target}: MouseEvent) {
  const over = (selector: string) => (target instanceof Element ? target.closest<HTMLElement>(selector) : null);
  const explained = over('[data-tooltip]');
  if (explained) {
    explained.title = explained.dataset.tooltip ?? '';
    return;
  }
  const text = over('[dir]');
  // An empty title would hide that of the control around it.
  text?.removeAttribute('title');
  const control = over('[role="button"], [role="tab"]');
  if (control) {
    control.title = WORD.test(control.textContent) ? '' : (control.ariaLabel ?? '');
  }
  if (text && isShortened(text)) {
    text.title = text.textContent;
  }
}

function isShortened(text: HTMLElement): boolean {
  return text.scrollWidth > text.clientWidth && getComputedStyle(text).textOverflow === 'ellipsis';
}
