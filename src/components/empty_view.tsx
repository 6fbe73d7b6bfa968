import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {drawing: ReactNode; title: string; text: string; testID?: string};

/** Stands in the place of a list that has nothing to show, and says why. */
export function EmptyView({drawing, title, text, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.column} testID={testID}>
      {drawing}
      <Text role='heading' style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 480,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
  },
  title: {
    ...typography('Heading', 400),
    maxWidth: '100%',
    marginTop: 32,
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
  text: {
    ...typography('Body', 200),
    marginTop: 8,
    textAlign: 'center',
    color: changeOpacity(theme.centerChannelColor, 0.72),
  },
}));
