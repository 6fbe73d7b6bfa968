/**
 * A browser gives no boxes to a screen that another one covers. The toolkit would report that as a new size to each
 * view of the screen, and its lists would lay out again just while the next screen is opening.
 */
export function hideCoveringFromToolkit(): void {
  const Observer = window.ResizeObserver;
  window.ResizeObserver = class extends Observer {
    constructor(tell: ResizeObserverCallback) {
      super((entries, observer) => {
        const shown = entries.filter(({target}) => target.getClientRects().length > 0);
        if (shown.length > 0) {
          tell(shown, observer);
        }
      });
    }
  };
}
