import {useEffect} from 'react';

import {useAppState} from '@/platform/app_state';
import {links} from '@/platform/links';
import {permissions, type PermissionKind} from '@/platform/permissions';
import {startDetached} from '@/utils/detached';

import {setMicPermissionsGranted} from './current_call';
import {initializeVoiceTrack} from './in_call';
import {useCurrentCall, useGlobalCallsState} from './state';

// Both functions ask the user for the permission if that has not been settled yet.
export const hasMicrophonePermission = () => hasPermission('recordAudio');
export const hasBluetoothPermission = () => hasPermission('bluetoothConnect');

async function hasPermission(kind: PermissionKind): Promise<boolean> {
  const known = await permissions.check(kind);
  const answer = known === 'denied' || known === 'unavailable' ? await permissions.request(kind) : known;
  return answer !== 'blocked' && answer !== 'denied' && answer !== 'unavailable';
}

/** Whether the microphone may be used. Opens it when the user grants that during a call. */
export function usePermissionsChecker(): boolean {
  const {micPermissionsGranted} = useGlobalCallsState();
  const isWanted = useCurrentCall() !== null && !micPermissionsGranted;
  const isActive = useAppState() === 'active';
  useEffect(() => {
    if (!isWanted || !isActive) {
      return undefined;
    }
    const look = () => startDetached(openIfGranted(), 'Looking for a permission');
    look();
    const subscription = permissions.onMicrophoneChange(look);
    return () => subscription.remove();
  }, [isWanted, isActive]);
  return micPermissionsGranted;
}

/** Asks for the permission once more if the system still lets an app ask. Otherwise opens the system's settings. */
export async function openMicrophone(): Promise<void> {
  if (await hasMicrophonePermission()) {
    await openIfGranted();
  } else if (links.hasAppSettings) {
    await links.openAppSettings();
  }
}

async function openIfGranted() {
  if ((await permissions.check('recordAudio')) === 'granted') {
    setMicPermissionsGranted(true);
    await initializeVoiceTrack();
  }
}
