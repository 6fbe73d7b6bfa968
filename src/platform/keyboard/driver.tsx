import {useEffect} from 'react';
import {DeviceEventEmitter, Keyboard} from 'react-native';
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
import {scheduleOnUI} from 'react-native-worklets';

import type {KeyboardDriver, KeyboardMove, KeyboardMoves, KeyboardUi} from '.';
import {deviceBridge} from '../device_bridge';
import {dropSecondPress} from '../focus/double_presses';
import {createSignal} from '../signal';
import {startTimer} from '../time';
import {giveKeyCommand, onKeyCommand} from './key_commands';

export const driver: KeyboardDriver = {
  keyboard: {
    isVisible: () => KeyboardController.isVisible(),
    isOnScreen: () => KeyboardController.isVisible(),
    dismiss,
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

deviceBridge?.addListener('onEnter', () => giveKeyCommand('enter'));

/** Drops the second half of a double press, since what the press opens comes only once the keyboard is gone. */
function dismiss() {
  if (KeyboardController.isVisible()) {
    dropSecondPress();
  }
  return KeyboardController.dismiss();
}

/** The keyboard slides away in less than this time. */
const LONGEST_SLIDE_MS = 500;

/**
 * The library does not notice that a keyboard goes when another app comes to the front. What stands on the keyboard
 * would stay up, and `dismiss` would wait for ever. React Native does report this, but reports any other keyboard
 * before it has slid away.
 */
const missedEnd = createSignal("the keyboard's missed end");
Keyboard.addListener('keyboardDidHide', () =>
  startTimer(LONGEST_SLIDE_MS, () => {
    if (KeyboardController.isVisible() && !Keyboard.isVisible()) {
      DeviceEventEmitter.emit('KeyboardController::keyboardDidHide', {...KeyboardController.state(), height: 0});
      missedEnd.emit();
    }
  }),
);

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
  useEffect(() => {
    const subscription = missedEnd.on(() => end && scheduleOnUI(end, {height: 0, duration: 0, isOwnField: true}));
    return () => subscription.remove();
  }, [end]);
}

function useKeyboardHeight() {
  return useKeyboardState((state) => (state.isVisible ? state.height : 0));
}

function useKeyboardUi(): KeyboardUi {
  const height = useSharedValue(KeyboardController.isVisible() ? KeyboardController.state().height : 0);
  const follow = (event: KeyboardMove) => {
    'worklet';
    height.set(event.height);
  };
  useKeyboardMoves(undefined, {move: follow, drag: follow, end: follow});
  return {height};
}
