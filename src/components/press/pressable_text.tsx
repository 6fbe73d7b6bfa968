import {useEffect, useRef} from 'react';
import {Text, type GestureResponderEvent, type TextProps} from 'react-native';

import {otherWaysToLongPress} from './long_press';

type Props = Omit<TextProps, 'onPress' | 'onLongPress'> & {
  onPress?: () => void;
  /** Also by the right mouse button and the keyboard's menu key. */
  onLongPress?: () => void;
  onPressedChange?: (isPressed: boolean) => void;
  /** Where a press leads, for a resting mouse. */
  target?: string;
};

type BrowserEvent = {key?: string; currentTarget: unknown; preventDefault(): void; stopPropagation(): void};

/** Shorter than the time after which a phone's browser opens its own menu. */
const LONG_PRESS_MS = 400;
/** So long after a long press has ended, the click that the browser makes of it may still come. */
const LATE_CLICK_MS = 100;
const MAX_DRIFT = 10;

/** A browser presses by Enter only the links that have an address. */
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
 * A run inside a paragraph that takes presses of its own. A browser's text knows no long press, and that of the post
 * around it would fire instead, so the run claims the touch and times it itself.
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
    ...(target && {dataSet: {target}}),
    ...(onLongPress && otherWaysToLongPress(onLongPress, {timesTouches: true})),
  };
  return <Text {...LINK_PROPS} {...props} {...handlers} />;
}

function isClickable(element: unknown): element is {click(): void} {
  return typeof element === 'object' && element !== null && 'click' in element;
}
