/** The toolkit ignores the press of any button but the first, and then warns of a release that had no press. */
export function hideOtherButtonsFromToolkit(): void {
  document.documentElement.addEventListener('mouseup', (event) => event.button !== 0 && event.stopPropagation());
}

/**
 * Makes the middle button press a link like the first one. The browser cannot follow links itself: they have no address
 * in the page, as some lead into the app and a disguised one asks before it opens.
 */
export function pressLinksByMiddleButton(): void {
  // A link without an address is no link to the browser: there, the middle button scrolls on Windows, and pastes on
  // Linux.
  for (const type of ['mousedown', 'mouseup', 'auxclick'] as const) {
    const onMiddle = (event: MouseEvent) => {
      const link = event.target instanceof Element && event.target.closest<HTMLElement>('[role="link"]');
      if (link && event.button === 1) {
        event.preventDefault();
        if (type === 'auxclick') {
          link.click();
        }
      }
    };
    window.addEventListener(type, onMiddle, true);
  }
}
