import {type ComponentType, useEffect, useMemo, useState} from 'react';
import {View} from 'react-native';
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context';
import {combineLatest, first, map, switchMap, take} from 'rxjs';

import {fillChannelPane} from '@/actions/remote/channel_switch';
import {catchUpOpenPosts} from '@/actions/remote/sync/open_posts';
import {ScreenBoundary} from '@/components/states/screen_boundary';
import {Navigation} from '@/constants/navigation';
import {isTeamScreen, type PaneScreen, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeCurrentChannelId, observeCurrentTeamId} from '@/database/queries/system';
import {observeTeamLastChannelId} from '@/database/queries/team_history';
import type {Database} from '@/database/records/database';
import {useServer, useServerUrl} from '@/database/server_context';
import {isOpeningBeneath, openAboveChannelList} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {WebsocketManager} from '@/managers/websocket/manager';
import {device} from '@/platform/device';
import {ParticipantTactoras} from '@/plugins/tactoras/screens/participant_tactoras';
import {Channel} from '@/screens/channel';
import {GlobalDraftsAndScheduledPosts} from '@/screens/global_drafts';
import {GlobalThreads} from '@/screens/global_threads';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useListener} from '@/utils/hooks/use_listener';

import {usePaneTrail} from './effects/pane_trail';

type Entry = {screen: PaneScreen; params?: object};

const VIEWS: Record<PaneScreen, ComponentType<{isTabletView: boolean}>> = {
  [Screens.CHANNEL]: Channel,
  [Screens.GLOBAL_DRAFTS]: GlobalDraftsAndScheduledPosts,
  [Screens.GLOBAL_THREADS]: GlobalThreads,
  [Screens.PARTICIPANT_TACTORAS]: ParticipantTactoras,
};

/** What a tablet shows beside the channel list. `wasNarrow` when the window has just grown from a phone's. */
export function AdditionalTabletView({wasNarrow}: {wasNarrow: boolean}) {
  const {serverUrl, database} = useServer();
  const styles = getStyles(useTheme());
  const insets = useSafeAreaInsets();
  const initialView = useObserved(() => observeInitialView(database), [database]);
  const [opened, setOpened] = useState<Entry>();
  useAppEvent(Navigation.NAVIGATION_HOME, (screen, params) => setOpened({screen, params}));

  const screen = opened?.screen ?? initialView;
  // Beside the bare list the pane opens by itself, and then counts as open only once the user has used it.
  const [isInUse, setIsInUse] = useState(() => !wasNarrow || isPaneScreenOpen() || isOpeningBeneath());
  useStayingOpen(opened || isInUse ? screen : undefined, opened?.params);
  const noteUse = () => setIsInUse(true);
  // The focus does not tell whether the pane is used: where there is a mouse, the composer takes it by itself.
  const uses = {onTouchStart: noteUse, onPointerDownCapture: noteUse, onKeyDownCapture: noteUse};
  usePaneTrail();
  useFilling();
  // The last synchronisation fetched only the posts on the screen, and these were not: another server was shown, or the
  // window was narrow. Without a connection, the next one will fetch them.
  useDidMount(() => {
    if (WebsocketManager.isConnected(serverUrl)) {
      startDetached(catchUpOpenPosts(serverUrl), 'Fetching the posts beside the channel list');
    }
  });
  // The home already keeps clear of the status bar, and the tab bar of the bottom edge.
  const insetsInPane = useMemo(() => ({top: 0, bottom: 0, left: 0, right: insets.right}), [insets.right]);
  return (
    <View role='main' style={styles.pane} testID='tablet_pane' {...uses}>
      <SafeAreaInsetsContext value={insetsInPane}>
        <ScreenBoundary subject={opened}>
          {screen && <PaneView screen={screen} params={opened?.params} />}
        </ScreenBoundary>
      </SafeAreaInsetsContext>
    </View>
  );
}

/** Opens a channel if none is open. It would count as read, so this waits until nothing lies above the home. */
function useFilling() {
  const serverUrl = useServerUrl();
  useEffect(() => {
    const filling = NavigationStore.currentScreen$
      .pipe(first((page) => page === Screens.CHANNEL_LIST))
      .subscribe(() => startDetached(fillChannelPane(serverUrl), 'Filling the channel pane'));
    return () => filling.unsubscribe();
  }, [serverUrl]);
}

/** When the window becomes too narrow for the pane, what was shown there opens as a screen of its own. */
function useStayingOpen(screen?: PaneScreen, params?: object) {
  useListener(device.onTabletChange, () => {
    if (screen && !device.isTablet()) {
      openAboveChannelList(screen, params);
    }
  });
}

function isPaneScreenOpen() {
  return Object.keys(VIEWS).some((screen) => NavigationStore.isScreenInStack(screen));
}

function PaneView({screen, params}: Entry) {
  const Shown = VIEWS[screen];
  return <Shown {...params} isTabletView />;
}

function observeInitialView(database: Database) {
  return combineLatest([
    observeCurrentChannelId(database),
    observeCurrentTeamId(database).pipe(switchMap((teamId) => observeTeamLastChannelId(database, teamId))),
    observeIsCRTEnabled(database),
  ]).pipe(
    take(1),
    map(([channelId, lastVisited, isCRTEnabled]): PaneScreen => {
      const screen = isTeamScreen(lastVisited) ? lastVisited : Screens.GLOBAL_THREADS;
      return channelId || (screen === Screens.GLOBAL_THREADS && !isCRTEnabled) ? Screens.CHANNEL : screen;
    }),
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  pane: {flex: 1, borderLeftWidth: 1, borderLeftColor: changeOpacity(theme.sidebarText, 0.12)},
}));
