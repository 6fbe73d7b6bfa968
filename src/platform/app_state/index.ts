import {type Listen, useSignal} from '@/platform/signal';

import {driver} from './driver';

export type AppStateName = 'active' | 'inactive' | 'background';

export interface AppState {
  current: () => AppStateName;
  onChange: Listen<[state: AppStateName]>;
  /** Independent of the states: an active app loses the focus to a dialog or to the notification shade. */
  hasWindowFocus: () => boolean;
  onWindowFocus: Listen<[hasFocus: boolean]>;
}

export const appState: AppState = driver;

export function useAppState(): AppStateName {
  return useSignal(appState.onChange, appState.current);
}
