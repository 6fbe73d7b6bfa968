import {useCallback, type Component} from 'react';
import type {FlatList} from 'react-native';
import {scrollTo, useAnimatedRef, useDerivedValue, useSharedValue} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {scheduleOnRN} from 'react-native-worklets';

import {useListScroll} from '@/platform/lists';

import {useHeaderHeight} from './use_header_height';

export const MAX_OVERSCROLL = 80;

/**
 * A large title that shrinks while the list under it scrolls. Give the animated list `scrollRef` as its `ref` and
 * spread `listScroll` on it. `onSnap` is asked to scroll the list to where the header is fully open or shut.
 */
export function useCollapsibleHeader<List extends Component = FlatList>(
  isLargeTitle: boolean,
  onSnap?: (offset: number) => void,
) {
  const heights = useHeaderHeight();
  const {defaultHeight, largeHeight, headerOffset} = heights;
  const {top: topInset} = useSafeAreaInsets();
  const scrollPaddingTop = isLargeTitle ? largeHeight : defaultHeight;

  const scrollRef = useAnimatedRef<List>();
  const scrollValue = useSharedValue(0);
  const isAutoScroll = useSharedValue(false);
  const dragStart = useSharedValue<number | undefined>(undefined);
  const snapGoal = useSharedValue<number | undefined>(undefined);

  const headerHeight = useDerivedValue(() => {
    const pull = -scrollValue.get();
    const height = scrollPaddingTop + pull;
    return pull > topInset ? Math.min(height, largeHeight + MAX_OVERSCROLL) : Math.max(height, defaultHeight);
  });

  function snap(mayShut: boolean) {
    'worklet';
    const start = dragStart.get();
    if (!onSnap || start === undefined || snapGoal.get() !== undefined) {
      return;
    }
    const offset = scrollValue.get();
    const opens = offset < start && Math.abs(offset) < largeHeight;
    const shuts = mayShut && offset >= start && Math.abs(offset) < defaultHeight;
    if (opens || shuts) {
      const goal = opens ? 0 : headerOffset;
      snapGoal.set(goal);
      scheduleOnRN(onSnap, goal);
    }
  }

  const listScroll = useListScroll({
    onDragStart: () => {
      'worklet';
      dragStart.set(scrollValue.get());
      snapGoal.set(undefined);
    },
    onScroll: (offset, byDrag) => {
      'worklet';
      if (byDrag || isAutoScroll.get() || snapGoal.get() !== undefined) {
        scrollValue.set(offset);
      } else {
        scrollTo(scrollRef, 0, scrollValue.get(), false);
      }
    },
    onDragEnd: () => {
      'worklet';
      snap(true);
    },
    onRest: (offset) => {
      // A fling may have carried the list back to the title.
      snap(false);
      dragStart.set(undefined);
      if (Math.round(offset) === snapGoal.get()) {
        snapGoal.set(undefined);
      }
    },
  });

  const setAutoScroll = useCallback((isOn: boolean) => isAutoScroll.set(isOn), [isAutoScroll]);

  return {
    ...heights,
    scrollPaddingTop,
    scrollRef,
    scrollValue,
    listScroll,
    headerHeight,
    setAutoScroll,
  };
}
