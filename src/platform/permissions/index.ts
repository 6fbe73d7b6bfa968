import type {Subscription} from '../types';
import {driver} from './driver';

/** "denied" may still be asked for; "blocked" only the system's settings can change. */
export type Permission = 'granted' | 'denied' | 'blocked' | 'unavailable';

export type PermissionKind = 'bluetoothConnect' | 'camera' | 'recordAudio' | 'writeStorage';

export interface Permissions {
  check(kind: PermissionKind): Promise<Permission>;
  request(kind: PermissionKind): Promise<Permission>;
  /** Of the microphone, while the app stays in front: a browser's user changes it beside the page's address. */
  onMicrophoneChange(listener: () => void): Subscription;
}

export const permissions: Permissions = driver;
