import {useEffect, useEffectEvent, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {FlatList, StyleSheet, View} from 'react-native';

import type {ActionResult} from '@/actions/frame';
import {Button} from '@/components/button';
import {EmptyView} from '@/components/states/empty_view';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {SectionNotice} from '@/components/states/section_notice';
import {Tabs} from '@/components/tabs';
import {useIsReachable} from '@/components/use_outage';
import type {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {useServer} from '@/database/server_context';
import type {RawTactoraRun} from '@/types/tactora';
import {usePages} from '@/utils/hooks/use_pages';

import {joinRuns} from '../../join_runs';
import {goToSelectTactora} from '../../navigation';
import {observeIsTactorasEnabled} from '../../queries';
import {isRunFinished} from '../../status';
import {NoRunsIllustration} from '../illustrations';
import {RunCard} from './run_card';

type Tab = 'in-progress' | 'finished';

const messages = defineMessages({
  'in-progress': {id: 'tactoras.run_list.tab_in_progress', defaultMessage: 'In Progress'},
  finished: {id: 'tactoras.run_list.tab_finished', defaultMessage: 'Finished'},
  cachedTitle: {id: 'tactoras.run_list.cached_warning_title', defaultMessage: 'Cannot reach the server'},
  cachedText: {
    id: 'tactoras.run_list.cached_warning_message',
    defaultMessage: 'Showing cached data only. Some updates may be missing from this list.',
  },
  start: {id: 'tactoras.runs.start_a_new_run', defaultMessage: 'New'},
  more: {id: 'tactoras.runs.show_more', defaultMessage: 'Show More'},
});

const emptyMessages = {
  'in-progress': defineMessages({
    title: {id: 'tactoras.runs.in_progress.title', defaultMessage: 'Nothing in progress'},
    text: {
      id: 'tactoras.runs.in_progress.description',
      defaultMessage: 'When a checklist starts in this channel, you’ll see it here.',
    },
  }),
  finished: defineMessages({
    title: {id: 'tactoras.runs.finished.title', defaultMessage: 'Nothing finished'},
    text: {
      id: 'tactoras.runs.finished.description',
      defaultMessage: 'When a checklist in this channel finishes, you’ll see it here.',
    },
  }),
};

type Props = {
  location: typeof Screens.PARTICIPANT_TACTORAS | typeof Screens.TACTORAS_RUNS;
  /** Undefined while the runs are being read. */
  storedRuns?: readonly TactoraRunModel[];
  /** Gives the newest runs first. */
  fetchPage: (page: number) => Promise<ActionResult<{runs: RawTactoraRun[]; hasMore: boolean}>>;
  /** Set for the list of one channel. */
  channelId?: string;
};

/** The stored runs and, page by page, those of the server. Begins anew when the server loses or regains the plugin. */
export function RunList(props: Props) {
  const {database} = useServer();
  const isEnabled = useObserved(() => observeIsTactorasEnabled(database), [database]) ?? true;
  return <Runs key={String(isEnabled)} {...props} />;
}

function Runs({location, storedRuns, fetchPage, channelId = ''}: Props) {
  const intl = useIntl();
  const fetched = usePages(async (page) => {
    const result = await fetchPage(page);
    return 'error' in result ? undefined : {items: result.runs, hasMore: result.hasMore};
  });
  useSecondTry(fetched);
  const runs = joinRuns(fetched.items, storedRuns ?? []);
  const lists = {'in-progress': runs.filter((run) => !isRunFinished(run)), finished: runs.filter(isRunFinished)};
  const firstTab: Tab = lists['in-progress'].length === 0 && lists.finished.length > 0 ? 'finished' : 'in-progress';
  const [chosenTab, setChosenTab] = useState<Tab>();
  const tab = chosenTab ?? firstTab;
  // For a channel, the server's pages hold only finished runs.
  const hasMore = fetched.hasMore && (tab === 'finished' || !channelId);
  const start = () => goToSelectTactora(channelId);

  const isFirstPageMissing = fetched.hasFailed && fetched.items.length === 0;
  const nothing = isFirstPageMissing ? (
    <LoadFailed onRetry={fetched.fetchMore} />
  ) : (
    <EmptyView
      drawing={<NoRunsIllustration />}
      title={intl.formatMessage(emptyMessages[tab].title)}
      text={intl.formatMessage(emptyMessages[tab].text)}
    />
  );
  return (
    <>
      <View style={styles.tabs}>
        <Tabs
          tabs={(['in-progress', 'finished'] as const).map((id) => ({id, name: messages[id]}))}
          selectedTab={tab}
          onTabChange={setChosenTab}
          testID='runs.tabs'
        />
      </View>
      {isFirstPageMissing && runs.length > 0 && (
        <View style={styles.notice}>
          <SectionNotice
            type='warning'
            title={intl.formatMessage(messages.cachedTitle)}
            text={intl.formatMessage(messages.cachedText)}
            location={location}
          />
        </View>
      )}
      <FlatList
        key={tab}
        data={lists[tab]}
        keyExtractor={({id}) => id}
        renderItem={({item}) => <RunCard run={item} location={location} />}
        ListEmptyComponent={!storedRuns || fetched.isLoading ? <LoadingView /> : nothing}
        ListFooterComponent={
          hasMore && !isFirstPageMissing && lists[tab].length > 0 ? (
            <Button
              emphasis='tertiary'
              text={intl.formatMessage(messages.more)}
              showLoader={fetched.isLoading}
              onPress={fetched.fetchMore}
              testID='runs.show_more.button'
            />
          ) : null
        }
        contentContainerStyle={styles.list}
        testID='runs.list'
      />
      <View style={styles.start}>
        <Button
          size='lg'
          emphasis='tertiary'
          iconName='play-outline'
          text={intl.formatMessage(messages.start)}
          onPress={start}
          testID='runs.start.button'
        />
      </View>
    </>
  );
}

/** Repeats a failed fetch when the server can be reached again. */
function useSecondTry({hasFailed, fetchMore}: {hasFailed?: boolean; fetchMore: () => void}) {
  const isReachable = useIsReachable();
  const tryAgain = useEffectEvent(() => hasFailed && fetchMore());
  useEffect(() => {
    if (isReachable) {
      tryAgain();
    }
  }, [isReachable]);
}

const styles = StyleSheet.create({
  tabs: {flexDirection: 'row'},
  notice: {paddingHorizontal: 20, paddingBottom: 12},
  list: {flexGrow: 1, gap: 12, paddingHorizontal: 20, paddingVertical: 4},
  start: {paddingHorizontal: 20, paddingVertical: 16},
});
