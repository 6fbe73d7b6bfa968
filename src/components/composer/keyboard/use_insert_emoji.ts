import {glyphByName} from '@/utils/emoji/names';

import {useKeyboardState} from './state';

/** Returns a function that writes an emoji at the composer's cursor. */
export function useInsertEmoji(): (name: string) => void {
  const {updateValue, updateCursorPosition, stateContext} = useKeyboardState();
  return (name) => {
    const emoji = glyphByName(name.trim()) ?? ` :${name}: `;
    const position = stateContext.cursorPosition.get();
    updateCursorPosition(position + emoji.length);
    updateValue((text) => text.slice(0, position) + emoji + text.slice(position));
  };
}
