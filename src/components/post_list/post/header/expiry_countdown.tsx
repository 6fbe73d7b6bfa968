import {useEffect} from 'react';
import {Text, View} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {VimbraIcon} from '@/components/vimbra_icon';
import {SECOND} from '@/constants/durations';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {formatTime} from '@/utils/time';

/** The time that a revealed burn-on-read post has left. */
export function ExpiryCountdown({expiryTime, onExpiry}: {expiryTime: number; onExpiry: () => void}) {
  const styles = getStyles(useTheme());
  const timeLeft = useNow((now) => formatTime((expiryTime - now) / SECOND), {by: 'second'});
  const hasExpired = useNow((now) => now >= expiryTime, {by: 'second'});
  const expire = useLatestCallback(onExpiry);
  useEffect(() => {
    if (hasExpired) {
      expire();
    }
  }, [hasExpired, expire]);

  return (
    <View style={styles.chip} role='timer' testID='expiry_countdown'>
      <VimbraIcon name='fire' style={styles.icon} />
      <Text style={styles.time}>{timeLeft}</Text>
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
