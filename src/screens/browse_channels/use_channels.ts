import {useMemo} from 'react';

import {
  fetchArchivedChannels,
  fetchChannels,
  fetchSharedChannels,
  searchChannels,
} from '@/actions/remote/channel_listing';
import {General} from '@/constants/general';
import {queryAllMyChannel} from '@/database/queries/channel';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import type {RawChannel} from '@/types/channel';
import {isArchived} from '@/utils/channel';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {useShownPages} from '@/utils/hooks/use_pages';
import {createPages} from '@/utils/pages';

export type BrowseType = 'archived' | 'public' | 'shared';

type Source = {serverUrl: string; database: Database; teamId: string};

/** The server's channels of one type: page by page, or those that match the term. */
export function useChannels(teamId: string, type: BrowseType, term: string) {
  const {serverUrl, database} = useServer();
  const pages = useMemo(() => pagesByType({serverUrl, database, teamId}), [serverUrl, database, teamId])[type];
  const {items, isLoading, hasFailed, fetchMore} = useShownPages(pages);
  const search = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    search: async (text) => {
      const result = await searchChannels(serverUrl, text, teamId);
      return 'error' in result ? undefined : offered(database, result.channels);
    },
  });

  if (term) {
    const found = search.isLoading ? [] : (search.result ?? []);
    return {
      channels: found.filter((channel) => typeOf(channel) === type),
      isLoading: search.isLoading,
      hasFailed: search.hasFailed,
      retry: search.retry,
    };
  }
  return {channels: items, isLoading, hasFailed, fetchMore, retry: fetchMore};
}

export function typeOf(channel: RawChannel): BrowseType {
  if (isArchived(channel)) {
    return 'archived';
  }
  return channel.shared ? 'shared' : 'public';
}

function pagesByType({serverUrl, database, teamId}: Source) {
  const pagesOf = (fetchPage: typeof fetchChannels) =>
    createPages(async (page) => {
      const result = await fetchPage(serverUrl, teamId, page, General.CHANNELS_CHUNK_SIZE);
      return 'error' in result
        ? undefined
        : {items: await offered(database, result.channels), hasMore: result.channels.length > 0};
    });
  return {
    archived: pagesOf(fetchArchivedChannels),
    public: pagesOf(fetchChannels),
    shared: pagesOf(fetchSharedChannels),
  };
}

/** Leaves out the user's own channels, which are in the channel list. Archived ones are not, so they stay. */
async function offered(database: Database, channels: RawChannel[]) {
  const joinedIds = new Set(await queryAllMyChannel(database).fetchIds());
  return channels.filter((channel) => isArchived(channel) || !joinedIds.has(channel.id));
}
