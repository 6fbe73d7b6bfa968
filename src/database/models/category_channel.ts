/*
 * Stores which channels stand in which category, one row for each pairing, so that a channel can
 * be in several categories.
 */
import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {CATEGORY, CATEGORY_CHANNEL, CHANNEL} = QX_TABLES.SERVER;

/**
 * `sortOrder` counts within one category; `categoryChannelsBySortOrder` of the category sorts by
 * it, and the list sent to the server follows.
 */
const CategoryChannelSchema = tableSchema(CATEGORY_CHANNEL, {
  categoryId: string.indexed,
  channelId: string.indexed,
  sortOrder: number,
});

/** A channel's place in a category. The id comes from `makeCategoryChannelId`. */
export class CategoryChannelModel extends model(CategoryChannelSchema) {
  static associations = {[CATEGORY]: belongsTo('categoryId'), [CHANNEL]: belongsTo('channelId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [CATEGORY_CHANNEL]: CategoryChannelModel;
  }
}
