import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {PaneHeader} from '@/components/header/pane_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {OtherMentionsBadge} from '@/components/push_badge/other_mentions_badge';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeCurrentTeamId, observeGlobalThreadsTab} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import {useTeamScreen} from '@/managers/navigation/use_team_screen';
import {useTheme} from '@/theme/provider';
import {useTeamSwitch} from '@/utils/hooks/use_switching';

import {ThreadsList} from './list';

/** The threads that the user follows in the current team. */
export function GlobalThreads({isTabletView = false}: {isTabletView?: boolean}) {
  const intl = useIntl();
  const {database} = useServer();
  const {left, right} = useSafeAreaInsets();
  const backgroundColor = useTheme().centerChannelBg;
  const isSwitchingTeam = useTeamSwitch();
  const stored = useObservedAll(
    () => ({
      teamId: observeCurrentTeamId(database),
      initialTab: observeGlobalThreadsTab(database),
      isCRTEnabled: observeIsCRTEnabled(database),
    }),
    [database],
  );
  useTeamScreen(Screens.GLOBAL_THREADS, isTabletView);
  // Another device may turn threads off while one of them lies above this list.
  useLeaveWhen(Screens.GLOBAL_THREADS, stored?.isCRTEnabled === false);

  return (
    <>
      <PaneHeader
        isTabletView={isTabletView}
        title={intl.formatMessage({id: 'threads', defaultMessage: 'Threads'})}
        leftComponent={<OtherMentionsBadge channelId={Screens.GLOBAL_THREADS} />}
      />
      <View
        style={[styles.screen, {backgroundColor, paddingLeft: left, paddingRight: right}]}
        testID='global_threads.screen'
      >
        <RoundedHeaderContext />
        {stored?.teamId && !isSwitchingTeam ? <ThreadsList key={stored.teamId} {...stored} /> : null}
      </View>
    </>
  );
}

const styles = StyleSheet.create({screen: {flex: 1}});
