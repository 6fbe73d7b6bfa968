// Keys stay where the focus is: in a field, and in all that extensions of the browser add to the page (`takesLetters`).
// Letters move in two cases only:
//
// - The focus is nowhere, or on something of the app in which nobody types, such as a message or a button. Then they go
//   to the composer that is open.
// - A press has opened a thread, a channel or a page with a field, and has said so (`catchTyping`, `holdTyping`). Then
//   they wait for that in a hidden field. `fateOf` says what becomes of them.

import {startDetached} from '@/utils/detached';

import {isComposing, isField, isForeign, isKeyFor, takesLetters} from '../browser_field';
import {device} from '../device';
import {isReachable, rowsInView} from '../focus/browser/controls';
import {openHiddenField, SCREEN_READER_FOLLOWS_MS} from './browser_hidden_field';
import {composerFor, getOpenComposer, msSinceUncovered} from './browser_open_composer';
import {fateOf} from './early_letters';

type Catching = {
  hidden: ReturnType<typeof openHiddenField>;
  /** What had the focus before. It gets the focus back if no composer comes. */
  opener: Element | null;
  /** Undefined until it is known which thread or channel opens, if any. */
  placeId?: string;
  /** Set while a server is asked what opens. */
  asked?: object;
  keep?: (text: string) => unknown;
  sendsEarly?: boolean;
  since: number;
  isSending: boolean;
  stop: () => void;
};

const LOOK_AGAIN_MS = 20;
const MESSAGES_SHOW_WITHIN_MS = 500;
const CONTROL = 'a, button, input, textarea, [tabindex]:not([tabindex="-1"])';
const QUESTION = '[role="alertdialog"]';
/** Stands for a thread or channel that could not be opened. */
const NOWHERE = 'nowhere';
/** Stands for the field with which a page opens. */
const FIRST_FIELD = 'first field';

let catching: Catching | undefined;
/** The threads and channels on the screen that have no composer. */
const closedPlaces = new Set<string | undefined>([NOWHERE]);

window.addEventListener('keydown', focusForKey);

/** See `ComposerInputDriver`. */
export function refuseTyping(placeId: string): () => void {
  closedPlaces.add(placeId);
  return () => closedPlaces.delete(placeId);
}

/** See `ComposerInputDriver`. */
export function holdTyping(onLeave: () => void): () => void {
  const asked = {};
  const leaveForField = ({target}: FocusEvent) => isField(target) && onLeave();
  // On a touch screen the user has to press a field first.
  if (device.hasMouse()) {
    catchFor({asked});
  }
  window.addEventListener('focusin', leaveForField);
  return () => {
    window.removeEventListener('focusin', leaveForField);
    if (catching?.asked === asked) {
      Object.assign(catching, {placeId: NOWHERE, asked: undefined});
    }
  };
}

/** See `ComposerInputDriver`. */
export function catchTyping(
  placeId = FIRST_FIELD,
  {keep, sendsEarly = true}: Pick<Catching, 'keep' | 'sendsEarly'> = {},
): void {
  // On a touch screen the keyboard would cover the messages.
  if (device.hasMouse()) {
    catchFor({placeId, keep, sendsEarly});
  }
}

/** Begins to catch letters. Without a `placeId`, it is not known yet whether any place opens. */
function catchFor({placeId, asked, keep, sendsEarly}: Pick<Catching, 'placeId' | 'asked' | 'keep' | 'sendsEarly'>) {
  // Somebody who writes in an extension's panel by now keeps the focus, whatever a late answer opens.
  if (isForeign(document.activeElement)) {
    return;
  }
  const opener = catching ? catching.opener : document.activeElement;
  // What was typed for one place reaches no other.
  if (catching?.placeId && catching.placeId !== placeId) {
    stopCatching();
  }
  catching = Object.assign(catching ?? beginCatching(opener), {placeId, asked, keep, sendsEarly, since: Date.now()});
  catching.hidden.focus();
  // If the channel that was pressed is open already, so is its composer.
  look();
}

function beginCatching(opener: Element | null): Catching {
  const timer = setInterval(look, LOOK_AGAIN_MS);
  const listening = new AbortController();
  // A composer may take the focus by itself. It must get the caught text before the next letter.
  const follow = ({target}: Event) => target !== catching?.hidden.element && look();
  // A press on a control tells that the user goes on elsewhere. A press on nothing does not.
  const leave = ({target}: Event) => !catching?.asked && (target as Element).closest(CONTROL) && stopCatching();
  // The browser's Back sends its Escape to the document, so the hidden field would not hear it.
  const goBack = (event: KeyboardEvent) => event.key === 'Escape' && !isComposing(event) && stopCatching();
  window.addEventListener('focusin', follow, {signal: listening.signal});
  window.addEventListener('pointerdown', leave, {signal: listening.signal});
  document.addEventListener('keydown', goBack, {signal: listening.signal});
  function stop() {
    catching = undefined;
    clearInterval(timer);
    listening.abort();
  }
  return {hidden: openHiddenField(opener), opener, since: 0, isSending: false, stop};
}

