import {driver} from './driver';

export interface TooltipsDriver {
  /**
   * Shows to a resting mouse the name of a control without text, the whole of a shortened text, or `data-tooltip`.
   * Gives a function that ends this.
   */
  nameIcons: () => (() => void) | undefined;
}

export const {nameIcons} = driver;
