import {useEffect, useRef} from 'react';
import {StyleSheet, useWindowDimensions} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {switchMap} from 'rxjs';

import {handleTeamChange} from '@/actions/remote/team_switch';
import {aroundText, TABLET_SIDEBAR_WIDTH, TEAM_SIDEBAR_WIDTH} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId} from '@/database/queries/system';
import {getDefaultTeamId, observeMyTeam} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {useServer, useServerUrl} from '@/database/server_context';
import {useIsTablet} from '@/platform/device';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';
import {select} from '@/utils/select';

import {Categories} from '../categories';
import {RESIZE} from '../layout';
import {LoadChannelsError} from '../load_errors';
import {useIsInitialSync, useTeamsLoading} from '../sync_state';
import {ChannelListHeader} from './header';
import {Shortcuts, useActiveScreen} from './shortcuts';
import {SubHeader} from './sub_header';

type Props = {
  hasChannels: boolean;
  moreThanOneTeam: boolean;
  /** Leave room for the servers icon. */
  iconPad: boolean;
};

/** The column of the current team: its name, the shortcuts and its channels. */
export function CategoriesList({hasChannels, moreThanOneTeam, iconPad}: Props) {
  const isTablet = useIsTablet();
  const {right} = useSafeAreaInsets();
  const isInitialSync = useIsInitialSync(useServerUrl());
  const activeScreen = useActiveScreen();
  useFallbackTeam(hasChannels);

  const {width} = useWindowDimensions();
  const tabletWidth = getTabletWidth(width) - (moreThanOneTeam ? TEAM_SIDEBAR_WIDTH : 0);
  const resizing = useAnimatedStyle(() => ({flexBasis: withTiming(tabletWidth, RESIZE)}));
  return (
    <Animated.View
      role='navigation'
      style={[resizing, styles.column, !isTablet && [styles.filling, {paddingRight: right}]]}
    >
      <ChannelListHeader iconPad={iconPad} hasMoreThanOneTeam={moreThanOneTeam} />
      {hasChannels || isInitialSync ? (
        <>
          <SubHeader />
          <Categories header={<Shortcuts activeScreen={activeScreen} />} />
        </>
      ) : (
        <LoadChannelsError />
      )}
    </Animated.View>
  );
}

/**
 * The width of the channel list beside a channel. In larger letters, most names would be cut if it did not grow with
 * them, as far as the messages have room.
 */
function getTabletWidth(windowWidth: number) {
  return Math.max(TABLET_SIDEBAR_WIDTH, Math.min(aroundText(TABLET_SIDEBAR_WIDTH), 0.4 * windowWidth, 448));
}

/** Switches to the default team when the user is not in the current one. A team that only failed to load stays. */
function useFallbackTeam(hasChannels: boolean) {
  const {serverUrl, database} = useServer();
  const isLoading = useTeamsLoading(serverUrl);
  const isInTeam = useObserved(
    () => select(observeCurrentTeamId(database).pipe(switchMap((id) => observeMyTeam(database, id))), Boolean),
    [database],
  );
  const isLost = !hasChannels && isInTeam === false;
  const isSwitching = useRef(false);

  useEffect(() => {
    if (isLost && !isLoading && !isSwitching.current) {
      isSwitching.current = true;
      const switching = switchToDefaultTeam(serverUrl, database).finally(() => (isSwitching.current = false));
      startDetached(switching, 'CategoriesList: self-heal');
    }
  }, [serverUrl, database, isLost, isLoading]);
}

async function switchToDefaultTeam(serverUrl: string, database: Database) {
  const teamId = await getDefaultTeamId(database);
  if (teamId) {
    logDebug('CategoriesList: self-healing missing currentTeamId', serverUrl, teamId);
    await handleTeamChange(serverUrl, teamId);
  }
}

const styles = StyleSheet.create({
  column: {minWidth: 0, paddingTop: 10},
  filling: {flexGrow: 1, flexShrink: 1},
});
