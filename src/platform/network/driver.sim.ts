import {createFact} from '@/platform/signal';

import type {Network, NetworkState} from '.';

const ONLINE: NetworkState = {isConnected: true, isInternetReachable: true, type: 'wifi'};
const OFFLINE: NetworkState = {isConnected: false, isInternetReachable: false, type: 'none'};

const state = createFact('network', ONLINE);

export const driver: Network = {read: async () => state.get(), onChange: state.onChange};

export const control = {
  /** What is left out follows from `isConnected`. */
  set: (given: Partial<NetworkState>) => state.set({...(given.isConnected === false ? OFFLINE : ONLINE), ...given}),
  reset: () => state.set(ONLINE),
};
