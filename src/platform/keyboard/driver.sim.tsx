import {useEffect, useSyncExternalStore} from 'react';
import {ScrollView} from 'react-native';
import {useSharedValue} from 'react-native-reanimated';

import type {KeyboardDriver, KeyboardMoves, KeyboardUi} from '.';
import {Emitter} from '../events';
import {demandWorklets} from '../worklets';
import {giveKeyCommand, onKeyCommand} from './key_commands';

const changes = new Emitter<{height: []; show: []; hide: []}>();
let height = 0;

export const control = {
  /** Opens the keyboard, or closes it with 0. */
  setHeight(points: number) {
    if (points !== height) {
      height = points;
      changes.emit('height');
      changes.emit(points > 0 ? 'show' : 'hide');
    }
  },
  press: giveKeyCommand,
  reset: () => control.setHeight(0),
};

export const driver: KeyboardDriver = {
  keyboard: {
    isVisible: () => height > 0,
    isOnScreen: () => height > 0,
    dismiss: async () => control.setHeight(0),
    onShow: (listener) => changes.on('show', listener),
    onHide: (listener) => changes.on('hide', listener),
    onKeyCommand,
  },
  fieldsHearArrowKeys: false,
  useKeyboardMoves,
  useKeyboardHeight,
  useKeyboardUi,
  KeyboardProvider: ({children}) => children,
  KeyboardAwareScrollView: ScrollView,
  KeyboardGestureArea: ({children}) => children,
};

function useKeyboardMoves(_viewId: number | undefined, handlers: KeyboardMoves) {
  demandWorklets('useKeyboardMoves', handlers);
  useEffect(() =>
    followHeight(() => {
      for (const handler of [handlers.start, handlers.move, handlers.end]) {
        handler?.({height, duration: 0, isOwnField: true});
      }
    }),
  );
}

function useKeyboardHeight() {
  return useSyncExternalStore(followHeight, () => height);
}

function useKeyboardUi(): KeyboardUi {
  const ui = {height: useSharedValue(height)};
  useEffect(() => followHeight(() => ui.height.set(height)));
  return ui;
}

function followHeight(listener: () => void) {
  const subscription = changes.on('height', listener);
  return () => subscription.remove();
}
