import {createSignal} from '@/platform/signal';

import type {Network, NetworkState} from '.';

function readState(): NetworkState {
  const {onLine} = navigator;
  return {isConnected: onLine, isInternetReachable: onLine, type: onLine ? 'unknown' : 'none'};
}

const changed = createSignal<[NetworkState]>('network');
window.addEventListener('online', () => changed.emit(readState()));
window.addEventListener('offline', () => changed.emit(readState()));

export const driver: Network = {read: async () => readState(), onChange: changed.on};
