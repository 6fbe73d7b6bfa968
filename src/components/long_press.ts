import type {AccessibilityActionEvent} from 'react-native';

const ACTIONS = [{name: 'longpress'}];

/** The props by which a screen reader, the right mouse button and the menu key do what a long press does. */
export function otherWaysToLongPress(onLongPress: () => void) {
  return {
    accessibilityActions: ACTIONS,
    onAccessibilityAction: ({nativeEvent}: AccessibilityActionEvent) =>
      nativeEvent.actionName === 'longpress' && onLongPress(),
    onContextMenu(event: {preventDefault(): void; stopPropagation(): void}) {
      event.preventDefault();
      event.stopPropagation();
      onLongPress();
    },
  };
}
