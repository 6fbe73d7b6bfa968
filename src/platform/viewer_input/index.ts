import type {View} from 'react-native';

import {driver} from './driver';

export type ViewerInput = {
  onArrow: (step: -1 | 1) => void;
  /** A factor above 1 enlarges. The point is in the window. */
  onZoom: (factor: number, at: {x: number; y: number}) => void;
};

/** What stands in for swipe and pinch where there are keys and a mouse. */
export interface ViewerInputDriver {
  /** Listens until the function that it gives is called. */
  listenToKeysAndWheel: (viewer: View | null, input: ViewerInput) => (() => void) | undefined;
}

export const {listenToKeysAndWheel} = driver;
