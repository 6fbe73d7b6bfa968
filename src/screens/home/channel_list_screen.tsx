import {memo, type ReactNode, useState} from 'react';
import {View} from 'react-native';
import Animated from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {of, switchMap} from 'rxjs';

import {Servers} from '@/components/servers';
import {useTabSlide} from '@/components/tabs/use_tab_slide';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {queryAllMyChannelsForTeam} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import {observeCurrentChannelId, observeCurrentTeamId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {useIsHomeDue} from '@/managers/launch/reopening';
import {useServerManagedConfig} from '@/managers/managed_app/server_lock';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {select} from '@/utils/select';
import {awaitsOtherTeamsOf} from '@/utils/team_loading';

import {AnnouncementBanner} from './banners/announcement_banner';
import {CategoriesList} from './column';
import {AdditionalTabletView} from './tablet_pane';
import {TeamSidebar} from './team_sidebar';

export const ChannelListScreen = memo(function ChannelListScreen() {
  const {serverUrl, database} = useServer();
  const styles = getStyles(useTheme());
  const {top, left} = useSafeAreaInsets();
  const isDue = useIsHomeDue();
  const stored = useObservedAll(
    () => ({
      teamCount: observeCount(queryMyTeams(database)),
      awaitsOtherTeams: awaitsOtherTeamsOf(serverUrl).observe(),
      hasChannels: observeHasChannels(database),
      isChannelOpen: select(observeCurrentChannelId(database), (id) => id !== ''),
    }),
    [serverUrl, database],
  );
  return (
    <View style={[styles.screen, {paddingTop: top, paddingLeft: left}]} testID='channel_list.screen'>
      {isDue && <AnnouncementBanner />}
      {isDue && stored && <Content {...stored} />}
    </View>
  );
});

type ContentProps = {teamCount: number; awaitsOtherTeams: boolean; hasChannels: boolean; isChannelOpen: boolean};

function Content({teamCount, awaitsOtherTeams, hasChannels, isChannelOpen}: ContentProps) {
  const isTablet = useIsTablet();
  const [wasNarrow, setWasNarrow] = useState(!isTablet);
  if (!isTablet && !wasNarrow) {
    setWasNarrow(true);
  }
  const showsServers = useServerManagedConfig().allowOtherServers !== 'false';
  const hasMoreThanOneTeam = teamCount > 1 || awaitsOtherTeams;

  useDidUpdate(() => {
    if (teamCount === 0) {
      navigateToScreen(Screens.SELECT_TEAM, undefined, {replace: true});
    }
  }, [teamCount]);

  return (
    <Sliding>
      {showsServers && <Servers />}
      <TeamSidebar iconPad={showsServers} hasMoreThanOneTeam={hasMoreThanOneTeam} />
      <CategoriesList
        iconPad={showsServers && !hasMoreThanOneTeam}
        moreThanOneTeam={hasMoreThanOneTeam}
        hasChannels={hasChannels}
      />
      {/* Somebody may be writing in the open channel while all memberships are fetched anew. */}
      {isTablet && (hasChannels || isChannelOpen) && <AdditionalTabletView wasNarrow={wasNarrow} />}
    </Sliding>
  );
}

/** A component of its own: the slide changes with every navigation, but its children need not be drawn again. */
function Sliding({children}: {children: ReactNode}) {
  const styles = getStyles(useTheme());
  const sliding = useTabSlide(Screens.CHANNEL_LIST);
  return <Animated.View style={[styles.content, sliding]}>{children}</Animated.View>;
}

function observeHasChannels(database: Database) {
  const some$ = observeCurrentTeamId(database).pipe(
    switchMap((teamId) => (teamId ? queryAllMyChannelsForTeam(database, teamId).take(1).observe() : of([]))),
  );
  return select(some$, (some) => some.length > 0);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: theme.sidebarBg},
  content: {flex: 1, flexDirection: 'row'},
}));
