import {type ReactNode, type SetStateAction, useCallback, useEffect, useMemo, useRef, useState} from 'react';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {isEdgeToEdge} from '@/constants/device';
import {Events} from '@/constants/events';
import type {ComposerInputRef} from '@/platform/composer_input';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {delay} from '@/utils/promises';

import {
  createKeyboardStateContext,
  InputContainerStateType,
  isEmojiPickerActive,
  type KeyboardStateContext,
  PICKER_MOVE_MS,
  recordScroll,
} from './context';
import {useKeyboardEvents} from './events';
import {type KeyboardStateMachine, type PickerState, useKeyboardStateMachine} from './machine';
import {KeyboardState, type TextSetters} from './state';

type Props = {children: ReactNode; tabBarHeight?: number; enabled?: boolean};

/** Knows for one screen where its composer stands while the keyboard or the emoji picker comes and goes. */
export function KeyboardStateProvider({children, tabBarHeight = 0, enabled = false}: Props) {
  const inputRef = useRef<ComposerInputRef>(null);
  const [stateContext] = useState(createKeyboardStateContext);
  const [picker, setPicker] = useState<PickerState>('hidden');
  const [composerHeight, setComposerHeight] = useState(0);
  const [inputViewId, setInputViewId] = useState<number>();
  const setters = useRef<TextSetters>(undefined);
  const stateMachine = useKeyboardStateMachine(stateContext, setPicker);

  useKeyboardEvents(stateContext, {
    roomBelow: tabBarHeight + useSafeAreaInsets().bottom,
    inputViewId,
    onPickerReplaced: useCallback(() => setPicker('hidden'), []),
  });

  const operations = useMemo(
    () => ({
      onScroll(offset: number) {
        'worklet';
        recordScroll(stateContext, offset);
      },
      setPostInputContainerHeight(height: number) {
        stateContext.postInputContainerHeight.set(height);
        // Only a composer that lies over the list takes room from it.
        if (isEdgeToEdge) {
          setComposerHeight(height);
        }
      },
      setIsEmojiSearchFocused: (isFocused: boolean) =>
        isFocused ? stateMachine.onUserFocusEmojiSearch() : stateMachine.onUserBlurEmojiSearch(),
      registerPostInputCallbacks(registered?: TextSetters) {
        setters.current = registered;
        setInputViewId(inputRef.current?.viewId());
      },
      updateValue: (value: SetStateAction<string>) => setters.current?.updateValue(value),
      updateCursorPosition(position: number) {
        // A second emoji can be picked before the first one is drawn.
        stateContext.cursorPosition.set(position);
        setters.current?.updateCursorPosition(position);
      },
      closeInputAccessoryView: () => closePicker(stateContext, stateMachine),
      blurAndDismissKeyboard: async () => {
        if (isEmojiPickerActive(stateContext)) {
          await closePicker(stateContext, stateMachine);
        } else {
          // If no keyboard is visible, `dismiss` would only take the focus from a field of the next screen.
          if (keyboard.isVisible()) {
            await keyboard.dismiss();
          }
          inputRef.current?.blur();
        }
      },
    }),
    [stateContext, stateMachine],
  );

  useAppEvent(Events.BLUR_AND_DISMISS_KEYBOARD, () =>
    startDetached(operations.blurAndDismissKeyboard(), 'Dismissing the keyboard'),
  );
  useEnabled(stateContext, enabled, operations.blurAndDismissKeyboard);

  const state = useMemo(
    () => ({
      ...operations,
      stateContext,
      stateMachine,
      inputRef,
      enabled,
      postInputContainerHeight: composerHeight,
      showInputAccessoryView: picker !== 'hidden',
      isEmojiSearchFocused: picker === 'searching',
    }),
    [operations, stateContext, stateMachine, enabled, composerHeight, picker],
  );

  return <KeyboardState value={state}>{children}</KeyboardState>;
}

async function closePicker({currentState}: KeyboardStateContext, machine: KeyboardStateMachine) {
  if (currentState.get() === InputContainerStateType.EMOJI_SEARCH_ACTIVE) {
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
  }
  machine.onUserCloseEmoji();
  await delay(PICKER_MOVE_MS);
}

/** A covered screen follows its own keyboard until that has closed, but not the keyboards of later screens. */
function useEnabled(context: KeyboardStateContext, enabled: boolean, dismiss: () => Promise<void>) {
  const wasEnabled = useRef(false);

  useEffect(() => {
    let isCurrent = true;
    async function disable() {
      await dismiss();
      if (isCurrent) {
        context.isEnabled.set(false);
        context.currentState.set(InputContainerStateType.IDLE);
        context.postInputTranslateY.set(0);
      }
    }

    if (enabled) {
      context.isEnabled.set(true);
    } else if (wasEnabled.current) {
      startDetached(disable(), 'Dismissing the keyboard');
    }
    wasEnabled.current = enabled;
    return () => {
      isCurrent = false;
    };
  }, [context, enabled, dismiss]);
}
