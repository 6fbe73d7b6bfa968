import {useState} from 'react';
import {View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {combineLatest, distinctUntilChanged, map} from 'rxjs';

import {fetchPostsForChannel} from '@/actions/remote/post';
import {observeChannelBannerIncluded} from '@/components/channel_banner/rule';
import {useGMasDMNotice} from '@/components/composer/notices/use_gm_as_dm_notice';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {queryBookmarks} from '@/database/queries/bookmark';
import {observeCount} from '@/database/queries/count';
import {observeChannelBookmarksEnabled} from '@/database/queries/features';
import {observeCurrentChannelId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {useCurrentScreen} from '@/managers/navigation/store';
import {useChannelAtNextStart} from '@/managers/navigation/use_channel_at_next_start';
import {usePaneScreen} from '@/managers/navigation/use_pane_screen';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useChannelSwitch, useTeamSwitch} from '@/utils/hooks/use_switching';

import {ChannelContent, ContentRoom} from './content';
import {ChannelHeader} from './header';

/** Below this height the messages need the room of the bookmarks. */
const LOW_SCREEN = 300;

/** Shows whichever channel is the current one: as a screen of its own, or on a tablet beside the channel list. */
export function Channel({isTabletView = false}: {isTabletView?: boolean}) {
  const {serverUrl, database} = useServer();
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const channelId = useObserved(() => observeCurrentChannelId(database), [database]) ?? '';
  const hasBookmarks = useObserved(() => observeHasBookmarkBar(database, channelId), [database, channelId]) ?? false;
  const hasBanner =
    useObserved(() => observeChannelBannerIncluded(database, channelId), [database, channelId]) ?? false;
  const isSwitchingTeam = useTeamSwitch();
  const isSwitchingChannel = useChannelSwitch();
  const isReady = !isSwitchingTeam && !isSwitchingChannel && channelId !== '';
  const isOnTop = useCurrentScreen() === (isTabletView ? Screens.CHANNEL_LIST : Screens.CHANNEL);
  const [height, setHeight] = useState(0);
  // True on a phone that is held sideways during a call. The bookmarks are in the channel's info as well.
  const isLow = height > 0 && height < LOW_SCREEN;

  useGMasDMNotice(channelId);
  useChannelAtNextStart(channelId);
  usePaneScreen(Screens.CHANNEL, isTabletView);
  useAppEvent(Events.POST_DELETED_FOR_CHANNEL, (emptied) => {
    if (emptied.serverUrl === serverUrl && emptied.channelId === channelId) {
      startDetached(fetchPostsForChannel(serverUrl, channelId, {skipAuthors: true}), 'Fetching posts anew');
    }
  });

  const safeArea = {
    paddingLeft: insets.left,
    paddingRight: insets.right,
    paddingBottom: isTabletView ? 0 : insets.bottom,
  };
  return (
    <View
      role={isTabletView ? undefined : 'main'}
      style={[{flex: 1, backgroundColor: theme.centerChannelBg}, safeArea]}
      onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
      testID='channel.screen'
    >
      <ChannelHeader
        channelId={channelId}
        isTabletView={isTabletView}
        shouldRenderBookmarks={isReady && hasBookmarks && !isLow}
        shouldRenderChannelBanner={hasBanner}
      />
      {isReady ? (
        <ChannelContent
          key={`${serverUrl} ${channelId}`}
          channelId={channelId}
          containerHeight={height}
          isTabletView={isTabletView}
          enabled={isOnTop}
        />
      ) : (
        <ContentRoom />
      )}
    </View>
  );
}

function observeHasBookmarkBar(database: Database, channelId: string) {
  return combineLatest([
    observeChannelBookmarksEnabled(database),
    observeCount(queryBookmarks(database, channelId)),
  ]).pipe(
    map(([isEnabled, count]) => isEnabled && count > 0),
    distinctUntilChanged(),
  );
}
