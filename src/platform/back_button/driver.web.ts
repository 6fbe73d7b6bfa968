import {isForeign} from '../browser_field';
import {pressBack} from './common';

export {driver} from './common';

// Captured, as keys typed in a field do not reach the document. The browser's Back sends an Escape: see history.ts.
document.addEventListener(
  'keydown',
  (event) => {
    const isOurs = event.key === 'Escape' && !event.repeat && !event.isComposing && !isForeign(event.target);
    if (isOurs && pressBack(event.isTrusted)) {
      event.preventDefault();
    }
  },
  true,
);
