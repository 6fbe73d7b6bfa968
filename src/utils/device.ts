import {LocalConfig} from '@/constants/local_config';
import {haptic} from '@/platform/haptics';
import {appInfo} from '@/platform/runtime';

/** From this API level on, Android itself shows that a text was copied, and saving a file needs no permission. */
export const ANDROID_33 = 33;

export const isBetaApp = appInfo.applicationId.includes(LocalConfig.BetaMarker);

export function hapticFeedback(): void {
  haptic();
}
