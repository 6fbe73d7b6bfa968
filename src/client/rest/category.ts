import type {CategoriesWithOrder, RawCategory} from '@/types/category';

import {ClientBase} from './base';
import type {RequestGroupLabel} from './request_options';
import {isSidebar} from './shapes';

export class ClientCategories extends ClientBase {
  async getCategories(userId: string, teamId: string, groupLabel?: RequestGroupLabel): Promise<CategoriesWithOrder> {
    return this.get(this.getCategoriesRoute(userId, teamId), {groupLabel, shape: isSidebar});
  }

  async getCategoriesOrder(userId: string, teamId: string): Promise<string[]> {
    return this.getList(this.getCategoriesOrderRoute(userId, teamId));
  }

  async getCategory(userId: string, teamId: string, categoryId: string): Promise<RawCategory> {
    return this.get(this.getCategoryRoute(userId, teamId, categoryId));
  }

  async updateChannelCategories(
    userId: string,
    teamId: string,
    categories: readonly RawCategory[],
  ): Promise<RawCategory[]> {
    return this.put(this.getCategoriesRoute(userId, teamId), categories);
  }

  /** The name of the managed category, by channel id. */
  async getManagedCategories(teamId: string, groupLabel?: RequestGroupLabel): Promise<Record<string, string> | null> {
    return this.get(`${this.getTeamRoute(teamId)}/channels/managed_categories`, {groupLabel});
  }
}
