import {control} from './driver.sim';

export {driver} from './driver.sim';

// Captured, since keys typed in a field never come up to the document.
document.addEventListener(
  'keydown',
  (event) => {
    if (event.key === 'Escape' && !event.repeat && !event.isComposing && control.press()) {
      event.preventDefault();
    }
  },
  true,
);
