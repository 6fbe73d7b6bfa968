import {useState} from 'react';
import {type IntlShape, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {combineLatest, map, type Observable} from 'rxjs';

import {FormattedText} from '@/components/formatted_text';
import {SearchBar} from '@/components/search/search_bar';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {bestEntries, type Entry, joinedEntry} from '@/screens/find_channels/entries';
import {EntryList} from '@/screens/find_channels/entry_list';
import {channelMatches, observeRecentChannels} from '@/screens/find_channels/stored_matches';
import {useArrowKeys} from '@/screens/find_channels/use_arrow_keys';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {sortChannelsByDisplayName} from '@/utils/channel';

import {PickerPage} from './page';

/** The conversations that the user is in: those viewed last, or what matches the search. */
export function ChannelPicker({onBack, onChoose}: {onBack: () => void; onChoose: (channelId: string) => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const {database} = useServer();
  const [term, setTerm] = useState('');
  const newest = useObserved(() => observeEntries(database, intl, term), [database, intl, term]);
  // The rows of the term before stay until the database has answered, or the list would blink at every key.
  const [entries, setEntries] = useState(newest);
  if (newest && entries !== newest) {
    setEntries(newest);
  }

  const choose = ({id}: Entry) => onChoose(id);
  const {markedIndex, fieldProps} = useArrowKeys(entries ?? [], term, (entry) => newest && choose(entry));
  return (
    <PickerPage
      title={intl.formatMessage({id: 'share_extension.channels_screen.title', defaultMessage: 'Select channel'})}
      onBack={onBack}
    >
      <View style={LIST_COLUMN}>
        <SearchBar
          {...fieldProps}
          autoFocus
          blurOnSubmit={false}
          value={term}
          onChangeText={setTerm}
          onCancel={() => setTerm('')}
          containerStyle={styles.field}
          testID='share_extension.search_bar'
        />
        {!term && (
          <FormattedText
            id='mobile.channel_list.recent'
            defaultMessage='Recent'
            role='heading'
            style={[styles.heading, {color: dimmedColor(theme)}]}
          />
        )}
        {entries && (
          <EntryList
            entries={entries}
            markedIndex={markedIndex}
            onPress={choose}
            empty={term ? <NoResultsWithTerm term={term} /> : undefined}
          />
        )}
      </View>
    </PickerPage>
  );
}

function observeEntries(database: Database, intl: IntlShape, term: string): Observable<Entry[]> {
  if (!term) {
    return observeRecentChannels(database).pipe(map((channels) => channels.map(joinedEntry)));
  }
  return combineLatest(channelMatches(database, term)).pipe(
    map(({channelsMatchStart, channelsMatch, archivedChannels}) => {
      const archived = [...archivedChannels].sort((a, b) => sortChannelsByDisplayName(intl.locale, a, b));
      return bestEntries([channelsMatchStart, channelsMatch, archived].map((group) => group.map(joinedEntry)));
    }),
  );
}

const styles = StyleSheet.create({
  field: {marginHorizontal: 20, marginTop: 20, marginBottom: 12},
  heading: {
    ...typography('Heading', 75),
    marginHorizontal: 20,
    marginTop: 8,
    marginBottom: 8,
    textTransform: 'uppercase',
  },
});
