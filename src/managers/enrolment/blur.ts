import {applyBlurEffect, removeBlurEffect} from '@/platform/device_gates';
import {withMark} from '@/utils/promises';

export const LIGHT_BLUR = 0.5;
export const HEAVY_BLUR = 20;

/** Time for the library's own screen to leave before an alert of ours comes. */
export const ALERT_DELAY_MS = 250;

export function behindBlur<T>(strength: number, work: () => Promise<T>): Promise<T> {
  return withMark(() => applyBlurEffect(strength), removeBlurEffect, work);
}
