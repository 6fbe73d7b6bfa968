import {useIntl} from 'react-intl';
import {EMPTY, firstValueFrom} from 'rxjs';

import {searchAllChannels} from '@/actions/remote/channel_listing';
import {searchProfiles} from '@/actions/remote/user';
import {bestEntry, joinedEntry, rankEntries} from '@/components/conversation_search/entries';
import {
  MAX_RESULTS,
  observeRecentChannels,
  observeStoredMatches,
} from '@/components/conversation_search/stored_matches';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import {getCurrentTeamId} from '@/database/queries/system';
import {observeRestrictDirectMessage} from '@/database/queries/team_rights';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {isReadingChannel} from '@/managers/reading';
import type {RawChannel} from '@/types/channel';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {useHeldValue} from '@/utils/hooks/use_held_value';

type Server = {serverUrl: string; database: Database};

/** The conversations that match the term, or for an empty term those viewed last. */
export function useEntries(term: string) {
  const intl = useIntl();
  const server = useServer();
  const {database} = server;
  const recent = useObserved(() => observeRecentChannels(database), [database]);
  const fresh = useObserved(() => (term ? observeStoredMatches(database, term) : EMPTY), [database, term]);
  const {
    result: found = [],
    isLoading,
    hasFailed,
    retry,
  } = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    search: (wanted) => searchServer(server, wanted),
  });

  // Keeps the rows of the last term until the database has answered. Otherwise the list would blink at every key.
  const isOutdated = !(term ? fresh : recent);
  const stored = useHeldValue(fresh, isOutdated);

  const entries = stored ? rankEntries(intl, stored, found) : (recent ?? []).map(joinedEntry);
  const best = stored
    ? bestEntry(entries, [...stored.channelsMatchStart, ...stored.usersMatchStart])
    : // Without a term, Enter goes back to where the user was before.
      entries.find(({id}) => !isReadingChannel(server.serverUrl, id));
  return {entries, best, isOutdated, isSearching: isLoading, hasFailed, retry};
}

/** Asks the server only if the list has room for more. Found people are stored, and reach the list from there. */
async function searchServer(server: Server, term: string): Promise<RawChannel[] | undefined> {
  const stored = await firstValueFrom(observeStoredMatches(server.database, term));
  const room = MAX_RESULTS - stored.channelsMatchStart.length - stored.channelsMatch.length;
  const wanted = term.replace(/^@/, '').toLowerCase();
  const wantsChannels = !term.startsWith('@') && room > stored.usersMatchStart.length;
  const [result, people] = await Promise.all([
    wantsChannels ? searchAllChannels(server.serverUrl, wanted, {archivedOnly: true}) : {channels: []},
    room > 0 && wanted ? searchPeople(server, wanted) : {},
  ]);
  return 'error' in result || 'error' in people ? undefined : result.channels;
}

async function searchPeople({serverUrl, database}: Server, term: string) {
  const isRestricted = await firstValueFrom(observeRestrictDirectMessage(database));
  const scope = isRestricted ? {team_id: await getCurrentTeamId(database)} : {};
  return searchProfiles(serverUrl, term, {...scope, allow_inactive: true});
}
