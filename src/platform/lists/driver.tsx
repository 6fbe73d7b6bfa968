import {useCallback, useEffect, useLayoutEffect, useMemo, useRef} from 'react';
import type {FlatList, ListRenderItemInfo, ViewToken} from 'react-native';
import Animated, {
  type AnimatedRef,
  scrollTo,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedScrollHandler,
  useSharedValue,
} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

import {startDetached} from '@/utils/detached';
import {untilItSucceeds} from '@/utils/promises';

import type {InvertedListProps, ListScroll, ListScrollHandlers, ListMover, ListsDriver, OffsetJump} from '.';
import {deviceBridge} from '../device_bridge';
import {refreshControl} from './refresh_control';

const ROWS_A_BATCH = 5;
/** Android mounts a view some frames after it was drawn here. Until then, it finds no view with that tag. */
const MOUNTING_MS = 100;

export const driver: ListsDriver = {
  useListScroll,
  refreshControl,
  needsRefreshButton: false,
  useListMover,
  InvertedList,
};

function useListScroll({onScroll, onDragStart, onDragEnd, onRest}: ListScrollHandlers): ListScroll {
  const byDrag = useSharedValue(false);
  const handler = useAnimatedScrollHandler({
    onScroll: (event) => onScroll?.(event.contentOffset.y, byDrag.get()),
    onBeginDrag: () => {
      byDrag.set(true);
      onDragStart?.();
    },
    onEndDrag: () => onDragEnd?.(),
    onMomentumEnd: (event) => {
      byDrag.set(false);
      if (onRest) {
        scheduleOnRN(onRest, event.contentOffset.y);
      }
    },
  });
  return {onScroll: handler, scrollEventThrottle: 16};
}

type FlatListMover = ListMover & {list: AnimatedRef<FlatList>};

function useListMover(): FlatListMover {
  const list = useAnimatedRef<FlatList>();
  const jump = useSharedValue<OffsetJump | undefined>(undefined);

  useAnimatedReaction(
    () => jump.get(),
    (to) => to && scrollTo(list, 0, to.offset, to.animated),
  );
  return useMemo(
    () => ({
      list,
      scrollToIndex: (to) => list.current?.scrollToIndex(to),
      scrollToOffset: (to) => {
        'worklet';
        jump.set({offset: to.offset, animated: to.animated});
      },
    }),
    [list, jump],
  );
}

function InvertedList<Row>({mover, renderRow, onViewableChange, ...props}: InvertedListProps<Row>) {
  const {list} = mover as FlatListMover;
  useEffect(() => {
    let isDrawn = true;
    const turn = async () => isDrawn && deviceBridge?.readTurnedList(list.getTag?.() ?? 0);
    startDetached(untilItSucceeds(turn, MOUNTING_MS), 'Turning a list for screen readers');
    return () => {
      isDrawn = false;
    };
  }, [list]);

  const renderItem = useCallback(({item}: ListRenderItemInfo<Row>) => renderRow(item), [renderRow]);
  const reportViewable = useViewableReport(onViewableChange);

  return (
    <Animated.FlatList
      {...props.scroll}
      ref={list}
      inverted
      data={props.data}
      keyExtractor={props.keyOf}
      renderItem={renderItem}
      ListHeaderComponent={props.header}
      ListFooterComponent={props.footer}
      initialNumToRender={props.initialRows}
      maxToRenderPerBatch={ROWS_A_BATCH}
      updateCellsBatchingPeriod={props.batchDelayMs}
      windowSize={props.windowScreens}
      removeClippedSubviews
      maintainVisibleContentPosition={props.keepPosition}
      viewabilityConfig={props.viewability}
      onViewableItemsChanged={reportViewable}
      onEndReached={props.onEndReached}
      onEndReachedThreshold={props.endReachedThreshold}
      onScrollToIndexFailed={({index, highestMeasuredFrameIndex}) =>
        props.onScrollToIndexFailed({index, highestMeasured: highestMeasuredFrameIndex})
      }
      keyboardDismissMode={props.keyboardDismissMode}
      keyboardShouldPersistTaps='handled'
      refreshControl={refreshControl({...props, offset: props.refreshOffset})}
      contentContainerStyle={props.contentStyle}
      testID={props.testID}
    />
  );
}

/** Gives a `FlatList` a function that always calls the latest `report`: the list keeps the first one that it gets. */
function useViewableReport<Row>(report: InvertedListProps<Row>['onViewableChange']) {
  const latest = useRef(report);
  useLayoutEffect(() => {
    latest.current = report;
  });
  return useCallback(({viewableItems}: {viewableItems: ViewToken<Row>[]}) => {
    const rows = viewableItems.flatMap(({index, isViewable, item}) =>
      index === null ? [] : {index, isViewable, item},
    );
    latest.current(rows.sort((a, b) => a.index - b.index));
  }, []);
}
