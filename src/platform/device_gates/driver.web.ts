import {emptyFunction} from '@/utils/functions';

import type {DeviceGatesDriver} from './index';

/**
 * A page can neither ask for a fingerprint nor look into the device, and no owner configures it. What servers demand of
 * phones would shut everybody out here, so it counts as met.
 */
const openGates: DeviceGatesDriver = {
  getManagedConfig: () => undefined,
  addManagedConfigListener: () => ({remove: emptyFunction}),
  enableBlurScreen: emptyFunction,
  isSecured: async () => true,
  authenticate: async () => {},
  openSecuritySettings: emptyFunction,
  isRooted: async () => false,
};

// A page that is built for journeys has the simulated gates, which can close.
export const driver: DeviceGatesDriver =
  process.env.EXPO_PUBLIC_TEST_DEVICE === '1' ? require('./driver.sim').driver : openGates;
