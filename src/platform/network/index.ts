import {useEffect, useState} from 'react';

import type {Listen} from '@/platform/signal';
import {startDetached} from '@/utils/detached';

import {driver} from './driver';

export type NetworkState = {
  isConnected: boolean;
  /** `null` while it is not known. */
  isInternetReachable: boolean | null;
  /** "none", "wifi", "cellular" and so on. */
  type: string;
};

export interface Network {
  read(): Promise<NetworkState>;
  onChange: Listen<[state: NetworkState]>;
}

const NOT_KNOWN_YET: NetworkState = {isConnected: true, isInternetReachable: null, type: 'unknown'};

export const network: Network = driver;

export function useNetworkState(): NetworkState {
  const [state, setState] = useState(NOT_KNOWN_YET);
  useEffect(() => {
    const subscription = network.onChange(setState);
    // A change may overtake the first reading.
    const reading = network.read().then((first) => setState((known) => (known === NOT_KNOWN_YET ? first : known)));
    startDetached(reading, 'Reading the network state');
    return () => subscription.remove();
  }, []);
  return state;
}
