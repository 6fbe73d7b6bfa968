import {FAVORITES_CATEGORY} from '@/constants/category';
import type {CategoryModel} from '@/database/models/category';
import type {ChannelModel} from '@/database/models/channel';
import {isManagedCategoryId} from '@/database/queries/category';

import {type CategoryChannelEntry, isUnreadChannel, listedEntries, type ListSettings} from './rules';

export type FlattenedItem =
  | {type: 'unreads_header'}
  | {type: 'header'; category: CategoryModel}
  | {type: 'channel'; channel: ChannelModel};

export type CategoryData = {category: CategoryModel; entries: CategoryChannelEntry[]};

/** Each category's header with its channels below; a collapsed one keeps only those that are unread. */
export function flattenCategories(all: CategoryData[], settings: ListSettings, unreadsOnTop: boolean): FlattenedItem[] {
  const isUnread = (entry: CategoryChannelEntry) => isUnreadChannel(entry, settings);
  const rowsOf = (entries: CategoryChannelEntry[]) => entries.map(({channel}) => channelRow(channel));

  const listed = filterManagedDuplicates(
    all.map(({category, entries}) => ({category, entries: listedEntries(category, entries, settings)})),
  );
  const onTop = unreadsOnTop ? listed.flatMap(({entries}) => entries.filter(isUnread)) : [];
  const unreadRows: FlattenedItem[] = onTop.length > 0 ? [{type: 'unreads_header'}, ...rowsOf(onTop)] : [];
  const categoryRows = listed.flatMap(({category, entries}): FlattenedItem[] => {
    const own = entries.filter((entry) => !(unreadsOnTop && isUnread(entry)));
    // Any other category keeps its header while it is empty.
    return category.type === FAVORITES_CATEGORY && own.length === 0
      ? []
      : [{type: 'header', category}, ...rowsOf(own.filter((entry) => isUnread(entry) || !category.collapsed))];
  });
  return [...unreadRows, ...categoryRows];
}

export function channelRow(channel: ChannelModel): FlattenedItem {
  return {type: 'channel', channel};
}

export function keyExtractor(row: FlattenedItem): string {
  if (row.type === 'unreads_header') {
    return row.type;
  }
  return row.type === 'header' ? `h:${row.category.id}` : `c:${row.channel.id}`;
}

export function getItemType(row: FlattenedItem): string {
  return row.type;
}

/** A channel that an administrator has put into a category is listed only there, not in the user's own one. */
function filterManagedDuplicates(all: CategoryData[]): CategoryData[] {
  const isManaged = ({category}: CategoryData) => isManagedCategoryId(category.id);
  const managed = new Set(all.filter(isManaged).flatMap(({entries}) => entries.map(({channel}) => channel.id)));
  return all.map((data) =>
    isManaged(data) ? data : {...data, entries: data.entries.filter(({channel}) => !managed.has(channel.id))},
  );
}
