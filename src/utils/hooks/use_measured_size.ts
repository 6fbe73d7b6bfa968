import {useState} from 'react';
import type {LayoutChangeEvent} from 'react-native';

/** One side of a view in whole points, and its `onLayout`. The 0 that a covered screen reports in a browser is ignored. */
export function useMeasuredSize(side: 'width' | 'height'): [number | undefined, (event: LayoutChangeEvent) => void] {
  const [size, setSize] = useState<number>();
  return [size, ({nativeEvent: {layout}}) => setSize((before) => Math.round(layout[side]) || before)];
}
