import {AppState as NativeAppState, type AppStateStatus} from 'react-native';

import {createFact, createSignal} from '@/platform/signal';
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

const focus = createSignal<[boolean]>('window focus');
NativeAppState.addEventListener('focus', () => focus.emit(true));
NativeAppState.addEventListener('blur', () => focus.emit(false));

export const driver: AppState = {current: state.get, onChange: state.onChange, onWindowFocus: focus.on};
