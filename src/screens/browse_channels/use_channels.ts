import {useEffect, useMemo} from 'react';

import {
  fetchArchivedChannels,
  fetchChannels,
  fetchSharedChannels,
  searchChannels,
} from '@/actions/remote/channel_listing';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import {queryAllMyChannel} from '@/database/queries/channel';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import type {RawChannel} from '@/types/channel';
import {isArchived} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

import {channelPages} from './pages';

export type BrowseType = 'archived' | 'public' | 'shared';

type Source = {serverUrl: string; database: Database; teamId: string};

/** What the server has of one type: page by page, or what it finds for the term. */
export function useChannels(teamId: string, type: BrowseType, term: string) {
  const {serverUrl, database} = useServer();
  const pages = useMemo(() => pagesByType({serverUrl, database, teamId}), [serverUrl, database, teamId])[type];
  const loaded = useObserved(() => pages.state, [pages]);
  const search = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    search: async (text) => {
      const result = await searchChannels(serverUrl, text, teamId);
      return 'error' in result ? undefined : offered(database, result.channels);
    },
  });
  useEffect(() => startDetached(pages.loadMore(), 'Loading channels'), [pages]);

  if (term) {
    const found = search.isLoading ? [] : (search.result ?? []);
    return {
      channels: found.filter((channel) => typeOf(channel) === type),
      isLoading: search.isLoading,
      hasFailed: search.hasFailed,
      retry: search.retry,
    };
  }
  const fetchMore = () => startDetached(pages.loadMore(), 'Loading more channels');
  return {
    channels: loaded?.channels ?? [],
    isLoading: loaded?.isLoading ?? true,
    hasFailed: loaded?.hasFailed,
    fetchMore,
    retry: fetchMore,
  };
}

export function typeOf(channel: RawChannel): BrowseType {
  if (isArchived(channel)) {
    return 'archived';
  }
  return channel.shared ? 'shared' : 'public';
}

function pagesByType({serverUrl, database, teamId}: Source) {
  const pagesOf = (fetchPage: typeof fetchChannels) =>
    channelPages(async (page) => {
      const result = await fetchPage(serverUrl, teamId, page, General.CHANNELS_CHUNK_SIZE);
      return 'error' in result
        ? undefined
        : {channels: await offered(database, result.channels), hasMore: result.channels.length > 0};
    });
  return {
    archived: pagesOf(fetchArchivedChannels),
    public: pagesOf(fetchChannels),
    shared: pagesOf(fetchSharedChannels),
  };
}

/** A channel of the user's own stands in the sidebar, unless it is archived. */
async function offered(database: Database, channels: RawChannel[]) {
  const joinedIds = new Set((await queryAllMyChannel(database).fetch()).map(({id}) => id));
  return channels.filter((channel) => isArchived(channel) || !joinedIds.has(channel.id));
}
