import {useMemo} from 'react';
import {defineMessages} from 'react-intl';
import {View} from 'react-native';

import type {FoundPosts} from '@/actions/remote/search';
import {FileResults} from '@/components/file_results';
import {FileFilterButton} from '@/components/file_results/filter';
import {GatheredPosts} from '@/components/post_list/gathered_posts';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {PostWithChannelInfo} from '@/components/post_list/post_with_channel_info';
import {ResultsCount} from '@/components/search/results_count';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {type TabEntry, Tabs, type TabsProps} from '@/components/tabs';
import {SlidingPanes} from '@/components/tabs/sliding_panes';
import {Screens} from '@/constants/screens';
import {type TabType, TabTypes} from '@/constants/search';
import {useObserved} from '@/database/hooks';
import {queryPostsById} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useHeldValue} from '@/utils/hooks/use_held_value';

import {TeamPicker} from './team_picker';
import {highlightsFor, withStraightQuotes} from './terms';
import type {Search} from './use_search';

const labels = defineMessages({
  files: {id: 'screen.search.header.files', defaultMessage: 'Files'},
  messages: {id: 'screen.search.header.messages', defaultMessage: 'Messages'},
});

export const RESULT_TABS: TabEntry<TabType>[] = [
  {id: TabTypes.MESSAGES, name: labels.messages},
  {id: TabTypes.FILES, name: labels.files},
];

type Props = {search: Search; tabs: TabsProps<TabType>; teamId: string; onTeamPick: (teamId: string) => void};

export function Results({search, tabs, teamId, onTeamPick}: Props) {
  const styles = getStyles(useTheme());
  const term = withStraightQuotes(search.term ?? '');
  const showsFiles = tabs.selectedTab === TabTypes.FILES;
  const failure = <LoadFailed onRetry={search.retry} />;
  return (
    <>
      <View style={styles.header}>
        <View style={styles.tabs}>
          <Tabs {...tabs} />
        </View>
        {showsFiles && <FileFilterButton filter={search.filter} onChange={search.filterFiles} />}
        <TeamPicker teamId={teamId} onPick={onTeamPick} />
      </View>
      {search.isLoading ? (
        <LoadingView />
      ) : (
        <SlidingPanes
          selected={showsFiles ? 1 : 0}
          left={search.messages ? <PostResults found={search.messages} term={term} /> : failure}
          right={search.files ? <FileResults fileInfos={search.files} searchValue={term} /> : failure}
        />
      )}
    </>
  );
}

function PostResults({found, term}: {found: FoundPosts; term: string}) {
  const {database} = useServer();
  // The ids are one text, so that a renewal which finds the same posts leaves the list as it is.
  const ids = found.order.join();
  const read = useObserved(() => queryPostsById(database, ids.split(','), 'desc').observe(), [database, ids]);
  // While a renewal is read, the earlier posts stay, and the user keeps their place among them.
  const posts = useHeldValue(read, !read);
  const highlightsOf = useMemo(() => highlightsFor(term, found.matches), [term, found]);
  return (
    <PostConfigProvider>
      <GatheredPosts
        posts={posts}
        location={Screens.SEARCH}
        renderPost={(post) => (
          <PostWithChannelInfo post={post} location={Screens.SEARCH} searchPatterns={highlightsOf(post.id)} />
        )}
        header={posts && <ResultsCount count={posts.length} />}
        empty={<NoResultsWithTerm term={term} type={TabTypes.MESSAGES} />}
      />
    </PostConfigProvider>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: 12,
    borderBottomWidth: 1,
    borderBottomColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  tabs: {flexGrow: 1},
}));
