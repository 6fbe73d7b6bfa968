/*
 * Draws a pressable row around its children and keeps no state of its own: the caller passes
 * `isOpen` and changes it in `onToggle`.
 */
import type {ReactNode} from 'react';
import type {ViewStyle} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {TOUCH_TARGET_SIZE} from '@/constants/agent';

type Props = {isOpen: boolean; onToggle?: () => void; isShort?: boolean; testID: string; children: ReactNode};

const LINE: ViewStyle = {flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: TOUCH_TARGET_SIZE};
/**
 * Shrinks the row to its content, so that in a column the empty space beside a short label does
 * not react to a press.
 */
const SHORT_LINE: ViewStyle = {...LINE, alignSelf: 'flex-start'};

/** Opens and closes the part of an answer beneath it. Without `onToggle` it only shows its text. */
export function FoldingHeader({isOpen, onToggle, isShort, testID, children}: Props) {
  return (
    <PressArea
      onPress={onToggle}
      disabled={!onToggle}
      aria-expanded={isOpen}
      style={usePressableOpacityStyle(isShort ? SHORT_LINE : LINE)}
      testID={testID}
    >
      {children}
    </PressArea>
  );
}
