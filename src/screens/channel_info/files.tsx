import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {searchFiles} from '@/actions/remote/search';
import {FileResults} from '@/components/file_results';
import {FileFilterButton, FilterData} from '@/components/file_results/filter';
import {SearchBar} from '@/components/search/search_bar';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {General} from '@/constants/general';
import {LIST_COLUMN} from '@/constants/view';
import {getChannelById} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {type FileFilter, FileFilters, filterFileExtensions} from '@/utils/file/kinds';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

const messages = defineMessages({
  search: {id: 'search_bar.search', defaultMessage: 'Search'},
  cancel: {id: 'mobile.post.cancel', defaultMessage: 'Cancel'},
  recent: {id: 'screen.channel_files.header.recent_files', defaultMessage: 'Recent Files'},
});

export function ChannelFiles({channelId}: {channelId: string}) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const [text, setText] = useState('');
  const [filter, setFilter] = useState<FileFilter>(FileFilters.ALL);
  const {result, isLoading, retry} = useFileSearch(channelId, text, filter);

  const isFiltered = filter !== FileFilters.ALL;
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='channel_files.screen'>
      <View style={styles.search}>
        <SearchBar
          value={text}
          onChangeText={setText}
          onCancel={() => setText('')}
          placeholder={formatMessage(messages.search)}
          cancelButtonTitle={formatMessage(messages.cancel)}
          autoCapitalize='none'
          testID='channel_files.search_bar'
        />
      </View>
      <View style={styles.header}>
        <Text role='heading' aria-level={2} style={styles.title} testID='channel_files.title'>
          {isFiltered ? formatMessage(FilterData[filter]) : formatMessage(messages.recent)}
        </Text>
        <FileFilterButton filter={filter} onChange={setFilter} />
      </View>
      {isLoading && <LoadingView />}
      {!isLoading &&
        (result ? (
          <FileResults fileInfos={result} searchValue={text} isChannelFiles isFilterEnabled={isFiltered} />
        ) : (
          <LoadFailed onRetry={retry} />
        ))}
    </SafeAreaView>
  );
}

function useFileSearch(channelId: string, text: string, filter: FileFilter) {
  const {serverUrl, database} = useServer();
  return useDelayedSearch({
    term: [`channel:${channelId}`, text.trim(), filterFileExtensions(filter)].filter(Boolean).join(' '),
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    async search(terms) {
      const channel = await getChannelById(database, channelId);
      const result = channel && (await searchFiles(serverUrl, channel.teamId, {terms, is_or_search: true}, channel));
      return !result || 'error' in result ? undefined : result.files;
    },
  });
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: LIST_COLUMN,
  search: {paddingHorizontal: 20, paddingTop: 20},
  header: {flexDirection: 'row', alignItems: 'center', paddingLeft: 20, paddingRight: 12, paddingTop: 12},
  title: {...typography('Heading', 300, 'SemiBold'), flex: 1, color: theme.centerChannelColor},
}));
