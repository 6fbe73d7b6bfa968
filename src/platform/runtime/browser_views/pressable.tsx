import {useEffect, useState, type PointerEvent, type ReactNode} from 'react';
import type {PressableProps} from 'react-native';
import StyleSheet from 'react-native-web/dist/exports/StyleSheet';
import PressResponder from 'react-native-web/dist/modules/usePressEvents/PressResponder';

import type {ElementProps} from './element';
import View from './view';

type State = {pressed: boolean; hovered: boolean};
type Listener<Event = object> = (event: Event) => void;

type Props = Omit<ElementProps, 'children'> &
  Pick<PressableProps, 'delayLongPress' | 'disabled' | 'onLongPress' | 'onPress' | 'onPressIn' | 'onPressOut'> & {
    onContextMenu?: Listener;
    onKeyDown?: Listener;
    onPointerLeave?: Listener;
    onPointerOver?: Listener;
    style?: unknown;
    children?: ReactNode | ((state: State) => ReactNode);
  };

export default function Pressable({
  children,
  delayLongPress,
  disabled,
  onContextMenu,
  onKeyDown,
  onLongPress,
  onPointerLeave,
  onPointerOver,
  onPress,
  onPressIn,
  onPressOut,
  style,
  tabIndex = disabled ? -1 : 0,
  ...props
}: Props) {
  const [pressed, setPressed] = useState(false);
  const [hovered, setHovered] = useState(false);
  const state = {pressed, hovered};

  const config = {
    delayLongPress,
    disabled,
    onLongPress,
    onPress,
    onPressStart: onPressIn,
    onPressEnd: onPressOut,
    onPressChange: setPressed,
  };
  const [responder] = useState(() => new PressResponder(config));
  useEffect(() => responder.configure(config));
  useEffect(() => () => responder.reset(), [responder]);
  const press = responder.getEventHandlers();

  return (
    <View
      aria-disabled={disabled}
      {...props}
      tabIndex={tabIndex}
      {...press}
      onContextMenu={both(press.onContextMenu, onContextMenu)}
      onKeyDown={both(press.onKeyDown, onKeyDown)}
      onPointerOver={both((event: PointerEvent) => setHovered(!disabled && isHovering(event)), onPointerOver)}
      onPointerLeave={both(() => setHovered(false), onPointerLeave)}
      style={[disabled ? styles.disabled : styles.enabled, typeof style === 'function' ? style(state) : style]}
    >
      {typeof children === 'function' ? children(state) : children}
    </View>
  );
}

function both<Event>(first: Listener<Event>, second?: Listener<Event>): Listener<Event> {
  return (event) => {
    first(event);
    second?.(event);
  };
}

let heard: Event | undefined;

/** Of areas inside each other the innermost hears first of a pointer, and it alone is hovered. */
function isHovering({nativeEvent}: PointerEvent): boolean {
  const isInnermost = nativeEvent !== heard;
  heard = nativeEvent;
  return isInnermost && nativeEvent.pointerType !== 'touch';
}

const styles = StyleSheet.create({
  // No `touchAction`, as the toolkit's own has: the browser lists each area with one, also in rows that are gone, and
  // tidies up that list while it collects garbage, which is a third of the pause.
  enabled: {cursor: 'pointer'},
  disabled: {pointerEvents: 'box-none'},
});
