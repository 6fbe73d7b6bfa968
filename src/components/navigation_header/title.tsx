import {Text, View} from 'react-native';

import type {Theme} from '@/constants/themes';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function NavigationHeaderTitle({title, subtitle}: {title: string; subtitle?: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.column}>
      <Text role='heading' numberOfLines={1} style={[styles.title, Boolean(subtitle) && styles.titleAboveSubtitle]}>
        {title}
      </Text>
      {Boolean(subtitle) && (
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  column: {flexShrink: 1, alignItems: 'flex-start'},
  title: {...typography('Heading', 300, 'SemiBold'), width: '100%', color: theme.sidebarHeaderTextColor},
  titleAboveSubtitle: typography('Heading', 200, 'SemiBold'),
  subtitle: {...typography('Body', 75), color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
}));
