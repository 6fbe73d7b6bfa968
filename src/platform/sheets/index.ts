import type {View} from 'react-native';

import type {PressedPlace} from '../focus/browser/pressed';
import {driver} from './driver';

export type {PressedPlace};

export interface SheetsDriver {
  /** Fits the body of an open sheet to mouse and keys, until the function that it gives is called. */
  adaptSheet: (body: View | null, expand: () => void) => (() => void) | undefined;
  /** Where a menu belongs. Only a browser knows. */
  pressedPlace: () => PressedPlace | undefined;
}

export const {adaptSheet, pressedPlace} = driver;
