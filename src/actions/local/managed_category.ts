// An administrator can assign channels to named categories, which stand above the user's own.
// The server tells only the name for each channel: the categories are made here.
import {type ActionResult, localAction} from '@/actions/frame';
import {MANAGED_LOCAL_CATEGORY_PREFIX} from '@/constants/category';
import {
  getManagedCategoriesEnabled,
  getManagedCategoryChannelById,
  getManagedCategoryForChannel,
  isManagedCategoryId,
  queryCategoriesByTeamIds,
} from '@/database/queries/category';
import type {Database} from '@/database/records/database';
import type {RawCategory} from '@/types/category';
import {getCollator} from '@/utils/collator';
import {unique} from '@/utils/lists';
import {DEFAULT_LOCALE} from '@/utils/locale';
import {logDebug} from '@/utils/log';

import {storeChanges} from './batch';

type ChannelIdsByName = Map<string, string[]>;

export function makeManagedCategoryId(teamId: string, name: string): string {
  return `${MANAGED_LOCAL_CATEGORY_PREFIX}${teamId}:${name}`;
}

/** Negative, so that managed categories come before the server's, which begin at 0. */
function computeManagedSortOrder(index: number): number {
  return (index - 1000) * 10;
}

/** `mapping` gives the name of each channel's category by channel id. An empty name means no category. */
export async function mergeManagedMappingsIntoSidebarCategories(
  database: Database,
  teamId: string,
  categories: RawCategory[],
  mapping: Record<string, string>,
): Promise<RawCategory[]> {
  const assigned: ChannelIdsByName = new Map();
  for (const channelId of sorted(Object.keys(mapping))) {
    assign(assigned, mapping[channelId], channelId);
  }
  return [...buildCategories(teamId, assigned, await getStoredCategories(database, teamId)), ...categories];
}

/** The managed categories of the team after the channel has been moved to the one called `name`. */
export async function withManagedChannel(database: Database, teamId: string, name: string, channelId: string) {
  const stored = await getStoredCategories(database, teamId);
  const assigned: ChannelIdsByName = new Map(
    stored.map(({display_name, channel_ids}) => [
      display_name,
      display_name === name ? channel_ids : channel_ids.filter((id) => id !== channelId),
    ]),
  );
  assign(assigned, name, channelId);
  return buildCategories(teamId, assigned, stored);
}

/** Takes the channel out of its managed category, and deletes the category when it was the last one there. */
export function removeChannelFromManagedCategoryIfNeeded(
  serverUrl: string,
  teamId: string,
  channelId: string,
): Promise<ActionResult> {
  return localAction(
    'removeChannelFromManagedCategoryIfNeeded',
    serverUrl,
    async ({database, operator}) => {
      const [isEnabled, category, link] = await Promise.all([
        getManagedCategoriesEnabled(database),
        getManagedCategoryForChannel(database, teamId, channelId),
        getManagedCategoryChannelById(database, teamId, channelId),
      ]);
      if (!isEnabled || !category || !link) {
        return {};
      }
      const isLast = (await category.categoryChannels.fetchCount()) === 1;
      const deletions = (isLast ? [link, category] : [link]).map((row) => row.prepareDestroyPermanently());
      return storeChanges(operator, deletions, 'removeChannelFromManagedCategoryIfNeeded');
    },
    {log: logDebug, logText: '[removeChannelFromManagedCategoryIfNeeded]'},
  );
}

function assign(assigned: ChannelIdsByName, name: string, channelId: string): void {
  if (name) {
    assigned.set(name, unique([...(assigned.get(name) ?? []), channelId]));
  }
}

async function getStoredCategories(database: Database, teamId: string): Promise<RawCategory[]> {
  const categories = await queryCategoriesByTeamIds(database, [teamId]).fetch();
  const managed = categories.filter(({id}) => isManagedCategoryId(id));
  return Promise.all(managed.map((category) => category.toCategoryWithChannels()));
}

function buildCategories(teamId: string, assigned: ChannelIdsByName, stored: RawCategory[]): RawCategory[] {
  return sorted([...assigned.keys()]).map((name, index) => ({
    id: makeManagedCategoryId(teamId, name),
    team_id: teamId,
    display_name: name,
    sort_order: computeManagedSortOrder(index),
    sorting: 'alpha',
    type: 'custom',
    muted: false,
    collapsed: stored.some((category) => category.display_name === name && category.collapsed),
    channel_ids: assigned.get(name) ?? [],
  }));
}

function sorted(texts: string[]): string[] {
  return texts.sort(getCollator(DEFAULT_LOCALE, {numeric: true}).compare);
}
