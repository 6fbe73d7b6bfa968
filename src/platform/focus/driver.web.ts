import type {FocusDriver} from '.';
import {dropStrayPresses} from './browser/double_presses';
import {moveFocusByKeys} from './browser/keys';
import {followMovedControls} from './browser/moved_presses';
import {sayPage} from './browser/page_names';
import {enterPanel, holdFocus, isOnControlByKeys, noteFocus} from './browser/panels';
import {watchHands} from './browser/pressed';
import {recoverLostFocus} from './browser/recovery';

export const driver: FocusDriver = {guideFocus, holdFocus, enterPanel, isOnControlByKeys, noteFocus, sayPage};

function guideFocus() {
  const listening = new AbortController();
  dropStrayPresses(listening.signal);
  moveFocusByKeys(listening.signal);
  recoverLostFocus(listening.signal);
  watchHands(listening.signal);
  followMovedControls(listening.signal);
  return () => listening.abort();
}
