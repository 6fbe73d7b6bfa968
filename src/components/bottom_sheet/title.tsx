import {Text} from 'react-native';

import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function SheetTitle({children, testID}: {children: string; testID?: string}) {
  return (
    <Text role='heading' numberOfLines={2} style={getStyles(useTheme()).title} testID={testID}>
      {children}
    </Text>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  title: {
    ...typography('Heading', 600),
    flexShrink: 0,
    marginTop: 4,
    marginBottom: 12,
    color: theme.centerChannelColor,
  },
}));
