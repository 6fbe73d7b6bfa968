// A channel has one link to an ordinary category of its team, and may have a second one to a managed category.
import type {Observable} from 'rxjs';

import {FAVORITES_CATEGORY, MANAGED_LOCAL_CATEGORY_PREFIX} from '@/constants/category';
import {QX_TABLES} from '@/constants/database';
import {has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {CategoryType} from '@/types/category';
import {makeCategoryChannelId} from '@/utils/category';
import {select} from '@/utils/select';

import {getConfigBooleanValue} from './config';
import {findOrNothing} from './find';

const {CATEGORY, CATEGORY_CHANNEL} = QX_TABLES.SERVER;

export function getCategoryById(database: Database, categoryId: string) {
  return findOrNothing(database, CATEGORY, categoryId);
}

/**
 * Ids without a stored category are simply absent from the result, so it can be shorter than the
 * list.
 */
export function queryCategoriesById(database: Database, categoryIds: readonly string[]) {
  return database.table(CATEGORY).where({id: oneOf(categoryIds)});
}

export function queryCategoriesByTeamIds(database: Database, teamIds: readonly string[]) {
  return database.table(CATEGORY).where({teamId: oneOf(teamIds)});
}

export function getCategoryByType(database: Database, teamId: string, type: CategoryType) {
  return queryCategoriesByTeamIds(database, [teamId]).where({type}).fetchFirst();
}

/**
 * Selects by channel alone, so it returns links of both kinds and is not limited to one team.
 */
export function queryCategoryChannelsByChannelId(database: Database, channelId: string) {
  return database.table(CATEGORY_CHANNEL).where({channelId});
}

/**
 * The id of a link is made from the team and the channel, so it can be built instead of searched
 * for. A managed link has a prefix in its id and is not found this way.
 */
function queryChannelCategory(database: Database, teamId: string, channelId: string) {
  return queryCategoryOfLink(database, makeCategoryChannelId(teamId, channelId));
}

export function getChannelCategory(database: Database, teamId: string, channelId: string) {
  return queryChannelCategory(database, teamId, channelId).fetchFirst();
}

/**
 * Only the ordinary link counts here. A channel without one has no category and gives false.
 */
export function observeIsChannelFavorited(database: Database, teamId: string, channelId: string): Observable<boolean> {
  return select(
    queryChannelCategory(database, teamId, channelId).observeFirst(),
    (category) => category?.type === FAVORITES_CATEGORY,
  );
}

export function getManagedCategoriesEnabled(database: Database): Promise<boolean> {
  return getConfigBooleanValue(database, 'EnableManagedChannelCategories');
}

/**
 * The prefix alone decides, without a look at the database, so an ordinary category must not get
 * an id that starts with it.
 */
export function isManagedCategoryId(categoryId: string): boolean {
  return categoryId.startsWith(MANAGED_LOCAL_CATEGORY_PREFIX);
}

/**
 * The ordinary link id with the prefix in front. The different id lets both links of a channel
 * stand in the same table without one overwriting the other.
 */
export function getManagedCategoryChannelId(teamId: string, channelId: string): string {
  return MANAGED_LOCAL_CATEGORY_PREFIX + makeCategoryChannelId(teamId, channelId);
}

/**
 * Returns the link itself; `getManagedCategoryForChannel` returns the category that it leads to.
 */
export function getManagedCategoryChannelById(database: Database, teamId: string, channelId: string) {
  return findOrNothing(database, CATEGORY_CHANNEL, getManagedCategoryChannelId(teamId, channelId));
}

export function getManagedCategoryForChannel(database: Database, teamId: string, channelId: string) {
  return queryCategoryOfLink(database, getManagedCategoryChannelId(teamId, channelId)).fetchFirst();
}

/**
 * Looks for the category and not just the link, so a link whose category is not stored gives
 * false.
 */
export function observeIsChannelInManagedCategory(database: Database, teamId: string, channelId: string) {
  return select(queryCategoryOfLink(database, getManagedCategoryChannelId(teamId, channelId)).observeFirst(), Boolean);
}

/**
 * Goes from the link to its category in one query. A link id stands for a single row, so taking
 * the first category, as the callers do, loses nothing. The query is returned unfetched, which
 * lets them choose between reading once and observing.
 */
function queryCategoryOfLink(database: Database, linkId: string) {
  return database.table(CATEGORY).where(has(database.table(CATEGORY_CHANNEL).where({id: linkId})));
}
