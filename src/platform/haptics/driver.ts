import {AndroidHaptics, performAndroidHapticsAsync} from 'expo-haptics';

import {startDetached} from '@/utils/detached';

import type {HapticsDriver} from '.';

const EFFECTS = {impactLight: AndroidHaptics.Virtual_Key};

export const driver: HapticsDriver = {
  haptic: (kind) => startDetached(performAndroidHapticsAsync(EFFECTS[kind]), 'Haptic feedback'),
};
