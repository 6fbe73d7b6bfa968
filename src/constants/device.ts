import {device} from '@/platform/device';

/** The app draws under the system bars, so layouts use their insets instead of fixed margins. */
export const {isEdgeToEdge} = device;

/** Tells the push proxy what kind of device a token belongs to. */
export const PUSH_NOTIFY_ANDROID_APP = 'android_rn';
