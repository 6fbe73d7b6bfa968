import {control, driver} from './driver.sim';

// No app shares with a page. Its address can open the entry all the same, and a test can give it items.
if (location.pathname === '/share' && !driver.isOpen()) {
  control.open([]);
}

export {driver};
