import {createFact} from '@/platform/signal';

import type {ColorScheme, DeviceDriver} from '.';

type Recorded = {
  isPortraitLocked: boolean;
  isStatusBarHidden: boolean;
  navigationBar?: {color: string; light: boolean};
};

const API_LEVEL = 34;
const UNTOUCHED: Recorded = {isPortraitLocked: false, isStatusBarHidden: false};

const apiLevel = createFact('API level', API_LEVEL);
const textSize = createFact('text size', 1);
const tablet = createFact('tablet', false);
const colorScheme = createFact<ColorScheme>('color scheme', 'light');
let recorded = UNTOUCHED;

function record(change: Partial<Recorded>) {
  recorded = {...recorded, ...change};
}

export const driver: DeviceDriver = {
  identity: {
    osName: 'Android',
    osVersion: '14',
    model: 'Simulated',
    id: 'simulated-device',
    isEdgeToEdge: true,
    statusBarHeight: 24,
  },
  apiLevel: apiLevel.get,
  activityName: () => 'MainActivity',
  textSize,
  tablet,
  colorScheme,
  chrome: {
    lockPortrait: () => record({isPortraitLocked: true}),
    unlockOrientation: () => record({isPortraitLocked: false}),
    setStatusBarHidden: (isStatusBarHidden) => record({isStatusBarHidden}),
    setNavigationBarColor: (color, light) => record({navigationBar: {color, light}}),
  },
};

export const control = {
  setApiLevel: apiLevel.set,
  setTextSize: textSize.set,
  setTablet: tablet.set,
  setColorScheme: colorScheme.set,
  recorded: () => recorded,
  reset() {
    apiLevel.set(API_LEVEL);
    textSize.set(1);
    tablet.set(false);
    colorScheme.set('light');
    recorded = UNTOUCHED;
  },
};
