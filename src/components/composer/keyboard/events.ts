import {scheduleOnRN} from 'react-native-worklets';

import {isEdgeToEdge} from '@/constants/device';
import {type KeyboardMove, useKeyboardMoves} from '@/platform/keyboard';

import {InputContainerStateType, isEmojiPickerActive, type KeyboardStateContext, movePicker} from './context';

const {EMOJI_PICKER_OPEN, EMOJI_SEARCH_ACTIVE, IDLE, KEYBOARD_OPEN, KEYBOARD_OPENING, KEYBOARD_TO_EMOJI} =
  InputContainerStateType;

/** The height of what the picker shows above the keyboard: its search field and the emoji found. */
const EMOJI_SEARCH_HEIGHT = 120;

type Options = {
  /** The room under the composer at rest, which the keyboard covers before it lifts anything. */
  roomBelow: number;
  inputViewId: number | undefined;
  onPickerReplaced: () => void;
};

/** Lets the composer ride on the keyboard. */
export function useKeyboardEvents(context: KeyboardStateContext, {roomBelow, inputViewId, onPickerReplaced}: Options) {
  const {currentState, inputAccessoryHeight, isDraggingKeyboard, isEnabled, postInputTranslateY} = context;

  function liftOf({height}: KeyboardMove) {
    'worklet';
    return Math.max(0, height - roomBelow);
  }

  function isFollowing() {
    'worklet';
    return isEdgeToEdge && isEnabled.get();
  }

  useKeyboardMoves(inputViewId, {
    start(move) {
      'worklet';
      if (!isFollowing() || move.height === 0) {
        return;
      }
      if (currentState.get() === EMOJI_SEARCH_ACTIVE) {
        movePicker(context, liftOf(move) + EMOJI_SEARCH_HEIGHT, move.duration);
      } else {
        currentState.set(KEYBOARD_OPENING);
      }
    },
    move(move) {
      'worklet';
      if (isFollowing() && inputAccessoryHeight.get() === 0) {
        postInputTranslateY.set(liftOf(move));
      }
    },
    drag(move) {
      'worklet';
      if (isFollowing() && !isEmojiPickerActive(context)) {
        isDraggingKeyboard.set(true);
        postInputTranslateY.set(liftOf(move));
      }
    },
    end(move) {
      'worklet';
      isDraggingKeyboard.set(false);
      if (!isFollowing()) {
        return;
      }
      if (currentState.get() === KEYBOARD_TO_EMOJI) {
        currentState.set(EMOJI_PICKER_OPEN);
      }
      if (isEmojiPickerActive(context)) {
        return;
      }
      const lift = liftOf(move);
      if (currentState.get() === KEYBOARD_OPENING) {
        context.hasZeroKeyboardHeight.set(lift === 0);
      }
      if (lift > 0) {
        context.pickerHeight.set(lift);
      }
      currentState.set(lift > 0 ? KEYBOARD_OPEN : IDLE);
      postInputTranslateY.set(lift);
      inputAccessoryHeight.set(0);
      scheduleOnRN(onPickerReplaced);
    },
  });
}
