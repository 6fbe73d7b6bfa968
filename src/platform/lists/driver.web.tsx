import type {ListsDriver} from '.';
import {InvertedList} from './browser/inverted_list';
import {useListScroll} from './browser/use_list_scroll';

export const driver: ListsDriver = {
  useListScroll,
  refreshControl: () => undefined,
  needsRefreshButton: true,
  InvertedList,
};
