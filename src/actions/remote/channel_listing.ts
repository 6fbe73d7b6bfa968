// Channels that screens list and search. None of them is stored.
import {type ActionResult, remoteAction} from '@/actions/frame';
import {General} from '@/constants/general';
import {queryMyTeams} from '@/database/queries/team';
import type {RawChannel} from '@/types/channel';

type Listing = Promise<ActionResult<{channels: RawChannel[]}>>;

const PAGE_SIZE: number = General.CHANNELS_CHUNK_SIZE;

/** The team's public channels. */
export function fetchChannels(serverUrl: string, teamId: string, page = 0, perPage = PAGE_SIZE): Listing {
  return remoteAction('fetchChannels', serverUrl, async ({client}) => ({
    channels: await client.getChannels(teamId, page, perPage),
  }));
}

export function fetchArchivedChannels(serverUrl: string, teamId: string, page = 0, perPage = PAGE_SIZE): Listing {
  return remoteAction('fetchArchivedChannels', serverUrl, async ({client}) => ({
    channels: await client.getArchivedChannels(teamId, page, perPage),
  }));
}

export function fetchSharedChannels(serverUrl: string, teamId: string, page = 0, perPage = PAGE_SIZE): Listing {
  return remoteAction('fetchSharedChannels', serverUrl, async ({client}) => ({
    channels: await client.getSharedChannels(teamId, page, perPage),
  }));
}

/** Suggestions for a channel mention, or with `isSearch` for the channel to search in. */
export function searchChannels(serverUrl: string, term: string, teamId: string, {isSearch = false} = {}): Listing {
  return remoteAction(
    'searchChannels',
    serverUrl,
    async ({client}) => ({
      channels: await (isSearch
        ? client.autocompleteChannelsForSearch(teamId, term)
        : client.autocompleteChannels(teamId, term)),
    }),
    {logoutCheck: 'off'},
  );
}

/** Searches all of the user's teams. */
export function searchAllChannels(serverUrl: string, term: string, {archivedOnly = false} = {}): Listing {
  return remoteAction(
    'searchAllChannels',
    serverUrl,
    async ({client, database}) => ({
      channels: await client.searchAllChannels(term, await queryMyTeams(database).fetchIds(), archivedOnly),
    }),
    {logoutCheck: 'off'},
  );
}
