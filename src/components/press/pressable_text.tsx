import {useEffect, useRef} from 'react';
import {Text, type GestureResponderEvent, type TextProps} from 'react-native';

import {otherWaysToLongPress} from './long_press';

type Props = Omit<TextProps, 'onPress' | 'onLongPress'> & {
  onPress?: () => void;
  /** Also called by the right mouse button and the menu key. */
  onLongPress?: () => void;
  onPressedChange?: (isPressed: boolean) => void;
  /** The address that a press opens, shown while the mouse rests on the text. */
  target?: string;
};

type BrowserEvent = {key?: string; currentTarget: unknown; preventDefault(): void; stopPropagation(): void};

/** Shorter than the time after which a phone's browser opens its own menu. */
const LONG_PRESS_MS = 400;
/** For this long after a long press, the browser may still send a click. */
const LATE_CLICK_MS = 100;
const MAX_DRIFT = 10;

/** On Enter, a browser presses only links that have an address, so this presses the others. */
export const LINK_PROPS = {
  role: 'link',
  onKeyDown(event: BrowserEvent) {
    if (event.key === 'Enter' && isClickable(event.currentTarget)) {
      event.preventDefault();
      event.stopPropagation();
      event.currentTarget.click();
    }
  },
} as const;

/**
 * A piece of text inside a paragraph that can be pressed by itself. In a browser, text has no long press, and the post
 * around it would take it instead. So this view claims the touch and times it itself.
 */
export function PressableText({onPress, onLongPress, onPressedChange, target, ...props}: Props) {
  const hold = useRef<{x: number; y: number; timer: ReturnType<typeof setTimeout>}>(undefined);
  const deafUntil = useRef(0);
  const stopTiming = () => clearTimeout(hold.current?.timer);
  useEffect(() => () => clearTimeout(hold.current?.timer), []);

  function pressUnlessJustHeld() {
    if (Date.now() >= deafUntil.current) {
      onPress?.();
    }
  }

  function onHeld() {
    if (onLongPress) {
      deafUntil.current = Infinity;
      onLongPress();
    }
  }

  function onEnd() {
    stopTiming();
    deafUntil.current = Math.min(deafUntil.current, Date.now() + LATE_CLICK_MS);
    onPressedChange?.(false);
  }

  const handlers = {
    onStartShouldSetResponder: () => true,
    onResponderGrant({nativeEvent}: GestureResponderEvent) {
      hold.current = {x: nativeEvent.pageX, y: nativeEvent.pageY, timer: setTimeout(onHeld, LONG_PRESS_MS)};
      deafUntil.current = 0;
      onPressedChange?.(true);
    },
    onResponderMove({nativeEvent: {pageX, pageY}}: GestureResponderEvent) {
      if (hold.current && Math.hypot(pageX - hold.current.x, pageY - hold.current.y) > MAX_DRIFT) {
        stopTiming();
      }
    },
    onResponderRelease: onEnd,
    onResponderTerminate: onEnd,
    onPress: pressUnlessJustHeld,
    ...(target && {dataSet: {tooltip: target}}),
    ...(onLongPress && otherWaysToLongPress(onLongPress, {timesTouches: true})),
  };
  return <Text {...LINK_PROPS} {...props} {...handlers} />;
}

function isClickable(element: unknown): element is {click(): void} {
  return typeof element === 'object' && element !== null && 'click' in element;
}
