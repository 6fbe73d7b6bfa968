/*
 * Stores the categories of a team and leads from one of them to its channels in steps: its link
 * rows, the channels that these name, and the user's own rows for those channels. Each step is a
 * query built on the one before. Only the conversion to the server's form fetches anything itself.
 */
import {QX_TABLES} from '@/constants/database';
import {boolean, number, string, tableSchema} from '@/database/records/columns';
import {has} from '@/database/records/conditions';
import {belongsTo, hasMany, model} from '@/database/records/model';
import type {CategorySorting, CategoryType, RawCategory} from '@/types/category';

const {CATEGORY, CATEGORY_CHANNEL, CHANNEL, MY_CHANNEL, TEAM} = QX_TABLES.SERVER;

const CategorySchema = tableSchema(CATEGORY, {
  teamId: string.indexed,
  displayName: string,
  type: string.of<CategoryType>(),
  sortOrder: number,
  sorting: string.of<CategorySorting>(),
  muted: boolean,
  collapsed: boolean,
});

/** A section of the channel list in one team. */
export class CategoryModel extends model(CategorySchema) {
  static associations = {[CATEGORY_CHANNEL]: hasMany('categoryId'), [TEAM]: belongsTo('teamId')};

  get categoryChannels() {
    return this.related(CATEGORY_CHANNEL);
  }

  get categoryChannelsBySortOrder() {
    return this.categoryChannels.sortBy('sortOrder');
  }

  get channels() {
    return this.database.table(CHANNEL).where(has(this.categoryChannels));
  }

  /**
   * Nests two conditions: a row counts when its channel is linked to this category. Channels
   * without a row of the user's own drop out, so this can give fewer than `channels`.
   */
  get myChannels() {
    return this.database.table(MY_CHANNEL).where(has(this.channels));
  }

  /**
   * The order of `channel_ids` carries the sorting: links to b with `sortOrder` 10 and to a with 0
   * give a, b. Without links the list is empty.
   */
  async toCategoryWithChannels(): Promise<RawCategory> {
    const links = await this.categoryChannelsBySortOrder.fetch();
    return {
      id: this.id,
      team_id: this.teamId,
      display_name: this.displayName,
      type: this.type,
      sort_order: this.sortOrder,
      sorting: this.sorting,
      muted: this.muted,
      collapsed: this.collapsed,
      channel_ids: links.map((link) => link.channelId),
    };
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [CATEGORY]: CategoryModel;
  }
}
