import {useState} from 'react';
import {type IntlShape, useIntl} from 'react-intl';
import {View} from 'react-native';
import {combineLatest, map} from 'rxjs';

import {bestEntries, bestEntry, joinedEntry} from '@/components/conversation_search/entries';
import {EntrySearch} from '@/components/conversation_search/entry_search';
import {channelMatches, observeRecentChannels} from '@/components/conversation_search/stored_matches';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {sortChannelsByDisplayName} from '@/utils/channel';
import {useHeldValue} from '@/utils/hooks/use_held_value';

import {PickerPage} from './page';

/** The conversations that the user is in: those viewed last, or what matches the search. */
export function ChannelPicker({onBack, onChoose}: {onBack: () => void; onChoose: (channelId: string) => void}) {
  const intl = useIntl();
  const {database} = useServer();
  const [term, setTerm] = useState('');
  const newest = useObserved(() => observeEntries(database, intl, term), [database, intl, term]);
  // The rows of the term before stay until the database has answered, or the list would blink at every key.
  const found = useHeldValue(newest, !newest);

  return (
    <PickerPage
      title={intl.formatMessage({id: 'share_extension.channels_screen.title', defaultMessage: 'Select channel'})}
      onBack={onBack}
    >
      <View style={LIST_COLUMN}>
        <EntrySearch
          term={term}
          onChangeTerm={setTerm}
          onCancel={() => setTerm('')}
          entries={found?.entries ?? []}
          best={found?.best}
          isOutdated={!newest}
          onPress={({id}) => onChoose(id)}
          noMatch={found && <NoResultsWithTerm term={term} />}
          testID='share_extension.search_bar'
        />
      </View>
    </PickerPage>
  );
}

function observeEntries(database: Database, intl: IntlShape, term: string) {
  if (!term) {
    return observeRecentChannels(database).pipe(
      map((channels) => ({entries: channels.map(joinedEntry), best: undefined})),
    );
  }
  return combineLatest(channelMatches(database, term)).pipe(
    map(({channelsMatchStart, channelsMatch, archivedChannels}) => {
      const archived = [...archivedChannels].sort((a, b) => sortChannelsByDisplayName(intl.locale, a, b));
      const groups = [channelsMatchStart, channelsMatch, archived];
      const entries = bestEntries(groups.map((group) => group.map(joinedEntry)));
      return {entries, best: bestEntry(entries, channelsMatchStart)};
    }),
  );
}
