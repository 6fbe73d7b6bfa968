import {pressBack} from './common';

export {driver} from './common';

// Captured, as keys typed in a field do not reach the document. The browser's Back sends an Escape: see history.ts.
document.addEventListener(
  'keydown',
  (event) => {
    if (event.key === 'Escape' && !event.repeat && !event.isComposing && pressBack(event.isTrusted)) {
      event.preventDefault();
    }
  },
  true,
);
