import {enterPanel} from '../focus/browser/panels';
import {pressedControl} from '../focus/browser/pressed';

/** Whoever presses the same thing once more within this time only wonders whether it opens. */
const OPENS_WITHIN_MS = 2000;

/** `public/index.html` has the styles for a screen with this mark, and for the home beside it. */
export function layBeside(view: unknown, onPressBeneath: () => void): (() => void) | undefined {
  const screen = view instanceof HTMLElement ? screenOf(view) : null;
  const stack = screen?.parentElement;
  const home = stack?.firstElementChild;
  // A thread that opens from the channel's info lies in a stack of its own, and has no home beneath.
  if (!screen || !stack || screen === home || !(home instanceof HTMLElement)) {
    return undefined;
  }
  const openedAt = Date.now();
  const opener = pressedControl();
  // Runs before the press does its own work. Otherwise, it could close what the press has just opened.
  function tell(event: MouseEvent) {
    if (Date.now() - openedAt < OPENS_WITHIN_MS && pressedControl() === opener) {
      event.stopPropagation();
    } else if (getSelection()?.isCollapsed) {
      onPressBeneath();
    }
  }
  screen.dataset.beside = '';
  screen.role = 'complementary';
  // The router treats the home as covered, and hides it from the keyboard and screen readers.
  home.removeAttribute('aria-hidden');
  // The home is covered only if all screens beside it are. Another screen, such as a linked message, may cover them,
  // and a thread that opens on top of that lies beside the home again.
  const coverHome = () => {
    const beside = [...stack.querySelectorAll(':scope > [data-beside]')];
    home.inert = beside.length > 0 && beside.every((one) => one.ariaHidden === 'true');
  };
  const covering = new MutationObserver(coverHome);
  covering.observe(screen, {attributeFilter: ['aria-hidden']});
  coverHome();
  // If the focus has left the home, the user is already typing into what opens.
  const entering = setTimeout(() => home.contains(document.activeElement) && enterPanel(screen));
  home.addEventListener('click', tell, {capture: true});
  return () => {
    clearTimeout(entering);
    covering.disconnect();
    delete screen.dataset.beside;
    coverHome();
    screen.role = null;
    home.removeEventListener('click', tell, {capture: true});
  };
}

/** The router gives each screen of a stack a place of its own over the others. */
function screenOf(view: HTMLElement): HTMLElement | null {
  const {parentElement} = view;
  return getComputedStyle(view).position === 'absolute' || !parentElement ? view : screenOf(parentElement);
}
