import type {Listen} from '@/platform/signal';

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

export const network: Network = driver;
