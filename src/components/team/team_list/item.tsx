import {StyleSheet, Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import {useRecord} from '@/database/hooks';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {type AnyTeam, teamFields} from '@/utils/fields';

import {TeamIcon} from '../team_icon';

export type TeamListItemProps = {
  team: AnyTeam;
  onPress: (teamId: string) => void;
  selectedTeamId?: string;
  hideIcon?: boolean;
  textColor?: string;
  iconTextColor?: string;
  iconBackgroundColor?: string;
};

export function TeamListItem({team, onPress, selectedTeamId, hideIcon, ...colors}: TeamListItemProps) {
  const {centerChannelColor, buttonBg} = useTheme();
  const {id, displayName, lastTeamIconUpdatedAt} = teamFields(useRecord(team));
  const isSelected = id === selectedTeamId;
  const testID = `team_sidebar.team_list.team_list_item.${id}`;
  return (
    <TouchFeedback litOnHover onPress={() => onPress(id)} style={styles.row} aria-selected={isSelected} testID={testID}>
      {!hideIcon && (
        <View style={styles.icon}>
          <TeamIcon
            id={id}
            displayName={displayName}
            lastIconUpdate={lastTeamIconUpdatedAt}
            textColor={colors.iconTextColor ?? centerChannelColor}
            backgroundColor={colors.iconBackgroundColor ?? changeOpacity(centerChannelColor, 0.16)}
            testID={`${testID}.team_icon`}
          />
        </View>
      )}
      <Text
        numberOfLines={1}
        style={[styles.name, {color: colors.textColor ?? centerChannelColor}]}
        testID={`${testID}.team_display_name`}
      >
        {displayName}
      </Text>
      {isSelected && <VimbraIcon name='check' color={buttonBg} />}
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  row: {minHeight: 32 + aroundText(24), flexDirection: 'row', alignItems: 'center', gap: 16, borderRadius: 4},
  icon: {width: 40, height: 40},
  name: {...typography('Body', 200), flex: 1},
});
