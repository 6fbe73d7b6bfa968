import {Fragment} from 'react';
import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {MenuDivider} from '@/components/menu/menu_divider';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {TeamListItem} from '@/components/team/team_list/item';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Team} from '@/constants/team';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeSortedJoinedTeams} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {keyboard} from '@/platform/keyboard';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {type AnyTeam, teamFields} from '@/utils/fields';

type Props = {teamId: string; onPick: (teamId: string) => void};

/** Chooses the team to search in, for those who have more than one. */
export function TeamPicker({teamId, onPick}: Props) {
  const intl = useIntl();
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const {teams = [], canSearchAll = false} =
    useObservedAll(
      () => ({
        teams: observeSortedJoinedTeams(database),
        canSearchAll: observeConfigBooleanValue(database, 'EnableCrossTeamSearch'),
      }),
      [database],
    ) ?? {};
  const allTeams = intl.formatMessage({id: 'mobile.search.team.all_teams', defaultMessage: 'All teams'});
  const options: AnyTeam[] = canSearchAll
    ? [{id: Team.ALL_TEAMS_ID, name: '', display_name: allTeams}, ...teams]
    : teams;
  const selected = options.find(({id}) => id === teamId);

  const open = () => {
    bottomSheet(() => <BottomSheetTeamList teams={options} teamId={teamId} onPick={onPick} />);
    return keyboard.dismiss();
  };
  if (teams.length < 2 || !selected) {
    return null;
  }
  return (
    <TouchFeedback onPress={open} style={styles.button} testID='team_picker.button'>
      <Text numberOfLines={1} style={styles.name}>
        {teamFields(selected).displayName}
      </Text>
      <VimbraIcon name='menu-down' style={styles.icon} />
    </TouchFeedback>
  );
}

function BottomSheetTeamList({teams, teamId, onPick}: Props & {teams: AnyTeam[]}) {
  const title = useIntl().formatMessage({id: 'mobile.search.team.select', defaultMessage: 'Select a team to search'});
  const pick = (id: string) => {
    onPick(id);
    return dismissBottomSheet();
  };
  return (
    <BottomSheetContent title={title} testID='search.select_team_slide_up'>
      {teams.map((team) => (
        <Fragment key={team.id}>
          <TeamListItem team={team} selectedTeamId={teamId} hideIcon onPress={pick} />
          {team.id === Team.ALL_TEAMS_ID && <MenuDivider marginTop={0} marginBottom={0} />}
        </Fragment>
      ))}
    </BottomSheetContent>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {flexShrink: 1, minHeight: 40, flexDirection: 'row', alignItems: 'center', paddingLeft: 8, borderRadius: 4},
  name: {...typography('Body', 75), flexShrink: 1, color: theme.centerChannelColor},
  icon: {color: dimmedColor(theme)},
}));
