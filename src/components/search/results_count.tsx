import {FormattedText} from '@/components/formatted_text';
import {STATUS} from '@/constants/live_region';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function ResultsCount({count}: {count: number}) {
  return (
    <FormattedText
      id='mobile.search.results'
      defaultMessage='{count} search {count, plural, one {result} other {results}}'
      values={{count}}
      {...STATUS}
      style={getStyles(useTheme()).count}
    />
  );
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
