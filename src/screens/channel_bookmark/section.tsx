import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function Section({title, children}: {title: string; children: ReactNode}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.section}>
      <Text role='heading' aria-level={2} style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  section: {gap: 8},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
}));
