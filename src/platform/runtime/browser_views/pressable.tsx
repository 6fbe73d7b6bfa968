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

  // Most areas scroll by unused, so the first pointer or key on one gets it ready for presses. The browser tells of a
  // pointer before it tells of the touch or the mouse, so the toolkit knows the area by then.
  const [responder, setResponder] = useState<PressResponder>();
  const config = {
    delayLongPress,
    disabled,
    onLongPress,
    onPress,
    onPressStart: onPressIn,
    onPressEnd: onPressOut,
    onPressChange: setPressed,
  };
  function getReady() {
    const first = new PressResponder(config);
    setResponder(first);
    return first;
  }
  const press = () => (responder ?? getReady()).getEventHandlers();

  const area = (
    <View
      aria-disabled={disabled}
      {...props}
      tabIndex={tabIndex}
      {...responder?.getEventHandlers()}
      onPointerDownCapture={press}
      onClick={(event: object) => press().onClick(event)}
      onContextMenu={(event: object) => {
        press().onContextMenu(event);
        onContextMenu?.(event);
      }}
      onKeyDown={(event: object) => {
        press().onKeyDown(event);
        onKeyDown?.(event);
      }}
      onPointerOver={(event: PointerEvent) => {
        setHovered(!disabled && isHovering(event));
        onPointerOver?.(event);
      }}
      onPointerLeave={(event: object) => {
        setHovered(false);
        onPointerLeave?.(event);
      }}
      style={[disabled ? styles.disabled : styles.enabled, typeof style === 'function' ? style(state) : style]}
    >
      {typeof children === 'function' ? children(state) : children}
    </View>
  );
  return responder ? (
    <>
      {area}
      <Upkeep responder={responder} config={config} />
    </>
  ) : (
    area
  );
}

function Upkeep({responder, config}: {responder: PressResponder; config: object}) {
  useEffect(() => responder.configure(config));
  useEffect(() => () => responder.reset(), [responder]);
  return null;
}

let heard: Event | undefined;

/** A pointer event reaches the innermost of nested areas first, and only that one counts as hovered. */
function isHovering({nativeEvent}: PointerEvent): boolean {
  const isInnermost = nativeEvent !== heard;
  heard = nativeEvent;
  return isInnermost && nativeEvent.pointerType !== 'touch';
}

const styles = StyleSheet.create({
  // The toolkit's own style has a `touchAction`, too. But the browser lists each area with one, also in rows that are
  // gone, and tidies up that list while it collects garbage, which is a third of the pause.
  enabled: {cursor: 'pointer'},
  disabled: {pointerEvents: 'box-none'},
});
