import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {FlatList, StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {getAllSupportedTimezones} from '@/actions/remote/current_user';
import {OptionItem} from '@/components/option_item';
import {SearchBar} from '@/components/search/search_bar';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {ITEM_HEIGHT, PAGE_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {SettingsStore} from '@/managers/navigation/callbacks';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {containsWords} from '@/utils/search_words';
import {getTimezoneRegion} from '@/utils/timezone';

export function SelectTimezones({currentTimezone}: {currentTimezone: string}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const [zones, setZones] = useState<string[]>([]);
  const [term, setTerm] = useState<string>();
  const {isLoading, reload} = useFetchOnOpen(() => getAllSupportedTimezones(serverUrl).then(setZones));
  useEffect(() => SettingsStore.removeUpdateAutomaticTimezoneCallback, []);

  const close = useClose();
  const pick = usePreventDoubleTap((zone: string) => {
    SettingsStore.getUpdateAutomaticTimezoneCallback()?.(zone);
    return close();
  });

  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.page} testID='select_timezone.screen'>
      <SearchBar
        placeholder={formatMessage({id: 'search_bar.search.placeholder', defaultMessage: 'Search timezone'})}
        onChangeText={setTerm}
        onCancel={() => setTerm('')}
        containerStyle={styles.search}
      />
      {zones.length > 0 && (
        <FlatList
          // Each term has a list of its own, which starts at its first hit.
          key={term}
          data={zones.filter((zone) => matches(zone, term))}
          keyExtractor={(zone) => zone}
          renderItem={({item}) => (
            <OptionItem
              type='select'
              label={item}
              labelNumberOfLines={1}
              value={item}
              selected={item === currentTimezone}
              action={pick}
            />
          )}
          getItemLayout={(_, index) => ({index, length: ITEM_HEIGHT, offset: ITEM_HEIGHT * index})}
          initialScrollIndex={term === undefined ? Math.max(0, zones.indexOf(currentTimezone)) : 0}
          initialNumToRender={20}
          ListEmptyComponent={term ? <NoResultsWithTerm term={term} /> : null}
          contentContainerStyle={styles.list}
          keyboardDismissMode='on-drag'
          keyboardShouldPersistTaps='always'
        />
      )}
      {zones.length === 0 && (isLoading ? <LoadingView /> : <LoadFailed onRetry={reload} />)}
    </SafeAreaView>
  );
}

function matches(zone: string, term = ''): boolean {
  return containsWords([zone, getTimezoneRegion(zone)], term);
}

const styles = StyleSheet.create({
  page: {flex: 1},
  search: {...PAGE_COLUMN, paddingVertical: 12},
  list: {...PAGE_COLUMN, flexGrow: 1},
});
