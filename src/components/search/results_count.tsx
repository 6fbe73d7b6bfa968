import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {useAnnouncement} from '@/platform/announcer';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function ResultsCount({count}: {count: number}) {
  const message = {
    id: 'mobile.search.results',
    defaultMessage: '{count} search {count, plural, one {result} other {results}}',
  };
  const text = useIntl().formatMessage(message, {count});
  useAnnouncement(text);
  return <Text style={getStyles(useTheme()).count}>{text}</Text>;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  count: {
    ...typography('Heading', 300),
    paddingHorizontal: 20,
    paddingTop: 20,
    paddingBottom: 12,
    color: theme.centerChannelColor,
  },
}));
