import {addNetworkStateListener, getNetworkStateAsync, type NetworkState as NativeState} from 'expo-network';

import {createSignal} from '@/platform/signal';

import type {Network, NetworkState} from '.';

function stateOf({isConnected = false, isInternetReachable, type}: NativeState): NetworkState {
  return {isConnected, isInternetReachable: isInternetReachable ?? null, type: type?.toLowerCase() ?? 'unknown'};
}

const changed = createSignal<[NetworkState]>('network');
addNetworkStateListener((state) => changed.emit(stateOf(state)));

export const driver: Network = {read: async () => stateOf(await getNetworkStateAsync()), onChange: changed.on};
