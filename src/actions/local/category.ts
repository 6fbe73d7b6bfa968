import {type ActionResult, localAction} from '@/actions/frame';
import {CHANNELS_CATEGORY, DMS_CATEGORY} from '@/constants/category';
import {QX_TABLES} from '@/constants/database';
import type {CategoryModel} from '@/database/models/category';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import {
  getCategoryById,
  getCategoryByType,
  getChannelCategory,
  getManagedCategoryChannelId,
  isManagedCategoryId,
  queryCategoriesByTeamIds,
  queryCategoryChannelsByChannelId,
} from '@/database/queries/category';
import {getCurrentUserId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {RawCategory, RawCategoryChannel} from '@/types/category';
import {makeCategoryChannelId, putFirst} from '@/utils/category';
import {isDMorGM} from '@/utils/channel';
import {type AnyChannel, channelFields} from '@/utils/fields';
import {unique} from '@/utils/lists';
import {logDebug, logError} from '@/utils/log';

import {type Models, storeOrPrepare} from './batch';

type Category = {category?: CategoryModel};

/** With `prune`, stored categories of the same teams are deleted unless they are among the given ones. */
export function storeCategories(
  serverUrl: string,
  categories: RawCategory[],
  {prune = false, prepareRecordsOnly}: PrepareOption & {prune?: boolean},
): Promise<ActionResult<Models>> {
  return localAction(
    'storeCategories',
    serverUrl,
    ({operator}) => {
      const changes = prepareCategoriesAndCategoriesChannels(operator, categories, {prune});
      return storeOrPrepare(operator, [changes], 'storeCategories', {prepareRecordsOnly});
    },
    {logText: 'FAILED TO STORE CATEGORIES'},
  );
}

/** Puts a channel first among its team's channels, and a conversation first among the direct messages of every team. */
export function addChannelToDefaultCategory(
  serverUrl: string,
  channel: AnyChannel,
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction(
    'addChannelToDefaultCategory',
    serverUrl,
    async ({database, operator}) => {
      if (!(await getCurrentUserId(database))) {
        return {error: 'no current user id'};
      }
      const categories = isDMorGM(channel)
        ? await addToDirectMessages(database, channel.id)
        : await addToChannels(database, channelFields(channel).teamId, channel.id);
      // A conversation that already has a category, such as the favourites, stays there.
      const places = await Promise.all(
        categories.map(({team_id}) => getChannelCategory(database, team_id, channel.id)),
      );
      const changed = categories.filter((_, index) => !places[index]);
      const links = changed.length > 0 ? [prepareCategoryChannels(operator, changed)] : [];
      return storeOrPrepare(operator, links, 'addChannelToDefaultCategory', {prepareRecordsOnly});
    },
    {logText: 'Failed to add channel to default category'},
  );
}

/** Moves a group conversation that became a private channel from the direct messages to its team's channels. */
export function handleConvertedGMCategories(
  serverUrl: string,
  channelId: string,
  teamId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction(
    'handleConvertedGMCategories',
    serverUrl,
    async ({database, operator}) => {
      if (!(await getCategoryByType(database, teamId, CHANNELS_CATEGORY))) {
        const error = 'Failed to find default category when handling category of converted GM';
        logError(error);
        return {error};
      }
      const [links, categories] = await Promise.all([
        queryCategoryChannelsByChannelId(database, channelId).fetch(),
        addToChannels(database, teamId, channelId),
      ]);
      // The new team's own link is moved, not destroyed: within one batch, the destruction would win over the move.
      const stale = links.filter(({id}) => id !== makeCategoryChannelId(teamId, channelId));
      const changes = [
        stale.map((link) => link.prepareDestroyPermanently()),
        categories.length > 0 ? prepareCategoryChannels(operator, categories) : undefined,
      ];
      return storeOrPrepare(operator, changes, 'handleConvertedGMCategories', {prepareRecordsOnly});
    },
    {logText: 'Failed to handle category update for GM converted to channel'},
  );
}

/** The links to its channels stay: the next fetch moves them to the categories that the server has chosen. */
export function deleteCategory(serverUrl: string, categoryId: string): Promise<ActionResult<Category>> {
  return localAction(
    'deleteCategory',
    serverUrl,
    async ({database}) => {
      const category = await getCategoryById(database, categoryId);
      await category?.destroyPermanently();
      return {category};
    },
    {logText: `FAILED TO DELETE CATEGORY ${categoryId}`},
  );
}

/** Collapses or opens the category on this device only. */
export function toggleCollapseCategory(serverUrl: string, categoryId: string): Promise<ActionResult<Category>> {
  return localAction(
    'toggleCollapseCategory',
    serverUrl,
    async ({database}) => {
      const category = await getCategoryById(database, categoryId);
      await category?.update((row) => {
        row.collapsed = !row.collapsed;
      });
      return {category};
    },
    {logText: `FAILED TO COLLAPSE CATEGORY ${categoryId}`},
  );
}

async function addToDirectMessages(database: Database, channelId: string): Promise<RawCategory[]> {
  const teamIds = await queryMyTeams(database).fetchIds();
  const stored = await queryCategoriesByTeamIds(database, teamIds).where({type: DMS_CATEGORY}).fetch();
  return Promise.all(stored.map(async (category) => putFirst(await category.toCategoryWithChannels(), channelId)));
}

/** The changed category; none when the channel is in it already. */
async function addToChannels(database: Database, teamId: string, channelId: string): Promise<RawCategory[]> {
  const stored = await getCategoryByType(database, teamId, CHANNELS_CATEGORY);
  const category = await stored?.toCategoryWithChannels();
  return category && !category.channel_ids.includes(channelId) ? [putFirst(category, channelId)] : [];
}

/** With `prune`, stored categories and links of the same teams are deleted unless they are among the given ones. */
export async function prepareCategoriesAndCategoriesChannels(
  operator: ServerDataOperator,
  categories: RawCategory[],
  {prune = false} = {},
): Promise<Model[]> {
  const models: Model[] = [];
  try {
    const stale = prune ? await findStaleRows(operator.database, categories) : [];
    models.push(...(await operator.handleCategories({categories, prepareRecordsOnly: true})));
    const links = await prepareCategoryChannels(operator, categories);
    return [...models, ...links, ...stale.map((row) => row.prepareDestroyPermanently())];
  } catch (error) {
    logDebug('error while preparing categories and categories channels', error);
    await operator.database.cancel(models);
    return [];
  }
}

function prepareCategoryChannels(operator: ServerDataOperator, categories: RawCategory[]) {
  return operator.handleCategoryChannels({categoryChannels: categories.flatMap(linksOf), prepareRecordsOnly: true});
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
    database.table(QX_TABLES.SERVER.CATEGORY_CHANNEL).where(has(stored)).fetch(),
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
