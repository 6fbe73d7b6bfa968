import type {FocusDriver} from '.';
import {moveFocusByKeys} from './browser/keys';
import {enterPanel, holdFocus} from './browser/panels';
import {notePresses} from './browser/pressed';
import {recoverLostFocus} from './browser/recovery';

export const driver: FocusDriver = {guideFocus, holdFocus, enterPanel};

function guideFocus() {
  const listening = new AbortController();
  moveFocusByKeys(listening.signal);
  recoverLostFocus(listening.signal);
  notePresses(listening.signal);
  return () => listening.abort();
}
