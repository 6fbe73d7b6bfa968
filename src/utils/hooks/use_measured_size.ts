import {useState} from 'react';
import type {LayoutChangeEvent} from 'react-native';

/** The rounded width or height of a view, and its `onLayout`. Ignores the 0 that browsers give for covered screens. */
export function useMeasuredSize(side: 'width' | 'height'): [number | undefined, (event: LayoutChangeEvent) => void] {
  const [size, setSize] = useState<number>();
  return [size, ({nativeEvent: {layout}}) => setSize((before) => Math.round(layout[side]) || before)];
}
