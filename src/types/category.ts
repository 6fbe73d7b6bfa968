/**
 * Types the categories that channels are sorted into. A category lists its channels in
 * `channel_ids`, while `RawCategoryChannel` holds a single pairing with its own `sort_order`.
 */
export type CategoryType = 'channels' | 'direct_messages' | 'favorites' | 'custom';

export type CategorySorting = '' | 'alpha' | 'recent' | 'manual';

export type RawCategory = {
  id: string;
  team_id: string;
  user_id?: string;
  type: CategoryType;
  display_name: string;
  sort_order: number;
  sorting: CategorySorting;
  muted: boolean;
  collapsed: boolean;
  channel_ids: string[];
};

export type CategoriesWithOrder = {categories: RawCategory[]; order: string[]};

export type RawCategoryChannel = {id: string; category_id: string; channel_id: string; sort_order: number};
