import type {ReactNode} from 'react';
import {type StyleProp, Text, View, type ViewStyle} from 'react-native';

import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export type TutorialCardProps = {message: string; style?: StyleProp<ViewStyle>};

/** What a `TutorialHighlight` says: the picture of a gesture, and a sentence. */
export function TutorialCard({message, style, children}: TutorialCardProps & {children: ReactNode}) {
  const styles = getStyles(useTheme());
  return (
    <View style={[styles.card, style]}>
      {children}
      <Text style={styles.message}>{message}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    width: 247,
    minHeight: 136,
    alignItems: 'center',
    gap: 8,
    padding: 16,
    borderRadius: 8,
    backgroundColor: theme.centerChannelBg,
  },
  message: {...typography('Heading', 200), paddingHorizontal: 12, textAlign: 'center', color: theme.centerChannelColor},
}));
