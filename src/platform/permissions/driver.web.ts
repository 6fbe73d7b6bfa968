import type {Permission, PermissionKind, Permissions} from '.';
import type {Subscription} from '../types';

const STATES: Record<PermissionState, Permission> = {granted: 'granted', prompt: 'denied', denied: 'blocked'};

// Camera and files come through the file dialog, which needs no permission.
function withoutAsking(kind: PermissionKind): Permission {
  return kind === 'bluetoothConnect' || kind === 'writeStorage' ? 'granted' : 'unavailable';
}

async function checkMicrophone(): Promise<Permission> {
  try {
    return STATES[(await navigator.permissions.query({name: 'microphone'})).state];
  } catch {
    // Some browsers cannot tell. The user can still be asked.
    return 'denied';
  }
}

async function requestMicrophone(): Promise<Permission> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({audio: true});
    stream.getTracks().forEach((track) => track.stop());
    return 'granted';
  } catch (error) {
    return error instanceof DOMException && error.name === 'NotFoundError' ? 'unavailable' : checkMicrophone();
  }
}

function onMicrophoneChange(listener: () => void): Subscription {
  const end = new AbortController();
  navigator.permissions
    .query({name: 'microphone'})
    .then((status) => status.addEventListener('change', listener, {signal: end.signal}))
    // Some browsers cannot tell.
    .catch(() => undefined);
  return {remove: () => end.abort()};
}

export const driver: Permissions = {
  onMicrophoneChange,
  check: async (kind) => (kind === 'recordAudio' ? checkMicrophone() : withoutAsking(kind)),
  request: async (kind) => (kind === 'recordAudio' ? requestMicrophone() : withoutAsking(kind)),
};
