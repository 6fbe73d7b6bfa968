import {type ScreenCallbacks, setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {Opening} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';

import {useKeyboardState} from './keyboard/state';

/** Opens a sheet once keyboard and emoji picker have made room. The sheet hands its result to `onChosen`. */
export function useOpenSheet<Screen extends keyof ScreenCallbacks>(
  screen: Screen,
  onChosen: ScreenCallbacks[Screen],
  ...props: Opening<Screen>
): () => void {
  const {blurAndDismissKeyboard} = useKeyboardState();
  async function open() {
    await blurAndDismissKeyboard();
    setCallback(screen, onChosen);
    navigateToScreen(screen, ...props);
  }
  return () => startDetached(open(), 'Opening a sheet');
}
