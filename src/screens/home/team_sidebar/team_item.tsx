import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {handleTeamChange} from '@/actions/remote/team_switch';
import {spokenName} from '@/components/channel_row/spoken_name';
import {Badge} from '@/components/labels/badge';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {TeamIcon} from '@/components/team/team_icon';
import {useObservedAll, useRecord} from '@/database/hooks';
import type {TeamModel} from '@/database/models/team';
import {observePushBadgeTotal} from '@/database/queries/push_badge';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {holdingTyped} from '@/managers/choice';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {select} from '@/utils/select';

const DOT = -1;

export function TeamItem({team}: {team: TeamModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, database} = useServer();
  const {id, displayName, lastTeamIconUpdatedAt} = useRecord(team);
  const {selected = false, total} =
    useObservedAll(
      () => ({
        selected: select(observeCurrentTeamId(database), (currentId) => currentId === id),
        total: observePushBadgeTotal(database, {teamId: id, includeDmGm: false, includeThreads: true}),
      }),
      [database, id],
    ) ?? {};
  // The current team needs no badge, because its channels show their own counts.
  const {unread = false, count = 0} = (selected ? undefined : total) ?? {};

  function switchTeam() {
    if (!selected) {
      PerformanceMetricsManager.startMetric('mobile_team_switch');
      // Holds what is typed for the channel that opens. The one that shows until then would get it otherwise.
      startDetached(
        holdingTyped(() => handleTeamChange(serverUrl, id)),
        'Changing the team',
      );
    }
  }

  return (
    <TouchFeedback
      onPress={switchTeam}
      accessibilityLabel={spokenName(intl, displayName, unread, count)}
      aria-selected={selected}
      style={styles.item}
      testID={`team_sidebar.team_item.${id}`}
    >
      <View style={[styles.frame, selected && styles.selected]}>
        <TeamIcon id={id} displayName={displayName} lastIconUpdate={lastTeamIconUpdatedAt} selected={selected} />
      </View>
      <Badge
        value={count || DOT}
        visible={unread || count > 0}
        borderColor={theme.sidebarHeaderBg}
        style={count > 0 ? styles.count : styles.dot}
      />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  item: {width: 54, height: 54, marginVertical: 3, borderRadius: 14},
  frame: {flex: 1, padding: 3},
  selected: {borderWidth: 3, borderRadius: 14, borderColor: theme.sidebarTextActiveBorder},
  count: {top: -3, left: 'auto', right: -5},
  dot: {top: 0, left: 'auto', right: 0},
}));
