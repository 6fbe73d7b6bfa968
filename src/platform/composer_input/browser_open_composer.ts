// What is typed, pasted or dropped while no field has the focus belongs to the composer that is open.

import {isReachable} from '../focus/browser/controls';
import {takesLetters} from './browser_field';

type OpenComposer = {
  field: HTMLTextAreaElement;
  /** The thread or channel that it writes to. */
  placeId?: string;
  takeFiles: (files: File[]) => void;
};

const OPENS_WITHIN_MS = 3000;
const LOOK_AGAIN_MS = 20;
/** Within this time after a press, the thread or channel that it opens has begun to open. */
const PRESS_ACTS_WITHIN_MS = 300;
/** The browser tells again and again of files that are dragged over the window, at least this often. */
const DRAGGED_AGAIN_MS = 600;
const TARGET_LOOK = {outline: '2px dashed', outlineOffset: '-4px'};
const MOVING_KEYS = /^(Arrow|Page|Tab|Home|End)/;

let open: OpenComposer | undefined;
let lastPressAt = 0;
let marking: Animation | undefined;
/** Ends the catching of keys, and gives the text that no composer has received yet. */
let stopCatching: (() => string) | undefined;
/** Had the focus before the catching of keys began. */
let opener: Element | null = null;

/** Gives this composer all keys, pasted text and dropped files, until the returned function is called or another opens. */
export function openComposer(composer: OpenComposer): () => void {
  open = composer;
  // The browser adds each function only once.
  window.addEventListener('pointerup', notePress);
  window.addEventListener('keydown', focusForKey);
  window.addEventListener('dragover', allowDrop);
  window.addEventListener('drop', takeDrop);
  return () => {
    if (open === composer) {
      open = undefined;
    }
  };
}

/**
 * Takes what is typed while a thread or channel opens, and hands it to its composer as soon as that is there. Without a
 * place it is not known yet whether one opens.
 */
export function catchTyping(placeId?: string): void {
  opener = stopCatching ? opener : document.activeElement;
  const before = stopCatching?.() ?? '';
  // An editable element, so that input methods work in it too.
  const catcher = document.createElement('div');
  catcher.contentEditable = 'plaintext-only';
  Object.assign(catcher.style, {position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0'});
  let isComposing = false;
  catcher.addEventListener('compositionstart', () => (isComposing = true));
  catcher.addEventListener('compositionend', () => (isComposing = false));
  catcher.addEventListener('keydown', (event) => {
    if (event.key === 'Enter') {
      // The Enter that has opened the place may still be down.
      event.preventDefault();
    } else if (MOVING_KEYS.test(event.key) && !catcher.textContent) {
      returnFocus();
    }
  });
  catcher.textContent = before;
  document.body.append(catcher);
  catcher.focus({preventScroll: true});
  getSelection()?.selectAllChildren(catcher);
  getSelection()?.collapseToEnd();

  const until = Date.now() + OPENS_WITHIN_MS;
  function look() {
    const isThere = placeId ? open?.placeId === placeId : !isPressActing();
    const field = isThere ? open?.field : undefined;
    const isLeft = ![catcher, field, document.body].includes(document.activeElement as HTMLElement);
    if (isLeft) {
      stopCatching?.();
    } else if (Date.now() > until) {
      returnFocus();
    } else if (field && !isComposing) {
      const text = stopCatching?.();
      field.focus({preventScroll: true});
      if (text) {
        // Inserts the text as if it were typed: the field tells its listeners, and the browser can undo it.
        document.execCommand('insertText', false, text);
      }
    }
  }

  const timer = setInterval(look, LOOK_AGAIN_MS);
  // A composer may take the focus by itself. It must get the caught text before the next letter.
  window.addEventListener('focusin', look);
  stopCatching = () => {
    stopCatching = undefined;
    clearInterval(timer);
    window.removeEventListener('focusin', look);
    catcher.remove();
    return catcher.textContent;
  };
}

/** For a place without a composer, like a channel for reading only, and for a key that moves the focus from where it was. */
function returnFocus() {
  stopCatching?.();
  if (opener instanceof HTMLElement && isReachable(opener)) {
    opener.focus({preventScroll: true});
  }
}

function notePress() {
  lastPressAt = Date.now();
}

function isPressActing() {
  return Date.now() < lastPressAt + PRESS_ACTS_WITHIN_MS;
}

/** Moves the focus to the composer, into which the browser then types or pastes. */
function focusForKey(event: KeyboardEvent) {
  if (
    open &&
    !takesLetters(document.activeElement) &&
    !event.defaultPrevented &&
    isWriting(event) &&
    !document.querySelector('[aria-modal="true"]')
  ) {
    // A press that has selected text opens nothing.
    if (isPressActing() && getSelection()?.isCollapsed) {
      catchTyping();
    } else {
      open.field.focus({preventScroll: true});
    }
  }
}

/** Whether the key writes or pastes text. Blanks do not count, because they press a button or scroll. */
function isWriting({key, ctrlKey, metaKey, altKey}: KeyboardEvent) {
  return ctrlKey || metaKey ? key.toLowerCase() === 'v' : key.length === 1 && key !== ' ' && !altKey;
}

function allowDrop(event: DragEvent) {
  if (event.dataTransfer?.types.includes('Files')) {
    // Otherwise the browser would open the file instead of the app.
    event.preventDefault();
    event.dataTransfer.dropEffect = open ? 'copy' : 'none';
    if (open) {
      markAsTarget(open.field);
    }
  }
}

/** An animation ends by itself and leaves the field's own style alone. */
function markAsTarget(field: HTMLElement) {
  marking?.cancel();
  marking = field.animate([TARGET_LOOK, TARGET_LOOK], DRAGGED_AGAIN_MS);
}

function takeDrop(event: DragEvent) {
  const files = [...(event.dataTransfer?.files ?? [])];
  if (files.length > 0) {
    event.preventDefault();
    open?.takeFiles(files);
  }
}
