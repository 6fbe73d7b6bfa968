import {useEffect} from 'react';

import {type TextSetters, useKeyboardState} from './state';

/** Lets the emoji picker and the tools write into the text, at its cursor. */
export function useSharedCursor({
  cursorPosition,
  updateValue,
  updateCursorPosition,
}: TextSetters & {cursorPosition: number}) {
  const {registerPostInputCallbacks, stateContext} = useKeyboardState();
  useEffect(() => stateContext.cursorPosition.set(cursorPosition), [stateContext, cursorPosition]);
  useEffect(() => {
    registerPostInputCallbacks({updateValue, updateCursorPosition});
    return () => registerPostInputCallbacks(undefined);
  }, [registerPostInputCallbacks, updateValue, updateCursorPosition]);
}
