// What is typed, pasted or dropped while no field has the focus belongs to the composer that is open.

import {isField, takesLetters} from '../browser_field';
import {device} from '../device';
import {isReachable} from '../focus/browser/controls';
import {type DropTarget, takeDroppedFiles} from './browser_drop';
import {openHiddenField} from './browser_hidden_field';

type OpenComposer = DropTarget & {
  /** The thread or channel that it writes to. */
  placeId?: string;
};

/** What catches keys, since when, and for which place, once that is known. */
type Catching = {
  element: HTMLElement;
  files: File[];
  placeId?: string;
  keep?: (text: string) => unknown;
  since: number;
  /** Gives the text that no composer has received. */
  stop: () => string;
};

const OPENS_WITHIN_MS = 3000;
/** Whoever pauses for so long has seen that nothing opened. */
const SENTENCE_ENDS_AFTER_MS = 2000;
/** On a busy machine a place can take much longer to open, and what was typed or pasted for it must not be lost. */
const CONTENT_WAITS_MS = 30_000;
const LOOK_AGAIN_MS = 20;
/** Within this time after a press, the thread or channel that it opens has begun to open. */
const PRESS_ACTS_WITHIN_MS = 300;
const PRESSING_KEYS: ReadonlySet<string> = new Set(['Enter', ' ']);
const QUESTION = '[role="alertdialog"]';
/** After a line break at the end, browsers keep a second one. */
const LAST_BREAK = /\n$/;
/** Stands for a thread or channel that could not be opened. */
const NOWHERE = 'nowhere';
/** Stands for the field with which a page opens. */
export const FIRST_FIELD = 'first field';

let open: OpenComposer | undefined;
let lastPressAt = 0;
/** A timer, since on a busy device what the press does comes late, too. */
let pressTimer: ReturnType<typeof setTimeout> | undefined;
let catching: Catching | undefined;
/** Had the focus before the catching of keys began. */
let opener: Element | null = null;
/** Set while a server is asked what opens. */
let hold: object | undefined;
/** The threads and channels on the screen that have no composer. */
const closedPlaces = new Set<string | undefined>([NOWHERE]);

takeDroppedFiles(() => open);

/** Gives this composer all keys, pasted text and dropped files, until the returned function is called or another opens. */
export function openComposer(composer: OpenComposer): () => void {
  open = composer;
  // The browser adds each function only once.
  // In Safari, a letter can overtake the release of the mouse.
  window.addEventListener('pointerdown', awaitEffect);
  window.addEventListener('pointerup', markPressActing);
  window.addEventListener('keydown', focusForKey);
  return () => {
    if (open === composer) {
      open = undefined;
    }
  };
}

/** See `ComposerInputDriver`. */
export function refuseTyping(placeId: string): () => void {
  closedPlaces.add(placeId);
  return () => closedPlaces.delete(placeId);
}

/** See `ComposerInputDriver`. */
export function holdTyping(onLeave: () => void): () => void {
  const own = {};
  const leaveForField = ({target}: FocusEvent) => isField(target) && onLeave();
  hold = own;
  // On a touch screen the user has to press a field first.
  if (device.hasMouse()) {
    catchTyping();
  }
  window.addEventListener('focusin', leaveForField);
  return () => {
    window.removeEventListener('focusin', leaveForField);
    if (hold === own) {
      hold = undefined;
      if (catching) {
        catching.placeId = NOWHERE;
      }
    }
  };
}

/**
 * Takes what is typed while a thread or channel opens, and hands it to its composer as soon as that is there, or to `keep`
 * if the user goes on before. Without a place it is not known yet whether one opens.
 */
