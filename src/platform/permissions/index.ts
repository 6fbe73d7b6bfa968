import type {Subscription} from '../types';
import {driver} from './driver';

/** "denied" may still be asked for; "blocked" only the system's settings can change. */
export type Permission = 'granted' | 'denied' | 'blocked' | 'unavailable';

export type PermissionKind = 'bluetoothConnect' | 'camera' | 'recordAudio' | 'writeStorage';

export interface Permissions {
  check(kind: PermissionKind): Promise<Permission>;
  request(kind: PermissionKind): Promise<Permission>;
  /** Reports changes of the microphone's permission while the app is in front, where browsers let users change it. */
  onMicrophoneChange(listener: () => void): Subscription;
}

export const permissions: Permissions = driver;
