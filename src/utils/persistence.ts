import type {ClientConfig} from '@/types/config';

/** The server forbids to keep any of its data on the device. */
export function isZeroPersistenceConfig(config: ClientConfig | undefined): boolean {
  return config?.MobileEphemeralModeEnabled === 'true' && config.MobileEphemeralModeAutoCacheCleanupDays === '0';
}
