import {defineMessages, useIntl} from 'react-intl';

import {searchChannels} from '@/actions/remote/channel_listing';
import {ChannelItem} from '@/components/channel_row';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import {getMyChannel} from '@/database/queries/channel';
import {queryChannelsForAutocomplete} from '@/database/queries/channel_search';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {getCurrentUserId} from '@/database/queries/system';
import {getUserById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {isDMorGM} from '@/utils/channel';
import {getCollator} from '@/utils/collator';
import {type AnyChannel, channelFields} from '@/utils/fields';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {CHANNEL_MENTION_REGEX, CHANNEL_MENTION_SEARCH_REGEX} from '@/utils/mention_patterns';
import {containsWords} from '@/utils/search_words';
import {getUserIdFromChannelName} from '@/utils/user';

import {filled, type Scope, type Section} from '../suggestion';
import {getMatchTermForChannelMention} from '../terms';
import {useServerSearch} from '../use_server_search';
import type {TypedText} from '../use_typed_text';

type Candidate = {channel: AnyChannel; displayName: string; handle: string; isMember: boolean};

/** In the order in which the sections are shown. */
const titles = defineMessages({
  myChannels: {id: 'suggestion.mention.channels', defaultMessage: 'My Channels'},
  otherChannels: {id: 'suggestion.mention.morechannels', defaultMessage: 'Other Channels'},
  publicChannels: {id: 'suggestion.search.public', defaultMessage: 'Public Channels'},
  privateChannels: {id: 'suggestion.search.private', defaultMessage: 'Private Channels'},
  directAndGroupMessages: {id: 'suggestion.search.direct', defaultMessage: 'Direct Messages'},
});

/** Channels after "~", or after "in:" or "channel:" in a search. */
export function useChannelSuggestions(text: TypedText, scope: Scope, isOn: boolean): Section[] {
  const {isSearch} = scope;
  const {database} = useServer();
  const isDelayed = useObserved(() => observeConfigBooleanValue(database, 'DelayChannelAutocomplete'), [database]);
  const term = isOn ? getMatchTermForChannelMention(text.open, isSearch, isDelayed ?? true) : undefined;
  const {candidates, isLoading} = useCandidates(term, scope);

  function take(handle: string) {
    if (isSearch) {
      text.complete(CHANNEL_MENTION_SEARCH_REGEX, `${/\bin:/i.test(text.open) ? 'in:' : 'channel:'} ${handle}`);
    } else {
      text.complete(CHANNEL_MENTION_REGEX, `~${handle}`);
    }
  }

  const sections = filled(
    Object.entries(titles).map(([key, title]) => ({
      key,
      title,
      testID: 'autocomplete.channel_mention.section_list',
      suggestions: candidates
        .filter((candidate) => sectionOf(candidate, isSearch) === key)
        .map(({channel, handle}) => ({
          key: channel.id,
          view: (
            <ChannelItem channel={channel} isOnCenterBg showChannelName testID='autocomplete.channel_mention_item' />
          ),
          isComplete: isSearch && CHANNEL_MENTION_SEARCH_REGEX.exec(text.open)?.[1] === handle,
          take: () => take(handle),
        })),
    })),
  );
  return sections.map((section) => ({...section, isLoading: isLoading && section === sections.at(-1)}));
}

/** Gives the stored channels at once, and adds those of the server when they arrive. */
function useCandidates(term: string | undefined, {teamId, isSearch}: Scope) {
  const {serverUrl, database} = useServer();
  const {compare} = getCollator(useIntl().locale);
  const describeAll = (channels: AnyChannel[]) => Promise.all(channels.map((channel) => describe(database, channel)));

  const {result: stored = []} = useDelayedSearch({
    term,
    waitMs: 0,
    search: async (wanted) =>
      describeAll(await queryChannelsForAutocomplete(database, wanted, isSearch, teamId).fetch()),
  });
  const {found, isLoading} = useServerSearch(term, async (wanted) => {
    const answer = await searchChannels(serverUrl, wanted, teamId, {isSearch});
    return 'error' in answer ? undefined : describeAll(answer.channels);
  });
  if (term === undefined) {
    return {candidates: [], isLoading};
  }

  // The last answer may be for a shorter term, and the server overlooks a space at the end.
  const fitting = isLoading || term.endsWith(' ') ? found.filter((candidate) => holds(candidate, term)) : found;
  const added = fitting.filter(({channel}) => !stored.some((known) => known.channel.id === channel.id));
  const candidates = [...stored, ...added];
  candidates.sort((a, b) => compare(a.displayName, b.displayName) || compare(a.handle, b.handle));
  return {candidates, isLoading};
}

async function describe(database: Database, channel: AnyChannel): Promise<Candidate> {
  const partner =
    channel.type === General.DM_CHANNEL
      ? await getUserById(database, getUserIdFromChannelName(await getCurrentUserId(database), channel.name))
      : undefined;
  return {
    channel,
    displayName: channelFields(channel).displayName,
    handle: partner ? `@${partner.username}` : channel.name,
    isMember: Boolean(await getMyChannel(database, channel.id)),
  };
}

function holds({displayName, handle}: Candidate, term: string): boolean {
  return containsWords([displayName, handle], term);
}

function sectionOf({channel, isMember}: Candidate, isSearch: boolean): keyof typeof titles | undefined {
  if (!isSearch) {
    return isMember ? 'myChannels' : 'otherChannels';
  }
  if (isDMorGM(channel)) {
    return 'directAndGroupMessages';
  }
  if (channel.type === General.PRIVATE_CHANNEL) {
    return 'privateChannels';
  }
  return isMember && channel.type === General.OPEN_CHANNEL ? 'publicChannels' : undefined;
}
