import {driver} from './driver';

export interface HapticsDriver {
  /** A short tap, where the system's setting allows it. */
  haptic: () => void;
}

export const {haptic} = driver;
