import {Pressable, Text} from 'react-native';

import {PageTitle} from '@/components/header/page_title';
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
      // Else Android would read out the whole as something disabled, in place of the heading in it.
      accessible={Boolean(onPress)}
      style={({pressed}) => [styles.column, pressed && styles.pressed]}
    >
      <PageTitle size={subtitle ? 200 : 300} numberOfLines={subtitle ? 1 : 2} style={styles.title}>
        {title}
      </PageTitle>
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
  title: {width: '100%', color: theme.sidebarHeaderTextColor},
  subtitle: {...typography('Body', 75), color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
}));
