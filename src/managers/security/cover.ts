import {createContext, use} from 'react';

import {appState, useAppState} from '@/platform/app_state';
import {createStore} from '@/utils/store';

type Gate = 'device authentication' | 'rooted device' | 'server';

const closedGates = new Set<Gate>();

/** Whether any gate is closed. Meanwhile, `GateCover` hides the whole app. */
export const isCovered = createStore(false);

/** Whether the user can see what is drawn: the app is in front, and no gate covers it. */
export function isSeen(): boolean {
  return !isCovered.get() && appState.current() === 'active';
}

/** False for what lies beneath another tab of the home. */
export const TabInFront = createContext(true);

export function useIsSeen(): boolean {
  const isActive = useAppState() === 'active';
  return !isCovered.useValue() && isActive && use(TabInFront);
}

export function setGateClosed(gate: Gate, isClosed: boolean): void {
  closedGates[isClosed ? 'add' : 'delete'](gate);
  isCovered.set(closedGates.size > 0);
}
