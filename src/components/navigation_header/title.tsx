import {Pressable, Text} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {title: string; subtitle?: string; onPress?: () => void};

export function NavigationHeaderTitle({title, subtitle, onPress}: Props) {
  const styles = getStyles(useTheme());
  return (
    <Pressable
      disabled={!onPress}
      onPress={onPress}
      role={onPress && 'button'}
      style={({pressed}) => [styles.column, pressed && styles.pressed]}
    >
      <Text role='heading' numberOfLines={1} style={[styles.title, Boolean(subtitle) && styles.titleAboveSubtitle]}>
        {title}
      </Text>
      {Boolean(subtitle) && (
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      )}
    </Pressable>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {flexShrink: 1, alignItems: 'flex-start'},
  pressed: {opacity: 0.72},
  title: {...typography('Heading', 300, 'SemiBold'), width: '100%', color: theme.sidebarHeaderTextColor},
  titleAboveSubtitle: typography('Heading', 200, 'SemiBold'),
  subtitle: {...typography('Body', 75), color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
}));
