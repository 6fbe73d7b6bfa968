import {createFact} from '@/platform/signal';

import type {AppState, AppStateName} from '.';

const state = createFact<AppStateName>('app state', 'active');
const focus = createFact('window focus', true);

export const driver: AppState = {
  current: state.get,
  onChange: state.onChange,
  hasWindowFocus: focus.get,
  onWindowFocus: focus.onChange,
};

export const control = {set: state.set, reset: () => state.set('active')};

export const focusControl = {set: focus.set, reset: () => focus.set(true)};
