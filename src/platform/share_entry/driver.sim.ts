import {openShare, share} from './common';
import type {ShareEntryDriver} from './index';

export const driver: ShareEntryDriver = {
  ...openShare,
  stepBack() {
    control.hasSteppedBack = true;
  },
};

export const control = {
  hasSteppedBack: false,
  open: share,
  reset() {
    driver.clear();
    control.hasSteppedBack = false;
  },
};
