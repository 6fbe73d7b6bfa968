import {driver} from './driver';

export interface TooltipsDriver {
  /**
   * When the mouse rests on a control without text, shows its name, and for a link its target. Gives a function that
   * ends this.
   */
  nameIcons: () => (() => void) | undefined;
}

export const {nameIcons} = driver;
