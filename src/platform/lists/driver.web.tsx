import type {ListsDriver} from '.';
import {InvertedList, useListMover} from './browser/inverted_list';
import {Pull} from './browser/pull';
import {RecycledCell} from './browser/recycled_cell';
import {useListScroll} from './browser/use_list_scroll';

export const driver: ListsDriver = {
  useListScroll,
  refreshControl: ({onRefresh}) => <Pull direction='down' onPull={onRefresh} />,
  needsRefreshButton: true,
  RecycledCell,
  useListMover,
  InvertedList,
};
