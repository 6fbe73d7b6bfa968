import {driver} from './driver';

export interface TooltipsDriver {
  /** Shows the name of a control without text, or a link's target, to a resting mouse. Gives a function that ends this. */
  nameIcons: () => (() => void) | undefined;
}

export const {nameIcons} = driver;
