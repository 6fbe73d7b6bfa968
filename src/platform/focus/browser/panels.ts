import {uuidV4} from '@/platform/crypto';
import {device} from '@/platform/device';
import {wroteLast} from '@/utils/hands';

import {isField, isForeign} from '../../browser_field';
import {controlsIn, isReachable, isScrolledAway} from './controls';

/** Until a screen has set its title, its header holds the name of its route. */
const TITLE_SET_WITHIN_MS = 100;
/** Sections have headings of a lower level. */
const TITLE = '[role="heading"]:is([aria-level="1"], :not([aria-level]))';

/** The router hides the screens beneath from screen readers, but the Tab key could still reach them. */
export function holdFocus(body: unknown) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  const opener = document.activeElement;
  const wantsItBack = opener instanceof HTMLButtonElement || isOnControlByKeys();
  const stopNaming = nameByTitle(body);
  const covered = hiddenAround(body);
  covered.forEach((screen) => (screen.inert = true));
  if (!body.contains(opener)) {
    body.tabIndex = -1;
    body.style.outline = 'none';
    // A form takes what is typed next. On its "Close", the first space would end it. Fields in a menu come last.
    const isForm = device.hasMouse() && !body.matches('[data-menu]');
    const field = isForm && controlsIn(body).find((control) => isField(control) && !isScrolledAway(control));
    (field || entranceOf(body) || body).focus({preventScroll: true});
  }
  return () => {
    stopNaming();
    covered.forEach((screen) => (screen.inert = false));
    // What closes by itself in the middle of a sentence would let the next space press the opener.
    if (wantsItBack && !wroteLast() && opener instanceof HTMLElement) {
      opener.focus({preventScroll: true});
    }
  };
}

export function enterPanel(panel: unknown): void {
  if (panel instanceof HTMLElement) {
    entranceOf(panel)?.focus({preventScroll: true});
  }
}

export function noteFocus(): () => void {
  const holder = document.activeElement;
  return isOnControlByKeys() && holder instanceof HTMLElement ? () => holder.focus({preventScroll: true}) : () => {};
}

/** Names a dialog by the title of the page that it shows, as that reads now. */
function nameByTitle(body: HTMLElement) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let title: HTMLElement | undefined;
  function name() {
    timer = undefined;
    title = titleIn(body);
    if (title?.textContent) {
      title.id ||= uuidV4();
      // The label stays for when the title has gone.
      body.ariaLabel = title.textContent;
      body.setAttribute('aria-labelledby', title.id);
    }
  }
  const nameSoon = () => (timer ??= setTimeout(name, TITLE_SET_WITHIN_MS));
  nameSoon();
  // The page beneath is hidden when another opens in the same dialog, and a change of language brings a new title.
  const pages = new MutationObserver((changes) => {
    if (!title?.isConnected || changes.some(({type}) => type === 'attributes')) {
      nameSoon();
    }
  });
  pages.observe(body, {subtree: true, childList: true, attributeFilter: ['aria-hidden']});
  return () => {
    pages.disconnect();
    clearTimeout(timer);
  };
}

export function titleIn(area: Element): HTMLElement | undefined {
  return [...area.querySelectorAll<HTMLElement>(TITLE)].find(isReachable);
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

/**
 * What is hidden from screen readers around the element, and shall take no presses. Panels of browser extensions hide
 * themselves, too, and still want to be pressed. What the body itself stands in is hidden if another page has covered
 * it meanwhile, and must take presses again when that closes.
 */
function hiddenAround(inside: HTMLElement): HTMLElement[] {
  const {parentElement} = inside;
  const hidden = parentElement?.querySelectorAll<HTMLElement>(':scope > [aria-hidden="true"]:not([inert])') ?? [];
  const others = [...hidden].filter((one) => one !== inside && !isForeign(one));
  return parentElement ? [...others, ...hiddenAround(parentElement)] : [];
}
