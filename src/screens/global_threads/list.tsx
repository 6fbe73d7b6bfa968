import {useRef, useState} from 'react';
import {FlatList, type ListRenderItemInfo, StyleSheet} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {setGlobalThreadsTab} from '@/actions/local/system';
import {RefreshButton} from '@/components/button/refresh_button';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {useObserved} from '@/database/hooks';
import type {ThreadModel} from '@/database/models/thread';
import {useServer} from '@/database/server_context';
import {refreshControl} from '@/platform/lists';
import {startDetached} from '@/utils/detached';

import {ThreadItem} from './item';
import {ListHeader} from './list_header';
import {EmptyState, ListFooter} from './notices';
import {observeListedThreads, type ThreadsTab} from './queries';
import {useThreadLoading} from './use_thread_loading';

export function ThreadsList({teamId, initialTab}: {teamId: string; initialTab: ThreadsTab}) {
  const {serverUrl, database} = useServer();
  const {bottom} = useSafeAreaInsets();
  const list = useRef<FlatList<ThreadModel>>(null);
  const [tab, setTab] = useState(initialTab);
  const threads = useObserved(() => observeListedThreads(database, teamId, tab), [database, teamId, tab]);
  const {isSyncing, hasFailed, refresh, isRefreshing, loadBefore, isLoadingEarlier, isAtEnd} = useThreadLoading(
    teamId,
    tab,
  );
  const oldest = tab === 'all' ? threads?.at(-1) : undefined;

  function selectTab(selected: ThreadsTab) {
    setTab(selected);
    list.current?.scrollToOffset({offset: 0, animated: false});
    startDetached(setGlobalThreadsTab(serverUrl, selected), 'Noting the tab of the threads');
  }

  const nothing = hasFailed ? <LoadFailed onRetry={refresh} /> : <EmptyState isUnreads={tab === 'unreads'} />;
  const empty = isSyncing ? <LoadingView /> : nothing;
  return (
    <>
      <ListHeader teamId={teamId} tab={tab} onTabChange={selectTab} />
      <FlatList
        // A list that is too short to scroll reports its end only if it had its rows from the start.
        key={oldest ? 'paged' : 'plain'}
        ref={list}
        data={threads}
        renderItem={renderThread}
        ListHeaderComponent={<RefreshButton onRefresh={refresh} refreshing={isRefreshing} />}
        ListEmptyComponent={threads && empty}
        ListFooterComponent={oldest && <ListFooter isLoading={isLoadingEarlier} isAtEnd={isAtEnd} />}
        onEndReached={oldest && !isAtEnd ? () => loadBefore(oldest.id) : undefined}
        onEndReachedThreshold={0.5}
        refreshControl={refreshControl({refreshing: isRefreshing, onRefresh: refresh})}
        contentContainerStyle={[styles.content, {paddingBottom: bottom}]}
        testID='global_threads.threads_list.flat_list'
      />
    </>
  );
}

function renderThread({item}: ListRenderItemInfo<ThreadModel>) {
  return <ThreadItem thread={item} />;
}

const styles = StyleSheet.create({
  content: {flexGrow: 1},
});
