import {driver} from './driver';

export interface TooltipsDriver {
  /** Tells a resting mouse the name of a control that shows no words, and a link's target, until the function that it gives is called. */
  nameIcons: () => (() => void) | undefined;
}

export const {nameIcons} = driver;
