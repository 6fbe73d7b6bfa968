import {type ActionResult, type FetchOptions, orThrow, remoteAction} from '@/actions/frame';
import {storeCategories} from '@/actions/local/category';
import {mergeManagedMappingsIntoSidebarCategories} from '@/actions/local/managed_category';
import {CHANNELS_CATEGORY, DMS_CATEGORY, FAVORITES_CATEGORY} from '@/constants/category';
import {getCategoryByType, getChannelCategory, getManagedCategoriesEnabled} from '@/database/queries/category';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {showFavoriteChannelSnackbar} from '@/managers/snack_bar';
import type {RawCategory} from '@/types/category';
import {putFirst, takeOut} from '@/utils/category';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';

import {fetchManagedCategoryPropertyIds} from './managed_category';

/** The managed categories of the team, where the server has them, followed by the user's own. */
export function fetchCategories(
  serverUrl: string,
  teamId: string,
  {prune, fetchOnly, groupLabel}: FetchOptions & {prune?: boolean} = {},
): Promise<ActionResult<{categories: RawCategory[]}>> {
  return remoteAction('fetchCategories', serverUrl, async ({client, database}) => {
    let {categories} = await client.getCategories('me', teamId, groupLabel);
    if (await getManagedCategoriesEnabled(database)) {
      startDetached(fetchManagedCategoryPropertyIds(serverUrl), 'Fetching the property ids');
      const mapping = await client.getManagedCategories(teamId, groupLabel);
      categories = await mergeManagedMappingsIntoSidebarCategories(database, teamId, categories, mapping ?? {});
    }
    if (!fetchOnly) {
      orThrow(await storeCategories(serverUrl, categories, {prune, prepareRecordsOnly: false}));
    }
    return {categories};
  });
}

/** Moves the channel to the top of the favourites, or from there to the top of the category for its kind. */
export function toggleFavoriteChannel(
  serverUrl: string,
  channelId: string,
  {showSnackBar = false} = {},
): Promise<ActionResult<{data: true}>> {
  return remoteAction('toggleFavoriteChannel', serverUrl, async ({client, database}) => {
    const channel = await getChannelById(database, channelId);
    if (!channel) {
      return {error: 'channel not found'};
    }
    const teamId = channel.teamId || (await getCurrentTeamId(database));
    const source = await getChannelCategory(database, teamId, channelId);
    if (!source) {
      return {error: 'channel does not belong to a category'};
    }
    const wasFavorite = source.type === FAVORITES_CATEGORY;
    const usualType = isDMorGM(channel) ? DMS_CATEGORY : CHANNELS_CATEGORY;
    const target = await getCategoryByType(database, teamId, wasFavorite ? usualType : FAVORITES_CATEGORY);
    if (!target) {
      return {error: wasFavorite ? 'target category not found' : 'No favorites category'};
    }

    const left = takeOut(await source.toCategoryWithChannels(), channelId);
    const entered = putFirst(await target.toCategoryWithChannels(), channelId);
    await client.updateChannelCategories('me', teamId, wasFavorite ? [entered, left] : [left, entered]);
    // The bar offers to undo the move, which reads the stored categories. So they are fetched before it shows.
    await fetchCategories(serverUrl, teamId, {prune: true});

    if (showSnackBar) {
      showFavoriteChannelSnackbar(!wasFavorite, () => toggleFavoriteChannel(serverUrl, channelId));
    }
    return {data: true};
  });
}
