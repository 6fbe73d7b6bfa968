import {
  KeyboardAwareScrollView,
  KeyboardController,
  KeyboardEvents,
  KeyboardGestureArea,
  KeyboardProvider,
  useGenericKeyboardHandler,
  useKeyboardState,
  type NativeEvent,
} from 'react-native-keyboard-controller';
import {useSharedValue} from 'react-native-reanimated';

import type {KeyboardDriver, KeyboardMoves, KeyboardUi, KeyboardUiState} from '.';
import {onKeyCommand} from './key_commands';

export const driver: KeyboardDriver = {
  keyboard: {
    isVisible: () => KeyboardController.isVisible(),
    isOnScreen: () => KeyboardController.isVisible(),
    dismiss: () => KeyboardController.dismiss(),
    onShow: (listener) => KeyboardEvents.addListener('keyboardDidShow', () => listener()),
    onHide: (listener) => KeyboardEvents.addListener('keyboardDidHide', () => listener()),
    onKeyCommand,
  },
  fieldsHearArrowKeys: false,
  useKeyboardMoves,
  useKeyboardHeight,
  useKeyboardUi,
  KeyboardProvider: ({children}) => (
    <KeyboardProvider statusBarTranslucent navigationBarTranslucent preserveEdgeToEdge preload>
      {children}
    </KeyboardProvider>
  ),
  KeyboardAwareScrollView,
  KeyboardGestureArea: ({textInputNativeID, children}) => (
    <KeyboardGestureArea textInputNativeID={textInputNativeID} enableSwipeToDismiss={false} style={{flex: 1}}>
      {children}
    </KeyboardGestureArea>
  ),
};

function useKeyboardMoves(viewId: number | undefined, {start, move, drag, end}: KeyboardMoves) {
  const handOn =
    (handler: KeyboardMoves['move']) =>
    ({height, duration, target}: NativeEvent) => {
      'worklet';
      handler?.({height, duration, isOwnField: target === viewId});
    };
  useGenericKeyboardHandler(
    {onStart: handOn(start), onMove: handOn(move), onInteractive: handOn(drag), onEnd: handOn(end)},
    [viewId, start, move, drag, end],
  );
}

function useKeyboardHeight() {
  return useKeyboardState((state) => (state.isVisible ? state.height : 0));
}

function useKeyboardUi(): KeyboardUi {
  const isOpen = KeyboardController.isVisible();
  const height = useSharedValue(isOpen ? KeyboardController.state().height : 0);
  const state = useSharedValue<KeyboardUiState>(isOpen ? 'open' : 'closed');
  const follow = (event: NativeEvent) => {
    'worklet';
    height.set(event.height);
  };
  useGenericKeyboardHandler(
    {
      onStart: (event) => {
        'worklet';
        state.set(event.height > 0 ? 'opening' : 'closing');
      },
      onMove: follow,
      onInteractive: follow,
      onEnd: (event) => {
        'worklet';
        follow(event);
        state.set(event.height > 0 ? 'open' : 'closed');
      },
    },
    [],
  );
  return {height, state};
}
