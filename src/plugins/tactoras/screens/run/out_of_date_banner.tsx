import {View} from 'react-native';

import {FriendlyDate} from '@/components/dates/friendly_date';
import {FormattedText} from '@/components/formatted_text';
import {useIsReachable} from '@/components/use_outage';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {toServerTime} from '@/utils/server_time';

/** Shows while the server is out of reach, and tells how old the data is. `lastSyncAt` is by the device's clock. */
export function OutOfDateBanner({lastSyncAt}: {lastSyncAt: number}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  if (useIsReachable() || !lastSyncAt) {
    return null;
  }
  return (
    <View style={styles.banner} testID='tactora_run.out_of_date'>
      <VimbraIcon name='alert-outline' size={18} color={theme.centerChannelBg} />
      <FormattedText
        id='tactora_run.out_of_date_header.message'
        defaultMessage='Unable to connect to server. Content may be out of date. Last updated {lastUpdated}.'
        values={{lastUpdated: <FriendlyDate key='date' value={toServerTime(serverUrl, lastSyncAt)} />}}
        style={styles.text}
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 20,
    paddingVertical: 12,
    backgroundColor: theme.centerChannelColor,
  },
  text: {...typography('Body', 75), flex: 1, color: theme.centerChannelBg},
}));
