import {useMemo} from 'react';

import {dropSecondPress} from '@/platform/focus';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import {
  InputContainerStateType,
  isEmojiPickerActive,
  type KeyboardStateContext,
  movePicker,
  PICKER_MOVE_MS,
} from './context';

const {EMOJI_PICKER_OPEN, EMOJI_SEARCH_ACTIVE, IDLE, KEYBOARD_OPEN, KEYBOARD_TO_EMOJI} = InputContainerStateType;

/** What the user does with the emoji picker. */
export type KeyboardStateMachine = {
  /** Shows the picker. Blur the field afterwards, so that the keyboard leaves its place to it. */
  onUserOpenEmoji: () => void;
  onUserCloseEmoji: () => void;
  onUserFocusInput: () => void;
  onUserFocusEmojiSearch: () => void;
  onUserBlurEmojiSearch: () => void;
};

export type PickerState = 'hidden' | 'shown' | 'searching';

export function useKeyboardStateMachine(
  context: KeyboardStateContext,
  setPicker: (picker: PickerState) => void,
): KeyboardStateMachine {
  const timer = useLatestTimer();

  return useMemo(() => {
    const {currentState, hasZeroKeyboardHeight, isEmojiPickerTransition, isPickingEmoji, pickerHeight} = context;

    function move(height: number, duration: number, after?: () => void) {
      dropSecondPress();
      isEmojiPickerTransition.set(true);
      movePicker(context, height, duration);
      timer.start(PICKER_MOVE_MS, () => {
        isEmojiPickerTransition.set(false);
        after?.();
      });
    }

    function close() {
      if (isEmojiPickerActive(context)) {
        currentState.set(IDLE);
        move(0, PICKER_MOVE_MS, () => setPicker('hidden'));
      }
    }

    return {
      onUserOpenEmoji() {
        const replacesKeyboard = currentState.get() === KEYBOARD_OPEN;
        currentState.set(replacesKeyboard ? KEYBOARD_TO_EMOJI : EMOJI_PICKER_OPEN);
        setPicker('shown');
        move(pickerHeight.get(), replacesKeyboard ? 0 : PICKER_MOVE_MS);
      },
      onUserCloseEmoji: close,
      onUserFocusInput() {
        // A keyboard that rises takes the picker's place by itself. So the picker is closed here only if none will.
        if (hasZeroKeyboardHeight.get() && !isPickingEmoji.get()) {
          close();
        }
      },
      onUserFocusEmojiSearch() {
        currentState.set(EMOJI_SEARCH_ACTIVE);
        setPicker('searching');
      },
      onUserBlurEmojiSearch() {
        if (currentState.get() === EMOJI_SEARCH_ACTIVE) {
          currentState.set(EMOJI_PICKER_OPEN);
          setPicker('shown');
          move(pickerHeight.get(), PICKER_MOVE_MS);
        }
      },
    };
  }, [context, setPicker, timer]);
}
