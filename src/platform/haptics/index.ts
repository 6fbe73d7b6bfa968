import {driver} from './driver';

export type HapticKind = 'impactLight';

export interface HapticsDriver {
  haptic(kind: HapticKind): void;
}

/** A short tap, where the system's setting allows it. */
export function haptic(kind: HapticKind = 'impactLight'): void {
  driver.haptic(kind);
}
