import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {title?: string; children: ReactNode; testID?: string};

/** The usual body of a sheet: a title above the content. */
export function BottomSheetContent({title, children, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.content} testID={testID && `${testID}.screen`}>
      {Boolean(title) && (
        <Text role='heading' numberOfLines={1} style={styles.title} testID={testID && `${testID}.title`}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {flex: 1},
  title: {
    ...typography('Heading', 600),
    flexShrink: 0,
    marginTop: 4,
    marginBottom: 12,
    color: theme.centerChannelColor,
  },
}));
