import {createFact, type Fact, type Listen, useSignal} from '@/platform/signal';
import {declareSlot} from '@/utils/slot';

import {driver} from './driver';

export type ColorScheme = 'light' | 'dark';

/** Settings of a phone's window. A browser only takes the colour, as a hint to its appearance. */
interface Chrome {
  lockPortrait: () => void;
  unlockOrientation: () => void;
  setStatusBarHidden: (hidden: boolean) => void;
  setNavigationBarColor: (color: string, light: boolean) => void;
}

interface Device extends Chrome {
  /** The same in every build, since servers know no other client of this kind. */
  readonly platform: 'android';
  readonly osName: string;
  readonly osVersion?: string;
  readonly model?: string;
  readonly architecture: 'new';
  readonly id: string;
  readonly apiLevel: number;
  /** The app draws under the system's bars, and the window keeps its size when the keyboard opens. */
  readonly isEdgeToEdge: boolean;
  readonly statusBarHeight: number;
  /** A tablet, and not in split view. */
  isTablet: () => boolean;
  onTabletChange: Listen<[isTablet: boolean]>;
  /** A browser with a mouse and a window so wide that two pages fit beside the channel list. */
  isDesk: () => boolean;
  onDeskChange: Listen<[isDesk: boolean]>;
  /** A browser that is worked by mouse and keyboard, not by touch. */
  hasMouse: () => boolean;
  /** How much larger than usual the user wanted texts when the app started. */
  readonly textScale: number;
  /** Tells when the size of texts, or of all that a phone shows, has changed since the start. */
  onTextSizeChange: Listen<[pixels: number]>;
  currentActivityName: () => string;
  isMainActivity: () => boolean;
  colorScheme: () => ColorScheme;
  onColorSchemeChange: Listen<[scheme: ColorScheme]>;
}

export interface DeviceDriver {
  identity: Pick<Device, 'osName' | 'osVersion' | 'model' | 'id' | 'isEdgeToEdge' | 'statusBarHeight'>;
  apiLevel(): number;
  activityName(): string;
  hasMouse?(): boolean;
  textScale?: number;
  /** The pixels that a unit of text takes on a phone's screen. */
  textSize?: Fact<number>;
  tablet: Fact<boolean>;
  desk?: Fact<boolean>;
  colorScheme: Fact<ColorScheme>;
  chrome: Chrome;
}

export const isShareOpen = declareSlot('isShareOpen', (): boolean => false);

const desk = driver.desk ?? createFact('desk', false);
const textSize = driver.textSize ?? createFact('text size', 1);

export const device: Device = {
  platform: 'android',
  architecture: 'new',
  get apiLevel() {
    return driver.apiLevel();
  },
  isTablet: driver.tablet.get,
  onTabletChange: driver.tablet.onChange,
  isDesk: desk.get,
  onDeskChange: desk.onChange,
  hasMouse: () => driver.hasMouse?.() ?? false,
  textScale: driver.textScale ?? 1,
  onTextSizeChange: textSize.onChange,
  currentActivityName: () => (isShareOpen() ? 'ShareActivity' : driver.activityName()),
  isMainActivity: () => device.currentActivityName() === 'MainActivity',
  colorScheme: driver.colorScheme.get,
  onColorSchemeChange: driver.colorScheme.onChange,
  // These must stay last: Babel replaces a getter after a spread by the value that it has at that moment.
  ...driver.identity,
  ...driver.chrome,
};

export function useIsTablet(): boolean {
  return useSignal(device.onTabletChange, device.isTablet);
}

export function useIsDesk(): boolean {
  return useSignal(device.onDeskChange, device.isDesk);
}

export function useColorScheme(): ColorScheme {
  return useSignal(device.onColorSchemeChange, device.colorScheme);
}
