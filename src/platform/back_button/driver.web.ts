import {control} from './driver.sim';

export {driver} from './driver.sim';

// Captured, since keys typed in a field never come up to the document. For its Back, the browser's history makes one itself.
document.addEventListener(
  'keydown',
  (event) => {
    if (event.key === 'Escape' && !event.repeat && !event.isComposing && control.press(event.isTrusted)) {
      event.preventDefault();
    }
  },
  true,
);
