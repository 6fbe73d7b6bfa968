import {useEffect, useState, type ComponentType, type ReactNode, type RefCallback, type RefObject} from 'react';
import {useWindowDimensions, type ScrollView, type ScrollViewProps, type View} from 'react-native';
import type {SharedValue} from 'react-native-reanimated';

import type {Listen} from '../signal';
import {driver} from './driver';

export type KeyCommand = 'enter' | 'shift-enter' | 'find-channels';

interface Keyboard {
  isVisible(): boolean;
  /** Whether the user types on the screen. A browser does not tell, so there it goes by the kind of device. */
  isOnScreen(): boolean;
  /** Settles once the keyboard is gone. */
  dismiss(): Promise<void>;
  onShow: Listen<[]>;
  onHide: Listen<[]>;
  /** Hardware keys. 'enter' comes only on a phone, and from the composer's field: others have `onSubmitEditing`. */
  onKeyCommand: Listen<[key: KeyCommand]>;
}

export type KeyboardMove = {height: number; duration: number; isOwnField: boolean};
export type KeyboardMoves = Partial<Record<'start' | 'move' | 'drag' | 'end', (event: KeyboardMove) => void>>;
/** The keyboard's height at each moment, also while it moves. */
export type KeyboardUi = {height: SharedValue<number>};
type KeyboardGestureAreaProps = {textInputNativeID: string; children: ReactNode};

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  bottomOffset?: number;
  ref?: RefCallback<Pick<ScrollView, 'scrollTo'>>;
};

export interface KeyboardDriver {
  keyboard: Keyboard;
  /** Whether arrow keys reach a field. Android's keyboard on the screen has none. */
  fieldsHearArrowKeys: boolean;
  /** The handlers are worklets. `isOwnField` tells them whether the keyboard moves for the field `viewId`. */
  useKeyboardMoves: (viewId: number | undefined, handlers: KeyboardMoves) => void;
  /** 0 while the keyboard is closed. */
  useKeyboardHeight: () => number;
  useKeyboardUi: () => KeyboardUi;
  KeyboardProvider: ComponentType<{children: ReactNode}>;
  KeyboardAwareScrollView: ComponentType<KeyboardAwareScrollViewProps>;
  KeyboardGestureArea: ComponentType<KeyboardGestureAreaProps>;
}

export const {
  keyboard,
  fieldsHearArrowKeys,
  useKeyboardMoves,
  useKeyboardHeight,
  useKeyboardUi,
  KeyboardProvider,
  KeyboardAwareScrollView,
  KeyboardGestureArea,
} = driver;

/** How many points of the view lie under the keyboard. */
export function useKeyboardOverlap(view: RefObject<View | null>): number {
  const keyboardHeight = useKeyboardHeight();
  const windowHeight = useWindowDimensions().height;
  const [spaceBelow, setSpaceBelow] = useState(0);

  useEffect(() => {
    view.current?.measureInWindow((_x, y, _width, height) => setSpaceBelow(Math.max(0, windowHeight - y - height)));
  }, [view, keyboardHeight, windowHeight]);

  return Math.max(0, keyboardHeight - spaceBelow);
}
