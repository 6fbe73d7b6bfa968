import {getManagedConfig, useManagedConfig} from '@/platform/device_gates';

/** Whether the organisation that manages the device forbids taking text out of the app. */
export function isCopyProtected(config = getManagedConfig()): boolean {
  return config?.copyAndPasteProtection === 'true';
}

export function useIsCopyProtected(): boolean {
  return isCopyProtected(useManagedConfig());
}
