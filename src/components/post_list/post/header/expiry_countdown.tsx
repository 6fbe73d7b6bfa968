import {useEffect, useState} from 'react';
import {Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {SECOND} from '@/constants/durations';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {serverNow} from '@/utils/server_time';
import {formatTime} from '@/utils/time';

const TIMER_REFRESH_INTERVAL_MS = SECOND;

/** The time that a revealed burn-on-read post has left. */
export function ExpiryCountdown({expiryTime, onExpiry}: {expiryTime: number; onExpiry: () => void}) {
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [now, setNow] = useState(() => serverNow(serverUrl));
  const expire = useLatestCallback(onExpiry);

  useEffect(() => {
    const timer = setInterval(() => {
      const time = serverNow(serverUrl);
      setNow(time);
      if (time >= expiryTime) {
        clearInterval(timer);
        expire();
      }
    }, TIMER_REFRESH_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [serverUrl, expiryTime, expire]);

  return (
    <View style={styles.chip} role='timer' testID='expiry_countdown'>
      <VimbraIcon name='fire' style={styles.icon} />
      <Text style={styles.time}>{formatTime(Math.max(0, expiryTime - now) / SECOND)}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 4,
    paddingVertical: 2,
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.dndIndicator, 0.12),
  },
  icon: {fontSize: 16, color: theme.dndIndicator},
  time: {...typography('Body', 75, 'SemiBold'), color: theme.dndIndicator},
}));
