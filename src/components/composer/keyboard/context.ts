import {Dimensions} from 'react-native';
import {makeMutable, withTiming} from 'react-native-reanimated';

import {isEdgeToEdge} from '@/constants/device';
import {nameMirror} from '@/constants/name_mirror';

export const InputContainerStateType = nameMirror([
  'EMOJI_PICKER_OPEN',
  'EMOJI_SEARCH_ACTIVE',
  'IDLE',
  'KEYBOARD_OPEN',
  'KEYBOARD_OPENING',
  'KEYBOARD_TO_EMOJI',
]);
export type InputContainerStateType = keyof typeof InputContainerStateType;

/** The emoji picker's height until that of the keyboard is known. */
const DEFAULT_INPUT_ACCESSORY_HEIGHT = 300;
/** What the picker leaves of a phone's low window. In a browser the layout shrinks the picker instead. */
const ROOM_ABOVE_PICKER = 200;
export const PICKER_MOVE_MS = 250;

export type KeyboardStateContext = ReturnType<typeof createKeyboardStateContext>;

/** The state of the room under a composer, shared by the JavaScript thread and the UI thread. */
export function createKeyboardStateContext() {
  return {
    currentState: makeMutable<InputContainerStateType>(InputContainerStateType.IDLE),
    isEnabled: makeMutable(false),
    /** How far the composer is lifted. Without edge-to-edge it stays 0: the system makes room for the keyboard. */
    postInputTranslateY: makeMutable(0),
    postInputContainerHeight: makeMutable(0),
    inputAccessoryHeight: makeMutable(0),
    /** The picker takes the keyboard's place, and so its last height. */
    pickerHeight: makeMutable(
      isEdgeToEdge
        ? Math.min(DEFAULT_INPUT_ACCESSORY_HEIGHT, Dimensions.get('window').height - ROOM_ABOVE_PICKER)
        : DEFAULT_INPUT_ACCESSORY_HEIGHT,
    ),
    /** True with a hardware keyboard, and until a keyboard has shown on the screen. */
    hasZeroKeyboardHeight: makeMutable(true),
    isDraggingKeyboard: makeMutable(false),
    isEmojiPickerTransition: makeMutable(false),
    /** True while the field gets the focus back after a pick. The picker then stays open for the next emoji. */
    isPickingEmoji: makeMutable(false),
    /** How far the list would be scrolled if the composer were not lifted. */
    scrollPosition: makeMutable(0),
    cursorPosition: makeMutable(0),
  };
}

export function isEmojiPickerActive({currentState}: KeyboardStateContext): boolean {
  'worklet';
  const {EMOJI_PICKER_OPEN, EMOJI_SEARCH_ACTIVE, KEYBOARD_TO_EMOJI} = InputContainerStateType;
  const state = currentState.get();
  return state === EMOJI_PICKER_OPEN || state === EMOJI_SEARCH_ACTIVE || state === KEYBOARD_TO_EMOJI;
}

export function movePicker(context: KeyboardStateContext, height: number, duration: number): void {
  'worklet';
  context.inputAccessoryHeight.set(withTiming(height, {duration}));
  if (isEdgeToEdge) {
    context.postInputTranslateY.set(withTiming(height, {duration}));
  }
}

/**
 * Notes where the user has scrolled to. Scrolling that only makes up for a moving keyboard or picker does not count.
 */
export function recordScroll(context: KeyboardStateContext, offset: number): void {
  'worklet';
  const isMoving =
    context.currentState.get() === InputContainerStateType.KEYBOARD_OPENING ||
    context.isDraggingKeyboard.get() ||
    context.isEmojiPickerTransition.get();
  const lift = context.postInputTranslateY.get();
  if (context.isEnabled.get() && !isMoving && (lift > 0 || offset > 0 || context.scrollPosition.get() === 0)) {
    context.scrollPosition.set(offset + lift);
  }
}
