import {useEffect} from 'react';

import {type TextSetters, useKeyboardState} from './state';

/** Lets the emoji picker and the tools write into the text, at its cursor. */
export function useSharedCursor({
  cursorPosition,
  updateValue,
  updateCursorPosition,
}: TextSetters & {cursorPosition: number}) {
  const {registerPostInputCallbacks, setCursorPosition} = useKeyboardState();
  useEffect(() => setCursorPosition(cursorPosition), [setCursorPosition, cursorPosition]);
  useEffect(() => {
    registerPostInputCallbacks({updateValue, updateCursorPosition});
    return () => registerPostInputCallbacks(undefined);
  }, [registerPostInputCallbacks, updateValue, updateCursorPosition]);
}
