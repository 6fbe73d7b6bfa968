import {createFact, createSignal} from '@/platform/signal';

import type {AppState, AppStateName} from '.';

const readState = (): AppStateName => (document.hidden ? 'background' : 'active');

const state = createFact('app state', readState());
document.addEventListener('visibilitychange', () => state.set(readState()));

const focus = createSignal<[boolean]>('window focus');
window.addEventListener('focus', () => focus.emit(true));
window.addEventListener('blur', () => focus.emit(false));

export const driver: AppState = {
  current: state.get,
  onChange: state.onChange,
  hasWindowFocus: () => document.hasFocus(),
  onWindowFocus: focus.on,
};
