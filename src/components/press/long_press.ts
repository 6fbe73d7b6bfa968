import type {AccessibilityActionEvent} from 'react-native';

const ACTIONS = [{name: 'longpress'}];

type MenuEvent = {nativeEvent?: {pointerType?: string}; preventDefault(): void; stopPropagation(): void};

/**
 * The props by which a screen reader, the right mouse button and the menu key do what a long press does.
 * `PressArea` and `PressableText` add them by themselves.
 */
export function otherWaysToLongPress(onLongPress: () => void, {timesTouches = false} = {}) {
  return {
    accessibilityActions: ACTIONS,
    onAccessibilityAction: ({nativeEvent}: AccessibilityActionEvent) =>
      nativeEvent.actionName === 'longpress' && onLongPress(),
    onContextMenu(event: MenuEvent) {
      event.preventDefault();
      event.stopPropagation();
      // A phone's browser asks for its menu during the very press that is being timed.
      if (!timesTouches || event.nativeEvent?.pointerType !== 'touch') {
        onLongPress();
      }
    },
  };
}
