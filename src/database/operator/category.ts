/*
 * Stores channel categories and the links that place channels in them. Both handlers hand their
 * list, table and transformer to `handleRecords`, and neither touches the other's table. A caller
 * that wants categories and links written together prepares both and passes the changes to
 * `batchRecords`.
 */
import {QX_TABLES} from '@/constants/database';
import type {CategoryModel} from '@/database/models/category';
import type {CategoryChannelModel} from '@/database/models/category_channel';
import type {Editable} from '@/database/records/model';
import type {RawCategory, RawCategoryChannel} from '@/types/category';

import type {HandlerArgs} from './base';
import {ServerDataOperatorBase} from './server_base';

const {CATEGORY, CATEGORY_CHANNEL} = QX_TABLES.SERVER;

/** Creates and updates only: the caller knows which categories and links have gone. */
export class CategoryHandler extends ServerDataOperatorBase {
  handleCategories({categories, prepareRecordsOnly}: HandlerArgs<'categories', RawCategory>) {
    return this.handleRecords('handleCategories', {categories}, prepareRecordsOnly, {
      tableName: CATEGORY,
      transformer: transformCategoryRecord,
    });
  }

  handleCategoryChannels({categoryChannels, prepareRecordsOnly}: HandlerArgs<'categoryChannels', RawCategoryChannel>) {
    return this.handleRecords('handleCategoryChannels', {categoryChannels}, prepareRecordsOnly, {
      tableName: CATEGORY_CHANNEL,
      transformer: transformCategoryChannelRecord,
    });
  }
}

/**
 * These fields are copied without a fallback, so a record has to be complete: a missing one does
 * not keep its stored value.
 */
function transformCategoryRecord(row: Editable<CategoryModel>, category: RawCategory) {
  row.teamId = category.team_id;
  row.displayName = category.display_name;
  row.type = category.type;
  row.sortOrder = category.sort_order;
  row.sorting = category.sorting;
  row.muted = category.muted;
  row.collapsed = category.collapsed;
}

function transformCategoryChannelRecord(row: Editable<CategoryChannelModel>, link: RawCategoryChannel) {
  // Order is kept in the link and not in the category. Swapping two channels changes two links and
  // leaves the category row alone.
  row.categoryId = link.category_id;
  row.channelId = link.channel_id;
  row.sortOrder = link.sort_order;
}
