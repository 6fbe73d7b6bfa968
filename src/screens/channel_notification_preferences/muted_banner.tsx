import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {toggleMuteChannel} from '@/actions/remote/my_channel_settings';
import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  title: {id: 'channel_notification_preferences.muted_title', defaultMessage: 'This channel is muted'},
  text: {
    id: 'channel_notification_preferences.muted_content',
    defaultMessage:
      'You can change the notification settings, but you will not receive notifications until the channel is unmuted.',
  },
  unmute: {id: 'channel_notification_preferences.unmute_content', defaultMessage: 'Unmute channel'},
});

export function MutedBanner({channelId}: {channelId: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const [unmute] = useOneAtATime(() => tellingFailure(toggleMuteChannel(serverUrl, channelId)));
  return (
    <View style={styles.banner} testID='channel_notification_preferences.muted_banner'>
      <View style={styles.titleLine}>
        <VimbraIcon name='bell-off-outline' size={24} color={theme.linkColor} />
        <FormattedText {...messages.title} style={styles.title} />
      </View>
      <FormattedText {...messages.text} style={styles.text} />
      <Button iconName='bell-outline' text={intl.formatMessage(messages.unmute)} onPress={unmute} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  banner: {
    alignItems: 'flex-start',
    gap: 12,
    marginVertical: 12,
    padding: 16,
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.sidebarTextActiveBorder, 0.16),
  },
  titleLine: {flexDirection: 'row', alignItems: 'center', gap: 12},
  title: {...typography('Heading', 200), flexShrink: 1, color: theme.centerChannelColor},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
}));
