import {createContext, type RefObject, type SetStateAction, use, useState} from 'react';

import type {ComposerInputRef} from '@/platform/composer_input';

import {createKeyboardStateContext, type KeyboardStateContext} from './context';
import type {KeyboardStateMachine} from './machine';

export type TextSetters = {
  updateValue: (value: SetStateAction<string>) => void;
  updateCursorPosition: (position: number) => void;
};

/** The text's setters do nothing until a composer has registered its own. */
export type KeyboardStateContextValue = TextSetters & {
  stateContext: KeyboardStateContext;
  stateMachine: KeyboardStateMachine;
  inputRef: RefObject<ComposerInputRef | null>;
  /** A worklet, for the list's `useListScroll`. */
  onScroll: (offset: number) => void;
  /** Whether the screen is the one on top. */
  enabled: boolean;
  postInputContainerHeight: number;
  setPostInputContainerHeight: (height: number) => void;
  showInputAccessoryView: boolean;
  isEmojiSearchFocused: boolean;
  setIsEmojiSearchFocused: (isFocused: boolean) => void;
  registerPostInputCallbacks: (setters: TextSetters | undefined) => void;
  /** Closes the emoji picker if that is shown, and else the keyboard. */
  blurAndDismissKeyboard: () => Promise<void>;
  closeInputAccessoryView: () => Promise<void>;
};

export const KeyboardState = createContext<KeyboardStateContextValue | undefined>(undefined);

/** On a screen without a composer nothing moves, and the operations do nothing. */
export function useKeyboardState(): KeyboardStateContextValue {
  const provided = use(KeyboardState);
  const [first] = useState(() => provided ?? createStandAloneState());
  return provided ?? first;
}

function createStandAloneState(): KeyboardStateContextValue {
  return {
    stateContext: createKeyboardStateContext(),
    stateMachine: {
      onUserOpenEmoji: nothing,
      onUserCloseEmoji: nothing,
      onUserFocusInput: nothing,
      onUserFocusEmojiSearch: nothing,
      onUserBlurEmojiSearch: nothing,
    },
    inputRef: {current: null},
    onScroll: nothing,
    enabled: false,
    postInputContainerHeight: 0,
    setPostInputContainerHeight: nothing,
    showInputAccessoryView: false,
    isEmojiSearchFocused: false,
    setIsEmojiSearchFocused: nothing,
    registerPostInputCallbacks: nothing,
    updateValue: nothing,
    updateCursorPosition: nothing,
    blurAndDismissKeyboard: async () => {},
    closeInputAccessoryView: async () => {},
  };
}

function nothing() {
  'worklet';
}
