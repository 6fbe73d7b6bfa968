import {View} from 'react-native';

import type {Theme} from '@/constants/themes';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {FormattedText} from './formatted_text';
import {SearchIllustration} from './illustrations/search';

/** Stands in the place of a list in which nothing matches what was typed. */
export function NoResultsWithTerm({term}: {term: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.column}>
      <SearchIllustration />
      <FormattedText
        id='mobile.no_results_with_term.messages'
        defaultMessage='No matches found for “{term}”'
        values={{term}}
        role='heading'
        style={styles.heading}
      />
      <FormattedText
        id='mobile.no_results.spelling'
        defaultMessage='Check the spelling or try another search.'
        style={styles.hint}
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  column: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', marginHorizontal: 32},
  heading: {
    ...typography('Heading', 400),
    maxWidth: '100%',
    marginTop: 32,
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
  hint: {
    ...typography('Body', 200),
    marginTop: 8,
    textAlign: 'center',
    color: changeOpacity(theme.centerChannelColor, 0.72),
  },
}));
