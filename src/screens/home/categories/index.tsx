import {FlashList, type ListRenderItemInfo} from '@shopify/flash-list';
import {type ReactElement, useCallback, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, StyleSheet, View} from 'react-native';
import {combineLatest, map, switchMap} from 'rxjs';

import {fetchDirectChannelsInfo} from '@/actions/remote/channel_name';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {ChannelItem} from '@/components/channel_row';
import {LoadingView} from '@/components/states/loading';
import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId, observeOnlyUnreads} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {device, useIsTablet} from '@/platform/device';
import {RecycledCell} from '@/platform/lists';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useTeamSwitch} from '@/utils/hooks/use_switching';

import {LoadCategoriesError} from '../load_errors';
import {useIsInitialSync} from '../sync_state';
import {CategoryHeader, UnreadsHeader} from './category_header';
import {EmptyUnreads} from './empty_unreads';
import {observeFlattenedCategories} from './observe_rows';
import {type FlattenedItem, getItemType, keyExtractor} from './rows';

const DRAW_DISTANCE = 840;
const WITHOUT_CHANNEL: ReadonlySet<ScreenName> = new Set([
  Screens.GLOBAL_DRAFTS,
  Screens.PARTICIPANT_TACTORAS,
  Screens.THREAD,
]);
// By default the list keeps its first visible row in place. It would then follow a channel that is moved.
const KEEP_OFFSET = {disabled: true};

/** The current team's channels by category. It holds the header: inside another list, it would draw all its rows. */
export function Categories({header}: {header: ReactElement}) {
  const serverUrl = useServerUrl();
  const isTablet = useIsTablet();
  const isSwitching = useTeamSwitch();
  const isInitialSync = useIsInitialSync(serverUrl);
  const list = useRows(isTablet);
  useConversationNames(list?.rows);

  useEffect(() => {
    if (!isSwitching) {
      PerformanceMetricsManager.endMetric('mobile_team_switch', serverUrl);
    }
  }, [isSwitching, serverUrl]);

  if (list && list.rows.length > 0 && !isSwitching) {
    return <Rows key={list.teamId} rows={list.rows} header={header} />;
  }
  const whenEmpty = list?.onlyUnreads ? !isTablet && <EmptyUnreads /> : <LoadCategoriesError />;
  return (
    <ScrollView contentContainerStyle={styles.filling}>
      {header}
      {!list || isSwitching || isInitialSync ? (
        <LoadingView themeColor='sidebarText' testID='categories.loading' />
      ) : (
        whenEmpty
      )}
    </ScrollView>
  );
}

function Rows({rows, header}: {rows: FlattenedItem[]; header: ReactElement}) {
  const serverUrl = useServerUrl();
  const [marksCurrent, setMarksCurrent] = useState(true);
  useAppEvent(Events.ACTIVE_SCREEN, (screen) => setMarksCurrent(!WITHOUT_CHANNEL.has(screen)));

  const openChannel = useCallback(
    ({id}: {id: string}) => {
      PerformanceMetricsManager.startMetric('mobile_channel_switch');
      startDetached(switchToChannelById(serverUrl, id), 'Opening the channel');
    },
    [serverUrl],
  );

  const renderRow = useCallback(
    ({item}: ListRenderItemInfo<FlattenedItem>) => {
      if (item.type !== 'channel') {
        return item.type === 'header' ? <CategoryHeader category={item.category} /> : <UnreadsHeader />;
      }
      return (
        <ChannelItem
          channel={item.channel}
          onPress={openChannel}
          shouldHighlightActive={marksCurrent}
          shouldHighlightState
          isOnHome
          testID='channel_list.channel_item'
        />
      );
    },
    [openChannel, marksCurrent],
  );

  return (
    <View style={styles.list}>
      <FlashList
        data={rows}
        renderItem={renderRow}
        keyExtractor={keyExtractor}
        getItemType={getItemType}
        CellRendererComponent={RecycledCell}
        drawDistance={DRAW_DISTANCE}
        maintainVisibleContentPosition={KEEP_OFFSET}
        ListHeaderComponent={header}
        contentContainerStyle={styles.rows}
        showsVerticalScrollIndicator={device.hasMouse()}
        testID='channel_list.categories'
      />
    </View>
  );
}

function useRows(isTablet: boolean) {
  const {database} = useServer();
  const {locale} = useIntl();
  return useObserved(
    () =>
      combineLatest({teamId: observeCurrentTeamId(database), onlyUnreads: observeOnlyUnreads(database)}).pipe(
        switchMap((shown) =>
          observeFlattenedCategories(database, {...shown, locale, isTablet}).pipe(map((rows) => ({...shown, rows}))),
        ),
      ),
    [database, locale, isTablet],
  );
}

/** Names the conversations in the list after their members, since the server sends them without names. */
function useConversationNames(rows?: FlattenedItem[]) {
  const serverUrl = useServerUrl();
  useEffect(() => {
    const channels = rows?.flatMap((row) => (row.type === 'channel' ? row.channel : [])) ?? [];
    const unnamed = channels.filter((channel) => isDMorGM(channel) && !channel.displayName);
    if (unnamed.length > 0) {
      startDetached(fetchDirectChannelsInfo(serverUrl, unnamed), 'Naming the conversations');
    }
  }, [serverUrl, rows]);
}

const styles = StyleSheet.create({
  filling: {flexGrow: 1},
  list: {flex: 1},
  rows: {paddingBottom: 12},
});
