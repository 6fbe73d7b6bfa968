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
  const link = target instanceof Element ? target.closest<HTMLElement>('[data-target]') : null;
  if (link) {
    link.title = link.dataset.target ?? '';
    return;
  }
  const control = target instanceof Element ? target.closest<HTMLElement>('[role="button"], [role="tab"]') : null;
  if (control) {
    control.title = WORD.test(control.textContent) ? '' : (control.ariaLabel ?? '');
  }
}
