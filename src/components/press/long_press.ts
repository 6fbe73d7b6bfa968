import type {AccessibilityActionEvent} from 'react-native';

const ACTIONS = [{name: 'longpress'}];

type MenuEvent = {nativeEvent?: {pointerType?: string}; preventDefault(): void; stopPropagation(): void};
type Options = {timesTouches?: boolean; leavesMenuToBrowser?: () => boolean};

/**
 * The props by which a screen reader, the right mouse button and the menu key do what a long press does.
 * `PressArea` and `PressableText` add them by themselves.
 */
export function otherWaysToLongPress(onLongPress: () => void, {timesTouches, leavesMenuToBrowser}: Options = {}) {
  return {
    accessibilityActions: ACTIONS,
    onAccessibilityAction: ({nativeEvent}: AccessibilityActionEvent) =>
      nativeEvent.actionName === 'longpress' && onLongPress(),
    onContextMenu(event: MenuEvent) {
      if (leavesMenuToBrowser?.()) {
        return;
      }
      event.preventDefault();
      event.stopPropagation();
      // A phone's browser asks for its menu while the long press is still being timed, which must not count twice.
      if (!timesTouches || event.nativeEvent?.pointerType !== 'touch') {
        onLongPress();
      }
    },
  };
}
