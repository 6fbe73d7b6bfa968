import type {ComponentType, ReactElement, RefCallback} from 'react';
import type {ScrollViewProps, StyleProp, View, ViewProps, ViewStyle} from 'react-native';

import {driver} from './driver';

/** All but `onRest` run on the UI thread and begin with 'worklet'. */
export type ListScrollHandlers = {
  /** `byDrag` holds from the start of a drag until the list rests. */
  onScroll?: (offset: number, byDrag: boolean) => void;
  onDragStart?: () => void;
  onDragEnd?: () => void;
  onRest?: (offset: number) => void;
};

export type ListScroll = Pick<
  ScrollViewProps,
  'onScroll' | 'onScrollBeginDrag' | 'onScrollEndDrag' | 'onMomentumScrollEnd' | 'scrollEventThrottle'
>;

export type RefreshProps = {refreshing: boolean; onRefresh: () => void; offset?: number};
export type ViewableRow<Row> = {index: number; isViewable: boolean; item: Row};

/** A list whose row 0 stands at the bottom. Offsets count from there. */
export interface InvertedListProps<Row> {
  mover: ListMover;
  data: Row[];
  keyOf: (row: Row) => string;
  /** Keep this function the same between drawings, or every row is drawn again. */
  renderRow: (row: Row) => ReactElement | null;
  /** At the newest end. Where `needsRefreshButton`, that button belongs here. */
  header?: ReactElement;
  /** At the oldest end. */
  footer?: ReactElement;
  initialRows: number;
  /** The list is about to jump to one of its first rows, which must then be drawn at once. */
  opensElsewhere?: boolean;
  batchDelayMs: number;
  windowScreens: number;
  keepPosition: {minIndexForVisible: number; autoscrollToTopThreshold: number};
  viewability: {itemVisiblePercentThreshold: number; minimumViewTime: number};
  /** The rows in view, in index order. */
  onViewableChange: (rows: ViewableRow<Row>[]) => void;
  /** A short list reports its end as soon as it is shown: give this only once `data` holds all known rows. */
  onEndReached?: () => void;
  endReachedThreshold: number;
  onScrollToIndexFailed: (info: {index: number; highestMeasured: number}) => void;
  scroll: ListScroll;
  keyboardDismissMode: 'interactive' | 'none';
  refreshing: boolean;
  onRefresh: () => void;
  refreshOffset: number;
  contentStyle?: StyleProp<ViewStyle>;
  testID: string;
}

/** `viewPosition` 0 is the bottom of the view, 1 its top; a negative `viewOffset` moves the row down from there. */
export type RowJump = {index: number; animated: boolean; viewPosition: number; viewOffset: number};
export type OffsetJump = {offset: number; animated: boolean};

/** Moves an inverted list once that is drawn. It is always the same object, so that it never causes a new drawing. */
export interface ListMover {
  scrollToIndex: (to: RowJump) => void;
  /** A worklet, so the UI thread may call it too. The offset may be negative. */
  scrollToOffset: (to: OffsetJump) => void;
  /**
   * The ref of a view that lies over the list. Only a browser needs it, to scroll the list by a wheel over that view.
   */
  coverRef?: RefCallback<View>;
}

export interface ListsDriver {
  /** Spread the answer on an animated list (`Animated.FlatList`, `Animated.ScrollView`), or give it as `scroll`. */
  useListScroll: (handlers: ListScrollHandlers) => ListScroll;
  refreshControl: (props: RefreshProps) => ScrollViewProps['refreshControl'];
  /** A browser's lists cannot be pulled down. */
  needsRefreshButton: boolean;
  /** The `CellRendererComponent` of every recycling list. */
  RecycledCell?: ComponentType<ViewProps>;
  /** For the list's `mover`. */
  useListMover: () => ListMover;
  InvertedList: <Row extends object>(props: InvertedListProps<Row>) => ReactElement;
}

export const {useListScroll, refreshControl, needsRefreshButton, RecycledCell, useListMover, InvertedList} = driver;
