import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {TeamIcon} from '@/components/team/team_icon';
import type {TeamModel} from '@/database/models/team';
import {useServer} from '@/database/server_context';
import {documents} from '@/platform/documents';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

const messages = defineMessages({
  share: {id: 'invite.shareLink', defaultMessage: 'Share link'},
});

export function SelectionTeamBar({team, onClose}: {team: TeamModel; onClose: () => Promise<unknown>}) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, displayName: serverName} = useServer();
  const shareLink = usePreventDoubleTap(async () => {
    const title = formatMessage(
      {id: 'invite_people_to_team.title', defaultMessage: 'Join the {team} team'},
      {team: team.displayName},
    );
    await onClose();
    await documents.shareText({title, url: `${serverUrl}/signup_user_complete/?id=${team.inviteId}`});
  });
  return (
    <View style={styles.bar}>
      <View style={styles.icon}>
        <TeamIcon
          id={team.id}
          displayName={team.displayName}
          lastIconUpdate={team.lastTeamIconUpdatedAt}
          textColor={theme.centerChannelColor}
          backgroundColor={changeOpacity(theme.centerChannelColor, 0.16)}
          testID='invite.team_icon'
        />
      </View>
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.team} testID='invite.team_display_name'>
          {team.displayName}
        </Text>
        <Text numberOfLines={1} style={styles.server} testID='invite.server_display_name'>
          {serverName}
        </Text>
      </View>
      {/* A server may keep the key from those who may invite guests only. */}
      {Boolean(team.inviteId) && (
        <Button
          text={formatMessage(messages.share)}
          iconName='export-variant'
          size='m'
          emphasis='tertiary'
          onPress={() => shareLink()}
          testID='invite.share_link.button'
        />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 16,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.04),
  },
  icon: {width: 40, height: 40},
  // A button with a long text goes below, so that it leaves room for the names.
  names: {flexGrow: 1, flexShrink: 1, flexBasis: 80},
  team: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  server: {...typography('Body', 75), color: dimmedColor(theme)},
}));
