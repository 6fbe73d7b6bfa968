import type {ListsDriver} from '.';
import {InvertedList} from './browser/inverted_list';
import {RecycledCell} from './browser/recycled_cell';
import {topDownTabOrder} from './browser/tab_order';
import {useListScroll} from './browser/use_list_scroll';

export const driver: ListsDriver = {
  useListScroll,
  refreshControl: () => undefined,
  needsRefreshButton: true,
  topDownTabOrder,
  RecycledCell,
  InvertedList,
};
