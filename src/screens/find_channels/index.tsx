import {useState} from 'react';
import {useIntl} from 'react-intl';
import {SafeAreaView} from 'react-native-safe-area-context';

import {FormattedText} from '@/components/formatted_text';
import {SearchBar} from '@/components/search/search_bar';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {useAndroidHardwareBackHandler} from '@/managers/navigation/back';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import type {Entry} from './entries';
import {EntryList} from './entry_list';
import {close, openEntry} from './open_entry';
import {QuickOptions} from './quick_options';
import {useArrowKeys} from './use_arrow_keys';
import {useEntries} from './use_entries';

/** The way to any conversation of the server by a part of its name. */
export function FindChannels() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [term, setTerm] = useState('');
  const {entries, isOutdated, isSearching, hasFailed, retry} = useEntries(term);
  const [open] = useOneAtATime((entry: Entry) => openEntry(serverUrl, intl, entry));
  const {markedIndex, fieldProps} = useArrowKeys(entries, term, (entry) => !isOutdated && open(entry));
  const cancel = usePreventDoubleTap(close);
  useAndroidHardwareBackHandler(Screens.FIND_CHANNELS, close);

  const outcome = hasFailed ? <LoadFailed onRetry={retry} /> : <NoResultsWithTerm term={term} />;
  const noMatch = isSearching ? <LoadingView /> : outcome;
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='find_channels.screen'>
      <SearchBar
        {...fieldProps}
        autoFocus
        blurOnSubmit={false}
        value={term}
        onChangeText={setTerm}
        onCancel={cancel}
        showLoading={isSearching}
        containerStyle={styles.field}
        testID='find_channels.search_bar'
      />
      {!term && <QuickOptions />}
      {!term && entries.length > 0 && (
        <FormattedText id='mobile.channel_list.recent' defaultMessage='Recent' role='heading' style={styles.heading} />
      )}
      <EntryList entries={entries} markedIndex={markedIndex} onPress={open} empty={term ? noMatch : undefined} />
    </SafeAreaView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: LIST_COLUMN,
  field: {marginHorizontal: 20, marginTop: 20, marginBottom: 12},
  heading: {
    ...typography('Heading', 75),
    marginHorizontal: 20,
    marginTop: 20,
    marginBottom: 8,
    textTransform: 'uppercase',
    color: dimmedColor(theme),
  },
}));
