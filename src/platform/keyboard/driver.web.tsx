import {useSharedValue} from 'react-native-reanimated';

import type {KeyboardDriver, KeyboardUi, KeyboardUiState} from '.';
import {isField} from '../composer_input/browser_field';
import {device} from '../device';
import type {Subscription} from '../types';
import {demandWorklets} from '../worklets';
import {KeyboardAwareScrollView} from './browser_scroll_view';
import {giveKeyCommand, onKeyCommand} from './key_commands';

const NEVER: Subscription = {remove() {}};

export const driver: KeyboardDriver = {
  keyboard: {
    isVisible: () => false,
    isOnScreen: () => !device.hasMouse(),
    async dismiss() {
      const focused = document.activeElement;
      if (isField(focused)) {
        focused.blur();
      }
    },
    onShow: () => NEVER,
    onHide: () => NEVER,
    onKeyCommand(listener) {
      // Capturing, since the toolkit's fields keep their keys from bubbling. The browser adds one function only once.
      window.addEventListener('keydown', takeFindChannels, {capture: true});
      return onKeyCommand(listener);
    },
  },
  fieldsHearArrowKeys: true,
  useKeyboardMoves: (_viewId, handlers) => demandWorklets('useKeyboardMoves', handlers),
  useKeyboardHeight: () => 0,
  useKeyboardUi,
  KeyboardProvider: ({children}) => children,
  KeyboardAwareScrollView,
  KeyboardGestureArea: ({children}) => children,
};

function takeFindChannels(event: KeyboardEvent) {
  if ((event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey && event.key.toLowerCase() === 'k') {
    event.preventDefault();
    giveKeyCommand('find-channels');
  }
}

function useKeyboardUi(): KeyboardUi {
  return {height: useSharedValue(0), state: useSharedValue<KeyboardUiState>('closed')};
}
