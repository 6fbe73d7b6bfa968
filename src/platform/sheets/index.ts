import type {View} from 'react-native';

import {driver} from './driver';

export interface SheetsDriver {
  /** Fits the body of an open sheet to mouse and keys, until the function that it gives is called. */
  adaptSheet: (body: View | null, expand: () => void) => (() => void) | undefined;
}

export const {adaptSheet} = driver;
