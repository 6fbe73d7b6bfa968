import {queryCategoriesByTeamIds} from '@/database/queries/category';
import type {Database} from '@/database/records/database';

/**
 * The ids of a team's stored channels by the names of their categories, both in order. Empty categories are left out.
 */
export async function sidebarOf(database: Database, teamId = 'team'): Promise<Record<string, string[]>> {
  const stored = await queryCategoriesByTeamIds(database, [teamId]).sortBy('sortOrder').fetch();
  const categories = await Promise.all(stored.map((category) => category.toCategoryWithChannels()));
  return Object.fromEntries(
    categories.filter(({channel_ids}) => channel_ids.length > 0).map((each) => [each.display_name, each.channel_ids]),
  );
}
