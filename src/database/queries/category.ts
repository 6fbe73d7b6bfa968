// A channel has one link to an ordinary category of its team, and may have a second one to a managed category.
import {distinctUntilChanged, map, type Observable} from 'rxjs';

import {FAVORITES_CATEGORY, MANAGED_LOCAL_CATEGORY_PREFIX} from '@/constants/categories';
import {QX_TABLES} from '@/constants/database';
import type {ServerDataOperator} from '@/database/operator/server';
import {has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {CategoryType, RawCategory, RawCategoryChannel} from '@/types/category';
import {makeCategoryChannelId} from '@/utils/categories';
import {unique} from '@/utils/lists';
import {logDebug} from '@/utils/log';

import {getConfigBooleanValue} from './config';
import {findOrNothing} from './find';

const {CATEGORY, CATEGORY_CHANNEL} = QX_TABLES.SERVER;

export function getCategoryById(database: Database, categoryId: string) {
  return findOrNothing(database, CATEGORY, categoryId);
}

export function queryCategoriesById(database: Database, categoryIds: readonly string[]) {
  return database.table(CATEGORY).where({id: oneOf(categoryIds)});
}

export function queryCategoriesByTeamIds(database: Database, teamIds: readonly string[]) {
  return database.table(CATEGORY).where({teamId: oneOf(teamIds)});
}

export function getCategoryByType(database: Database, teamId: string, type: CategoryType) {
  return queryCategoriesByTeamIds(database, [teamId]).where({type}).fetchFirst();
}

export function queryCategoryChannelsByChannelId(database: Database, channelId: string) {
  return database.table(CATEGORY_CHANNEL).where({channelId});
}

function queryChannelCategory(database: Database, teamId: string, channelId: string) {
  return queryCategoryOfLink(database, makeCategoryChannelId(teamId, channelId));
}

export function getChannelCategory(database: Database, teamId: string, channelId: string) {
  return queryChannelCategory(database, teamId, channelId).fetchFirst();
}

export function observeIsChannelFavorited(database: Database, teamId: string, channelId: string): Observable<boolean> {
  return queryChannelCategory(database, teamId, channelId)
    .observeFirst()
    .pipe(
      map((category) => category?.type === FAVORITES_CATEGORY),
      distinctUntilChanged(),
    );
}

export function getManagedCategoriesEnabled(database: Database): Promise<boolean> {
  return getConfigBooleanValue(database, 'EnableManagedChannelCategories');
}

export function isManagedCategoryId(categoryId: string): boolean {
  return categoryId.startsWith(MANAGED_LOCAL_CATEGORY_PREFIX);
}

function getManagedCategoryChannelId(teamId: string, channelId: string): string {
  return MANAGED_LOCAL_CATEGORY_PREFIX + makeCategoryChannelId(teamId, channelId);
}

export function getManagedCategoryChannelById(database: Database, teamId: string, channelId: string) {
  return findOrNothing(database, CATEGORY_CHANNEL, getManagedCategoryChannelId(teamId, channelId));
}

export function getManagedCategoryForChannel(database: Database, teamId: string, channelId: string) {
  return queryCategoryOfLink(database, getManagedCategoryChannelId(teamId, channelId)).fetchFirst();
}

export function observeIsChannelInManagedCategory(database: Database, teamId: string, channelId: string) {
  return queryCategoryOfLink(database, getManagedCategoryChannelId(teamId, channelId))
    .observeFirst()
    .pipe(map(Boolean), distinctUntilChanged());
}

/** With `prune`, the categories are all that their teams have: stored ones and links beyond them go. */
export async function prepareCategoriesAndCategoriesChannels(
  operator: ServerDataOperator,
  categories: RawCategory[],
  {prune = false} = {},
): Promise<Model[]> {
  const models: Model[] = [];
  try {
    const stale = prune ? await findStaleRows(operator.database, categories) : [];
    models.push(...(await prepareCategories(operator, categories)));
    const links = await prepareCategoryChannels(operator, categories);
    return [...models, ...links, ...stale.map((row) => row.prepareDestroyPermanently())];
  } catch (error) {
    logDebug('error while preparing categories and categories channels', error);
    await operator.database.cancel(models);
    return [];
  }
}

export function prepareCategories(operator: ServerDataOperator, categories: RawCategory[]) {
  return operator.handleCategories({categories, prepareRecordsOnly: true});
}

export function prepareCategoryChannels(operator: ServerDataOperator, categories: RawCategory[]) {
  return operator.handleCategoryChannels({categoryChannels: categories.flatMap(linksOf), prepareRecordsOnly: true});
}

function queryCategoryOfLink(database: Database, linkId: string) {
  return database.table(CATEGORY).where(has(database.table(CATEGORY_CHANNEL).where({id: linkId})));
}

function linksOf({id, team_id, channel_ids}: RawCategory): RawCategoryChannel[] {
  const linkId = isManagedCategoryId(id) ? getManagedCategoryChannelId : makeCategoryChannelId;
  return (channel_ids ?? []).map((channelId, position) => ({
    id: linkId(team_id, channelId),
    category_id: id,
    channel_id: channelId,
    sort_order: position,
  }));
}

async function findStaleRows(database: Database, given: RawCategory[]): Promise<Model[]> {
  const stored = queryCategoriesByTeamIds(database, unique(given.map((category) => category.team_id)));
  const [categories, links] = await Promise.all([
    stored.fetch(),
    database.table(CATEGORY_CHANNEL).where(has(stored)).fetch(),
  ]);
  const liveCategoryIds = new Set(given.map(({id}) => id));
  // An ordinary link stays while its channel is anywhere in the team; a managed one only while it is still managed.
  const liveLinkIds = new Set(
    given.flatMap((category) =>
      linksOf(category).flatMap((link) => [link.id, makeCategoryChannelId(category.team_id, link.channel_id)]),
    ),
  );
  return [...links.filter(({id}) => !liveLinkIds.has(id)), ...categories.filter(({id}) => !liveCategoryIds.has(id))];
}