function look(isForKey = false) {
  if (!catching) {
    return;
  }
  const {hidden, placeId, asked, since, isSending} = catching;
  const field = findField(catching);
  const holder = document.activeElement ?? document.body;
  const hasFocus = [hidden.element, field, document.body].includes(holder as HTMLElement);
  // While a screen reader still follows the closing of a page, it would miss the move of the focus, and take the next
  // letters as commands.
  const isUnheard =
    !isForKey && holder === hidden.element && !hidden.hasContent() && msSinceUncovered() < SCREEN_READER_FOLLOWS_MS;
  const fate = fateOf({
    place: field ? 'there' : asked ? 'asked' : closedPlaces.has(placeId) ? 'refused' : 'opening',
    hasLeft: !hasFocus && takesLetters(holder),
    isBusy: !hasFocus || isUnheard || isSending || hidden.isComposing(),
    hasContent: hidden.hasContent(),
    waitedMs: Date.now() - since,
    pausedMs: Date.now() - hidden.typedAt(),
  });

  if (fate === 'given' && field) {
    give(catching, field);
  } else if (fate === 'kept') {
    stopCatching();
  } else if ((isSending || !hasFocus) && holder !== hidden.element && !holder.closest(QUESTION)) {
    // A screen that closes gives the focus back to its opener, which a space would press. So the hidden field takes it
    // again.
    catching.opener = holder;
    hidden.focus();
  } else if (field && hidden.isComposing()) {
    hidden.showOver(field);
  }
}

/** The field that gets the letters, once it is there. */
function findField({placeId}: Catching): HTMLElement | undefined {
  const holder = document.activeElement;
  if (placeId === FIRST_FIELD) {
    return isField(holder) ? holder : undefined;
  }
  const composer = getOpenComposer();
  return placeId && composer?.placeId === placeId ? composer.field : undefined;
}

/** Sends one message after the other. The rest is inserted as if it were typed: the browser can undo it. */
function give(own: Catching, field: HTMLElement) {
  const {hidden, placeId, sendsEarly, stop} = own;
  const {messages, files} = hidden;
  const open = getOpenComposer();
  const composer = open?.field === field ? open : undefined;
  // A pasted picture may belong to the message, and an unknown place may be the wrong one.
  const isCertain = sendsEarly && placeId === composer?.placeId && files.length === 0;
  const sending = isCertain && messages.length > 0 && composer?.sendEarly(messages[0]);
  if (sending) {
    messages.shift();
    own.isSending = true;
    startDetached(
      sending.finally(() => (own.isSending = false)),
      'Sending what was typed early',
    );
    return;
  }
  stop();
  const typed = hidden.close();
  field.focus({preventScroll: true});
  if (typed) {
    document.execCommand('insertText', false, typed);
  }
  if (files.length > 0) {
    composer?.takeFiles(files);
  }
}

/** Gives up a place whose composer has not come. The focus goes back, unless it is elsewhere by now. */
function stopCatching() {
  const {hidden, placeId, keep, opener, stop} = catching ?? {};
  stop?.();
  const typed = hidden?.close();
  // An Enter at the end of the text stays, so that what is typed there later begins a new line.
  if (typed?.trim() && !closedPlaces.has(placeId)) {
    keep?.(typed);
  }
  if (document.activeElement === document.body && opener instanceof HTMLElement && isReachable(opener)) {
    opener.focus({preventScroll: true});
  } else if (closedPlaces.has(placeId)) {
    setTimeout(enterMessages, MESSAGES_SHOW_WITHIN_MS);
  }
}

/** What has opened a read-only channel may be gone, such as the finder. The keys then move through the messages. */
function enterMessages() {
  if (document.activeElement === document.body) {
    const messages = rowsInView(document.body).filter(({role}) => role === 'article');
    messages.at(-1)?.focus({preventScroll: true});
  }
}

/** Moves the focus to where the letter belongs. The browser then types or pastes it there. */
function focusForKey(event: KeyboardEvent) {
  if (!isComposing(event)) {
    // The composer may have come by now, and a Backspace, for example, is meant for what stands in it.
    look(true);
  }
  const holder = document.activeElement;
  const isCovered = document.querySelector(catching ? QUESTION : '[aria-modal="true"]');
  if (isCovered || event.defaultPrevented || takesLetters(holder) || !isWriting(event)) {
    return;
  }
  if (catching) {
    catching.hidden.focus();
  } else {
    composerFor(holder)?.field.focus({preventScroll: true});
  }
}

/** Whether the key writes or pastes text. Spaces do not count, because they press a button or scroll. */
function isWriting(event: KeyboardEvent) {
  const {key, ctrlKey, metaKey, altKey} = event;
  if ((ctrlKey || metaKey) && !altKey) {
    return isKeyFor('v', event);
  }
  // With Alt, many keyboards write signs like "@".
  return key.length === 1 && key !== ' ' && !(altKey && /\w/.test(key));
}
