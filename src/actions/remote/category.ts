import {createChangeable} from '@/actions/changeable';
import {type ActionResult, type FetchOptions, localAction, orThrow, remoteAction} from '@/actions/frame';
import {storeCategories} from '@/actions/local/category';
import {mergeManagedMappingsIntoSidebarCategories} from '@/actions/local/managed_category';
import {CHANNELS_CATEGORY, DMS_CATEGORY, FAVORITES_CATEGORY} from '@/constants/category';
import {
  getCategoryByType,
  getChannelCategory,
  getManagedCategoriesEnabled,
  queryCategoriesByTeamIds,
} from '@/database/queries/category';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {noneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {showFavoriteChannelSnackbar} from '@/managers/snack_bar';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawCategory} from '@/types/category';
import {putFirst, takeOut} from '@/utils/category';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {inOrder} from '@/utils/in_order';

import {fetchManagedCategoryPropertyIds} from './managed_category';

/**
 * The managed categories of the team, where the server has them, followed by the user's own. With `prune`, stored ones
 * that are not among them are deleted. The places of channels stay, since the user may have just joined one.
 */
export function fetchCategories(
  serverUrl: string,
  teamId: string,
  {prune, fetchOnly, groupLabel}: FetchOptions & {prune?: boolean} = {},
): Promise<ActionResult<{categories: RawCategory[]}>> {
  return remoteAction('fetchCategories', serverUrl, ({client, database}) =>
    // Without its category, a channel is missing in the sidebar.
    orSynchronise(serverUrl, async () => {
      let {categories} = await client.getCategories('me', teamId, groupLabel);
      if (await getManagedCategoriesEnabled(database)) {
        startDetached(fetchManagedCategoryPropertyIds(serverUrl), 'Fetching the property ids');
        const mapping = await client.getManagedCategories(teamId, groupLabel);
        categories = await mergeManagedMappingsIntoSidebarCategories(database, teamId, categories, mapping ?? {});
      }
      // The user may have lost the team meanwhile.
      if (!fetchOnly && (await getMyTeamById(database, teamId))) {
        orThrow(await storeCategories(serverUrl, categories, {prepareRecordsOnly: false}));
        if (prune && categories.length > 0) {
          const others = queryCategoriesByTeamIds(database, [teamId]).where({id: noneOf(categories.map(({id}) => id))});
          await others.destroyAllPermanently();
        }
      }
      return {categories};
    }),
  );
}

export const favorites = createChangeable<boolean>();
const inTurn = inOrder();

/** Moves the channel to the top of the favourites, or from there to the top of the category for its kind. */
export function toggleFavoriteChannel(
  serverUrl: string,
  channelId: string,
  options?: {showSnackBar?: boolean},
): Promise<ActionResult> {
  return localAction('toggleFavoriteChannel', serverUrl, async ({database}) => {
    const {teamId, source} = await findPlace(database, channelId);
    const isFavorite = !favorites.latest(serverUrl, channelId, source.type === FAVORITES_CATEGORY);
    // The server takes whole lists, so moves of different channels must not overlap either.
    return favorites.change(serverUrl, channelId, isFavorite, () =>
      inTurn([serverUrl], async () => {
        // Another device may have changed the lists. This also tells within seconds that the server cannot be reached:
        // a request that changes something waits a minute for its answer.
        const asked = await fetchCategories(serverUrl, teamId, {prune: true});
        return 'error' in asked ? asked : moveChannel(serverUrl, channelId, isFavorite, options);
      }),
    );
  });
}

function moveChannel(
  serverUrl: string,
  channelId: string,
  isFavorite: boolean,
  {showSnackBar = false} = {},
): Promise<ActionResult> {
  return remoteAction('toggleFavoriteChannel', serverUrl, async ({client, database}) => {
    const {channel, teamId, source} = await findPlace(database, channelId);
    if (isFavorite === (source.type === FAVORITES_CATEGORY)) {
      return {};
    }
    const usualType = isDMorGM(channel) ? DMS_CATEGORY : CHANNELS_CATEGORY;
    const target = await getCategoryByType(database, teamId, isFavorite ? FAVORITES_CATEGORY : usualType);
    if (!target) {
      return {error: isFavorite ? 'No favorites category' : 'target category not found'};
    }

    const moved = async () => {
      const left = takeOut(await source.toCategoryWithChannels(), channelId);
      const entered = putFirst(await target.toCategoryWithChannels(), channelId);
      return isFavorite ? [left, entered] : [entered, left];
    };
    await client.updateChannelCategories('me', teamId, await moved());
    // Another device may have sorted the categories meanwhile.
    orThrow(await storeCategories(serverUrl, await moved(), {prepareRecordsOnly: false}));

    if (showSnackBar) {
      showFavoriteChannelSnackbar(isFavorite, () => toggleFavoriteChannel(serverUrl, channelId));
    }
    return {};
  });
}

async function findPlace(database: Database, channelId: string) {
  const channel = await getChannelById(database, channelId);
  if (!channel) {
    throw new Error('channel not found');
  }
  const teamId = channel.teamId || (await getCurrentTeamId(database));
  const source = await getChannelCategory(database, teamId, channelId);
  if (!source) {
    throw new Error('channel does not belong to a category');
  }
  return {channel, teamId, source};
}
