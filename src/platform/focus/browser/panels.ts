import {uuidV4} from '@/platform/crypto';
import {device} from '@/platform/device';

import {controlsIn} from './controls';

/** Until a screen has set its title, its header holds the name of its route. */
const TITLE_SET_WITHIN_MS = 100;

/** The router hides the screens beneath from screen readers, but the Tab key could still reach them. */
export function holdFocus(body: unknown) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  const opener = document.activeElement;
  const wantsItBack = opener instanceof HTMLButtonElement || isOnControlByKeys();
  const naming = setTimeout(() => nameByHeading(body), TITLE_SET_WITHIN_MS);
  const covered = hiddenAround(body);
  covered.forEach((screen) => (screen.inert = true));
  if (!body.contains(opener)) {
    body.tabIndex = -1;
    body.style.outline = 'none';
    (entranceOf(body) ?? body).focus({preventScroll: true});
  }
  return () => {
    clearTimeout(naming);
    covered.forEach((screen) => (screen.inert = false));
    if (wantsItBack && opener instanceof HTMLElement) {
      opener.focus({preventScroll: true});
    }
  };
}

export function enterPanel(panel: unknown): void {
  if (panel instanceof HTMLElement) {
    entranceOf(panel)?.focus({preventScroll: true});
  }
}

/** The label stays for when the heading has gone. Until then the name follows what the heading says. */
function nameByHeading(body: HTMLElement) {
  const heading = body.querySelector('[role="heading"]');
  if (heading?.textContent) {
    heading.id ||= uuidV4();
    body.ariaLabel = heading.textContent;
    body.setAttribute('aria-labelledby', heading.id);
  }
}

function entranceOf(panel: HTMLElement) {
  const controls = controlsIn(panel);
  const [first] = controls;
  // With a mouse, no keyboard comes up over the panel, so the user can search at once.
  const isSearch = device.hasMouse() && first?.matches('[role="searchbox"]');
  if (isSearch) {
    return first;
  }
  return isOnControlByKeys() ? (controls.find(({ariaCurrent}) => ariaCurrent === 'true') ?? first) : undefined;
}

/** Excludes text fields, which show the focus also after a touch. Getting it back would open the keyboard. */
export function isOnControlByKeys(): boolean {
  return Boolean(document.activeElement?.matches(':focus-visible:not(input, textarea)'));
}

function hiddenAround({parentElement}: HTMLElement): HTMLElement[] {
  const hidden = parentElement?.querySelectorAll<HTMLElement>(':scope > [aria-hidden="true"]:not([inert])');
  return parentElement && hidden ? [...hidden, ...hiddenAround(parentElement)] : [];
}
