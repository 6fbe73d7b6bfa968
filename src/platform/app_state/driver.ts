import {AppState as NativeAppState, type AppStateStatus} from 'react-native';

import {createFact} from '@/platform/signal';
import {runOverdueTimers} from '@/platform/time/overdue';

import type {AppState, AppStateName} from '.';

function nameOf(status: AppStateStatus): AppStateName {
  return status === 'active' || status === 'background' ? status : 'inactive';
}

const state = createFact('app state', nameOf(NativeAppState.currentState));
NativeAppState.addEventListener('change', (status) => {
  runOverdueTimers();
  state.set(nameOf(status));
});

const focus = createFact('window focus', state.get() === 'active');
NativeAppState.addEventListener('focus', () => focus.set(true));
NativeAppState.addEventListener('blur', () => focus.set(false));

export const driver: AppState = {
  current: state.get,
  onChange: state.onChange,
  hasWindowFocus: focus.get,
  onWindowFocus: focus.onChange,
};
