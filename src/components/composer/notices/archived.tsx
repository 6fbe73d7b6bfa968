import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {switchToPenultimateChannel} from '@/actions/remote/channel_switch';
import {Button} from '@/components/button';
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import type {ScreenName} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {useIsTablet} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  archived: {
    id: 'archivedChannelMessage',
    defaultMessage: 'You are viewing an **archived channel**. New messages cannot be posted.',
  },
  deactivated: {
    id: 'create_post.deactivated',
    defaultMessage: 'You are viewing an archived channel with a deactivated user.',
  },
  close: {id: 'center_panel.archived.closeChannel', defaultMessage: 'Close Channel'},
});

export function Archived({
  deactivated,
  location,
  testID,
}: {
  deactivated: boolean;
  location: ScreenName;
  testID: string;
}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const isTablet = useIsTablet();
  const [close] = useOneAtATime(() => (isTablet ? switchToPenultimateChannel(serverUrl) : navigateToRoot()));
  return (
    <View style={styles.notice} testID={testID}>
      <FormattedMarkdownText
        {...(deactivated ? messages.deactivated : messages.archived)}
        style={styles.text}
        location={location}
      />
      <Button text={intl.formatMessage(messages.close)} onPress={close} testID={`${testID}.close_channel.button`} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  notice: {
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderTopWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    backgroundColor: theme.centerChannelBg,
  },
  text: {...typography('Body', 200), textAlign: 'center', color: theme.centerChannelColor},
}));
