import {type Permission as NativeName, PermissionsAndroid} from 'react-native';

import {device} from '@/platform/device';

import type {Permission, PermissionKind, Permissions} from '.';

const {PERMISSIONS, RESULTS} = PermissionsAndroid;

/** What the system wants for a kind at this API level. */
function nativeNames(kind: PermissionKind): NativeName[] {
  const {apiLevel} = device;
  switch (kind) {
    case 'bluetoothConnect':
      return apiLevel >= 31 ? [PERMISSIONS.BLUETOOTH_CONNECT] : [];
    case 'camera':
      return [PERMISSIONS.CAMERA];
    case 'recordAudio':
      return [PERMISSIONS.RECORD_AUDIO];
    case 'writeStorage':
      // An album is looked up before a photo goes into it.
      return apiLevel >= 30 ? [] : [PERMISSIONS.READ_EXTERNAL_STORAGE, PERMISSIONS.WRITE_EXTERNAL_STORAGE];
  }
}

async function check(kind: PermissionKind): Promise<Permission> {
  const answers = await Promise.all(nativeNames(kind).map((name) => PermissionsAndroid.check(name)));
  return answers.every(Boolean) ? 'granted' : 'denied';
}

async function request(kind: PermissionKind): Promise<Permission> {
  const answers = await PermissionsAndroid.requestMultiple(nativeNames(kind));
  const permission = await check(kind);
  return permission === 'denied' && Object.values(answers).includes(RESULTS.NEVER_ASK_AGAIN) ? 'blocked' : permission;
}

export const driver: Permissions = {check, request, onMicrophoneChange: () => ({remove: () => undefined})};
