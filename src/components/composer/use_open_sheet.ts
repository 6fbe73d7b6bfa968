import type {ScreenName} from '@/constants/screens';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {Opening} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {useKeyboardState} from './keyboard/state';

/** Opens a sheet once keyboard and emoji picker have made room. The sheet hands its result to `onChosen`. */
export function useOpenSheet<Screen extends ScreenName>(
  screen: Screen,
  onChosen: (choice: never) => unknown,
  ...props: Opening<Screen>
): () => void {
  const {blurAndDismissKeyboard} = useKeyboardState();
  async function open() {
    await blurAndDismissKeyboard();
    setCallback(onChosen);
    navigateToScreen(screen, ...props);
  }
  return usePreventDoubleTap(() => startDetached(open(), 'Opening a sheet'));
}
