import {Text, View} from 'react-native';

import {ALERT} from '@/constants/live_region';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';

export function PostError({errorLine, errorExtra}: {errorLine: string; errorExtra?: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.block}>
      <Text {...ALERT} style={[styles.text, styles.line]}>
        {errorLine}
      </Text>
      {Boolean(errorExtra) && <Text style={styles.text}>{errorExtra}</Text>}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {
    flexDirection: 'row',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  text: {...typography('Body', 75), ...textSize(13, 16), color: theme.errorTextColor},
  line: {flex: 1},
}));
