const MOVING_KEYS = /^(Arrow|Page|Tab|Home|End)/;
const SCREEN_READER_FOLLOWS_MS = 1000;

type Options = {
  /** What was pressed. A screen reader says its name. */
  opener: Element | null;
  text: string;
  files: File[];
  /** Called when a key moves the focus from where it was. */
  onLeave: () => void;
};

/** Takes letters and pasted files while the composer that they are meant for is not there yet. */
export function openHiddenField({opener, text, files, onLeave}: Options) {
  // An editable element, so that input methods work in it too.
  const element = document.createElement('div');
  element.contentEditable = 'plaintext-only';
  element.role = 'textbox';
  // In a list of results, the field above them keeps the focus. A field has no role, and around it may be a whole page.
  const pressed = opener?.ariaActiveDescendantElement ?? opener?.closest('input, textarea, [role]');
  // A message has just been read out, and can be long.
  element.ariaLabel = pressed?.role === 'article' ? '' : (pressed?.ariaLabel ?? pressed?.textContent ?? document.title);
  const style = {position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0', whiteSpace: 'pre'};
  Object.assign(element.style, style);
  element.textContent = text;
  const hasContent = () => element.textContent !== '' || files.length > 0;
  let isComposing = false;
  let isLeaving = false;
  let typedAt = 0;

  element.addEventListener('compositionstart', () => (isComposing = true));
  element.addEventListener('compositionend', () => (isComposing = false));
  element.addEventListener('input', () => (typedAt = Date.now()));
  element.addEventListener('paste', ({clipboardData}) => files.push(...(clipboardData?.files ?? [])));
  element.addEventListener('keydown', (event) => {
    if (event.key === 'Enter') {
      // It breaks the line, and sends nothing. But the Enter that has opened the place may still be down.
      if (event.repeat || !element.textContent) {
        event.preventDefault();
      }
    } else if (event.key === 'Escape') {
      isLeaving = true;
    } else if (MOVING_KEYS.test(event.key)) {
      if (isLeaving || !hasContent()) {
        onLeave();
      } else {
        // It moves the caret at most, or the rest of the sentence would be lost.
        event.stopPropagation();
        if (event.key === 'Tab') {
          event.preventDefault();
        }
      }
    }
  });

  /** Safari forgets where the caret was when the focus goes elsewhere for a moment. */
  function focus() {
    element.focus({preventScroll: true});
    getSelection()?.selectAllChildren(element);
    getSelection()?.collapseToEnd();
  }

  document.body.append(element);
  focus();
  return {
    element,
    focus,
    hasContent,
    isComposing: () => isComposing,
    /** A word that an input method is putting together cannot move. So it shows where it will stand. */
    showOver(field: HTMLElement) {
      const {x, y, width, height} = field.getBoundingClientRect();
      const {font, color, padding} = getComputedStyle(field);
      const place = {left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px`};
      const look = {font, color, padding, background: backgroundOf(field), opacity: '1'};
      Object.assign(element.style, {...place, ...look, outline: 'none', boxSizing: 'border-box'});
    },
    /** When the last letter came; 0 if the user has pressed Escape since. */
    typedAt: () => (isLeaving ? 0 : typedAt),
    /** Gives up the focus, and returns what was typed. */
    close: () => {
      // Some browsers keep a line break as an element, of which `textContent` knows nothing.
      const {innerText} = element;
      element.blur();
      element.contentEditable = 'false';
      element.textContent = '';
      element.style.clipPath = 'inset(50%)';
      // A screen reader does not notice where the focus goes if what had it is gone by then.
      setTimeout(() => element.remove(), SCREEN_READER_FOLLOWS_MS);
      return innerText;
    },
  };
}

/** Also for a while after it was closed. */
export function hiddenFieldIsThere(): boolean {
  return document.querySelector('body > [role="textbox"]') !== null;
}

function backgroundOf(element: HTMLElement): string {
  const {backgroundColor} = getComputedStyle(element);
  const isClear = backgroundColor.endsWith(', 0)');
  return isClear && element.parentElement ? backgroundOf(element.parentElement) : backgroundColor;
}