export function catchTyping(placeId?: string, keep?: Catching['keep']): void {
  hold = placeId ? undefined : hold;
  // What was typed for one place reaches no other.
  const goesOn = catching && (!catching.placeId || catching.placeId === placeId);
  if (catching && goesOn && document.activeElement === catching.element) {
    // In the same element, since an input method may be putting a word together.
    Object.assign(catching, {placeId, keep, since: Date.now()});
    return;
  }
  opener = catching ? opener : document.activeElement;
  const files = catching && goesOn ? catching.files : [];
  const text = (goesOn && catching?.stop()) || '';
  leavePlace();
  const hidden = openHiddenField({opener, text, files, onLeave: returnFocus});
  const {element, hasContent, isComposing, typedAt} = hidden;

  const own: Catching = {element, files, placeId, keep, since: Date.now(), stop};
  function look() {
    const isThere = own.placeId ? open?.placeId === own.placeId : !hold && !isPressActing() && isOpenFor(opener);
    const field = isThere ? open?.field : undefined;
    const holder = document.activeElement;
    if (![element, field, document.body].includes(holder as HTMLElement)) {
      if (isField(holder) && !holder.matches(':active') && isForFirstField()) {
        insert(holder, stop());
      } else if (lastPressAt > own.since || takesLetters(holder) || holder?.closest(QUESTION)) {
        leavePlace();
      } else {
        // A screen that closes gives the focus back to its opener, which a space would press.
        opener = holder;
        hidden.focus();
      }
    } else if (field && isComposing()) {
      hidden.showOver(field);
    } else if (!hold && Date.now() > waitsUntil()) {
      returnFocus();
    } else if (field && !isMouseDown()) {
      insert(field, stop());
      if (files.length > 0) {
        open?.takeFiles(files);
      }
    }
  }

  /** A field that gets the focus without a press is on the page that the last one has opened. */
  function isForFirstField() {
    return own.placeId === FIRST_FIELD || (!own.placeId && !hold);
  }

  function waitsUntil() {
    if (closedPlaces.has(own.placeId)) {
      // The rest of that sentence is not meant for the conversation beneath either, nor its spaces for a button.
      return typedAt() > lastPressAt ? typedAt() + SENTENCE_ENDS_AFTER_MS : 0;
    }
    return own.since + (own.placeId && hasContent() ? CONTENT_WAITS_MS : OPENS_WITHIN_MS);
  }

  const timer = setInterval(look, LOOK_AGAIN_MS);
  const listening = new AbortController();
  // A composer may take the focus by itself. It must get the caught text before the next letter.
  window.addEventListener('focusin', look, {signal: listening.signal});
  // Whoever closes something has seen that nothing opened. The next letter may follow at once.
  window.addEventListener('keydown', ({key}) => key === 'Escape' && look(), {signal: listening.signal});
  function stop() {
    catching = undefined;
    clearInterval(timer);
    listening.abort();
    return hidden.close();
  }
  catching = own;
}

/** Ends the catching for a place whose composer has not come. */
function leavePlace() {
  const {placeId, keep, stop} = catching ?? {};
  const typed = stop?.();
  if (typed?.trim() && !closedPlaces.has(placeId)) {
    keep?.(typed.replace(LAST_BREAK, ''));
  }
}

/** Until the button is up, the browser may still put the caret at the mouse, and lose all letters for the field there. */
function isMouseDown() {
  return document.documentElement.matches(':active');
}

/** Inserts the text as if it were typed: the field tells its listeners, and the browser can undo it. */
function insert(field: HTMLElement, typed: string) {
  field.focus({preventScroll: true});
  if (typed) {
    document.execCommand('insertText', false, typed.replace(LAST_BREAK, ''));
  }
}

/** For a place without a composer, like a channel for reading only, and for a key that moves the focus from where it was. */
function returnFocus() {
  const wasCatching = catching !== undefined;
  leavePlace();
  if (wasCatching && document.activeElement === document.body && opener instanceof HTMLElement && isReachable(opener)) {
    opener.focus({preventScroll: true});
  }
}

function markPressActing() {
  lastPressAt = Date.now();
  awaitEffect();
}

function awaitEffect() {
  clearTimeout(pressTimer);
  pressTimer = setTimeout(() => (pressTimer = undefined), PRESS_ACTS_WITHIN_MS);
}

function isPressActing() {
  return pressTimer !== undefined;
}

/** Moves the focus to the composer, into which the browser then types or pastes. */
function focusForKey(event: KeyboardEvent) {
  const {target} = event;
  if (PRESSING_KEYS.has(event.key) && target instanceof HTMLElement && target.tabIndex >= 0 && !takesLetters(target)) {
    awaitEffect();
  }
  if (
    (hold || open || isPressActing()) &&
    !takesLetters(document.activeElement) &&
    !event.defaultPrevented &&
    isWriting(event) &&
    !document.querySelector(hold ? QUESTION : '[aria-modal="true"]')
  ) {
    if (hold || (isPressActing() && getSelection()?.isCollapsed)) {
      // A press that has selected text opens nothing.
      catchTyping();
    } else if (isOpenFor(document.activeElement)) {
      open?.field.focus({preventScroll: true});
    }
  }
}

/** On a page that lies beside the home, nobody writes to the home's conversation. */
function isOpenFor(control: Element | null): boolean {
  const page = control?.closest('[data-beside]');
  return !page || (open !== undefined && page.contains(open.field));
}

/** Whether the key writes or pastes text. Spaces do not count, because they press a button or scroll. */
function isWriting({key, ctrlKey, metaKey, altKey}: KeyboardEvent) {
  return ctrlKey || metaKey ? key.toLowerCase() === 'v' : key.length === 1 && key !== ' ' && !altKey;
}
