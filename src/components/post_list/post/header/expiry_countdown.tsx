import {useEffect, useState} from 'react';
import {Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {SECOND} from '@/constants/durations';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {formatTime} from '@/utils/time';

const TIMER_REFRESH_INTERVAL_MS = SECOND;

/** The time that a revealed burn-on-read post has left. */
export function ExpiryCountdown({expiryTime, onExpiry}: {expiryTime: number; onExpiry: () => void}) {
  const styles = getStyles(useTheme());
  const [now, setNow] = useState(Date.now);
  const expire = useLatestCallback(onExpiry);

  useEffect(() => {
    const timer = setInterval(() => {
      setNow(Date.now());
      if (Date.now() >= expiryTime) {
        clearInterval(timer);
        expire();
      }
    }, TIMER_REFRESH_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [expiryTime, expire]);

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
