import {AndroidHaptics, performAndroidHapticsAsync} from 'expo-haptics';

import {startDetached} from '@/utils/detached';

import type {HapticsDriver} from '.';

export const driver: HapticsDriver = {
  haptic: () => startDetached(performAndroidHapticsAsync(AndroidHaptics.Virtual_Key), 'Haptic feedback'),
};
