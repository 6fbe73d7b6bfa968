import {appState} from '@/platform/app_state';
import {ringtones} from '@/platform/media';
import type {Subscription} from '@/platform/types';

import {callsOnAppStateChange} from './incoming_calls';

let focus: Subscription | undefined;

/** Nothing rings while the app is not in front. */
export const CallsManager = {
  initialize(): void {
    ringtones.prepare();
    focus?.remove();
    focus = appState.onWindowFocus((hasFocus) => callsOnAppStateChange(hasFocus ? 'active' : 'inactive'));
  },
  cleanup(): void {
    focus?.remove();
    focus = undefined;
  },
};
