import {device} from '@/platform/device';

/** The app draws under the system bars, so layouts use their insets instead of fixed margins. */
export const {isEdgeToEdge} = device;
const isAndroidEdgeToEdge = isEdgeToEdge;

export const Device = {
  isAndroidEdgeToEdge,
  isEdgeToEdge,
  /** Follows split view and the width of a browser window. Views use `useIsTablet`. */
  get IS_TABLET() {
    return device.isTablet();
  },
  PUSH_NOTIFY_ANDROID_APP: 'android_rn',
  PUSH_NOTIFY_APPLE_APP: 'apple_rn',
} as const;
