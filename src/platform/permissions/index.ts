import {driver} from './driver';

/** "denied" may still be asked for; "blocked" only the system's settings can change. */
export type Permission = 'granted' | 'denied' | 'blocked' | 'unavailable';

export type PermissionKind = 'bluetoothConnect' | 'camera' | 'recordAudio' | 'writeStorage';

export interface Permissions {
  check(kind: PermissionKind): Promise<Permission>;
  request(kind: PermissionKind): Promise<Permission>;
}

export const permissions: Permissions = driver;
