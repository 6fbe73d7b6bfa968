import {useState} from 'react';
import {useIntl} from 'react-intl';
import {SafeAreaView} from 'react-native-safe-area-context';

import type {Entry} from '@/components/conversation_search/entries';
import {EntrySearch} from '@/components/conversation_search/entry_search';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {LIST_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {holdingTyped} from '@/managers/choice';
import {useClose} from '@/managers/navigation/back';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {openEntry} from './open_entry';
import {QuickOptions} from './quick_options';
import {useEntries} from './use_entries';

/** Finds any conversation on the server by a part of its name. */
export function FindChannels() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [term, setTerm] = useState('');
  const {entries, best, isOutdated, isSearching, hasFailed, retry} = useEntries(term);
  const close = useClose();
  const [open] = useOneAtATime((entry: Entry) => holdingTyped(() => openEntry(serverUrl, intl, entry, close)));

  const outcome = hasFailed ? <LoadFailed onRetry={retry} /> : <NoResultsWithTerm term={term} />;
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='find_channels.screen'>
      <EntrySearch
        term={term}
        onChangeTerm={setTerm}
        onCancel={close}
        entries={entries}
        best={best}
        isOutdated={isOutdated}
        onPress={open}
        options={<QuickOptions />}
        noMatch={isSearching ? <LoadingView /> : outcome}
        showLoading={isSearching}
        testID='find_channels.search_bar'
      />
    </SafeAreaView>
  );
}
