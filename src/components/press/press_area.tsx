import {type ReactNode, type Ref, useContext} from 'react';
import {
  Pressable,
  StyleSheet,
  View,
  type GestureResponderEvent,
  type Insets,
  type PressableProps,
  type Role,
  type StyleProp,
  type ViewStyle,
} from 'react-native';

import {dropSecondPress} from '@/platform/focus';

import {HeldRow} from './held_row';
import {otherWaysToLongPress} from './long_press';

/** `hovered` is only known in a browser. */
export type PressState = {pressed: boolean; hovered?: boolean};

export type PressAreaProps = Omit<PressableProps, 'children' | 'style' | 'onLongPress'> & {
  /** Also called by the right mouse button, the menu key and a screen reader's action. */
  onLongPress?: () => unknown;
  'aria-current'?: boolean;
  'aria-pressed'?: boolean;
  ref?: Ref<View>;
  style?: StyleProp<ViewStyle> | ((state: PressState) => StyleProp<ViewStyle>);
  children?: ReactNode | ((state: PressState) => ReactNode);
};

const AT_REST: PressState = {pressed: false};

/**
 * The base of all controls that can be pressed; it has no look of its own. Screen readers treat it as a button, named
 * by its text or its `accessibilityLabel`. An area that contains other controls, like a post, needs another `role`.
 */
export function PressArea({disabled, hitSlop, style, children, ...props}: PressAreaProps) {
  const shown = (state: PressState) => (disabled ? AT_REST : state);
  const isOn = props['aria-pressed'] ?? props['aria-current'];
  const holdRow = useContext(HeldRow);
  function fold(event: GestureResponderEvent) {
    // The second half of a double press would undo what the first has done.
    dropSecondPress();
    props.onPress?.(event);
  }
  return (
    <Pressable
      role={props.accessibilityRole ? undefined : 'button'}
      hitSlop={hitSlop}
      onLongPress={holdRow}
      {...(!props.role && props['aria-selected'] && CURRENT)}
      // Android knows neither `aria-pressed` nor `aria-current`.
      accessibilityState={isOn === undefined ? undefined : {selected: Boolean(isOn)}}
      {...(!disabled && CHOICES.has(props.role) && PRESSED_BY_SPACE)}
      {...(!disabled && props.onLongPress && otherWaysToLongPress(props.onLongPress, {timesTouches: true}))}
      {...props}
      {...(props['aria-expanded'] !== undefined && {onPress: fold})}
      {...(disabled && INERT)}
      style={(state) => [
        disabled ? styles.disabled : styles.enabled,
        typeof style === 'function' ? style(shown(state)) : style,
      ]}
    >
      {(state) => (
        <>
          {hitSlop ? <View style={reachOf(hitSlop)} /> : null}
          {typeof children === 'function' ? children(shown(state)) : children}
        </>
      )}
    </Pressable>
  );
}

/** For a button, browsers ignore `aria-selected`, so `aria-current` is set as well. */
const CURRENT = {'aria-current': true};

const CHOICES: ReadonlySet<Role | undefined> = new Set(['checkbox', 'option', 'radio', 'switch', 'tab']);

/** In a browser, `Pressable` reacts to the space bar only if its role is a button. */
const PRESSED_BY_SPACE = {
  onKeyDown(event: {key: string; target: unknown; currentTarget: {click(): void}; preventDefault(): void}) {
    if (event.key === ' ' && event.target === event.currentTarget) {
      event.preventDefault();
      event.currentTarget.click();
    }
  },
};

/** A disabled `Pressable` would pass its presses on to the row around it. This makes it take them and do nothing. */
const INERT = {
  onPress: undefined,
  onLongPress: undefined,
  onPressIn: undefined,
  onPressOut: undefined,
  android_ripple: undefined,
  tabIndex: -1,
  'aria-disabled': true,
} as const;

/** Browsers ignore `hitSlop`, so a transparent view of that size takes the presses there. */
function reachOf(slop: Insets | number): ViewStyle {
  const beyond = (side: keyof Insets) => -(typeof slop === 'number' ? slop : (slop[side] ?? 0));
  return {
    position: 'absolute',
    top: beyond('top'),
    bottom: beyond('bottom'),
    left: beyond('left'),
    right: beyond('right'),
  };
}

const styles = StyleSheet.create({
  // The browser's focus ring is drawn inside the control, where no list or sheet can clip it.
  enabled: {outlineOffset: -2},
  disabled: {cursor: 'auto'},
});
