import {type ReactNode, useEffect} from 'react';
import {useSharedValue} from 'react-native-reanimated';

import type {KeyboardDriver, KeyboardUi} from '.';
import {isField, isKeyFor} from '../browser_field';
import {device} from '../device';
import {isIPhone} from '../runtime/browser_iphone';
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
  KeyboardProvider,
  KeyboardAwareScrollView,
  KeyboardGestureArea: ({children}) => children,
};

function takeFindChannels(event: KeyboardEvent) {
  if ((event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey && isKeyFor('k', event)) {
    event.preventDefault();
    giveKeyCommand('find-channels');
  }
}

/**
 * Ends the page above an iPhone's keyboard, which would lie over it and push its header out of the window. Other phones
 * do this by themselves, since public/index.html asks for it.
 */
function KeyboardProvider({children}: {children: ReactNode}) {
  useEffect(() => {
    const view = window.visualViewport;
    if (!view || !isIPhone) {
      return undefined;
    }
    const fit = () => {
      // Fingers that zoom change the size, too.
      if (view.scale === 1) {
        document.documentElement.style.height = `${view.height}px`;
        window.scrollTo(0, 0);
      }
    };
    view.addEventListener('resize', fit);
    return () => view.removeEventListener('resize', fit);
  }, []);
  return children;
}

function useKeyboardUi(): KeyboardUi {
  return {height: useSharedValue(0)};
}
