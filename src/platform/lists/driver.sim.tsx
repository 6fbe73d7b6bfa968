import {Fragment, useRef} from 'react';
import {ScrollView} from 'react-native';

import type {InvertedListProps, ListScroll, ListScrollHandlers, ListsDriver, OffsetJump, RowJump} from '.';
import {demandWorklets} from '../worklets';
import {refreshControl} from './refresh_control';

export const control = {
  /** Where inverted lists were told to scroll, in order. */
  jumps: [] as (RowJump | OffsetJump)[],
  reset() {
    control.jumps = [];
  },
};

export const driver: ListsDriver = {
  useListScroll,
  refreshControl,
  needsRefreshButton: false,
  useListMover: () => RECORDER,
  InvertedList,
};

function useListScroll({onScroll, onDragStart, onDragEnd, onRest}: ListScrollHandlers): ListScroll {
  demandWorklets('useListScroll', {onScroll, onDragStart, onDragEnd});
  const byDrag = useRef(false);
  return {
    onScroll: (event) => onScroll?.(event.nativeEvent.contentOffset.y, byDrag.current),
    onScrollBeginDrag() {
      byDrag.current = true;
      onDragStart?.();
    },
    onScrollEndDrag: () => onDragEnd?.(),
    onMomentumScrollEnd(event) {
      byDrag.current = false;
      onRest?.(event.nativeEvent.contentOffset.y);
    },
  };
}

/** Draws every row, newest first. Nothing has a size here: a test fires 'viewableChange' and 'endReached' itself. */
function InvertedList<Row>({data, keyOf, renderRow, header, footer, scroll, testID}: InvertedListProps<Row>) {
  return (
    <ScrollView {...scroll} testID={testID}>
      {header}
      {data.map((row) => (
        <Fragment key={keyOf(row)}>{renderRow(row)}</Fragment>
      ))}
      {footer}
    </ScrollView>
  );
}

const RECORDER = {scrollToIndex: record, scrollToOffset: record};

function record(jump: RowJump | OffsetJump) {
  control.jumps.push(jump);
}
