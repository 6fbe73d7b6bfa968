import type {FocusDriver} from '.';
import {holdFocus} from './browser/hold';
import {moveFocusByKeys} from './browser/keys';
import {recoverLostFocus} from './browser/recovery';

export const driver: FocusDriver = {guideFocus, holdFocus};

function guideFocus() {
  const listening = new AbortController();
  moveFocusByKeys(listening.signal);
  recoverLostFocus(listening.signal);
  return () => listening.abort();
}
