import {View} from 'react-native';

import {StatusIndicator} from '@/components/composer/input/status_indicator';
import {FormattedText} from '@/components/formatted_text';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {Spinner} from './answer/motion';
import {useRewrite} from './rewriting';

/** Tells above the composer that an agent rewrites a message. */
export function RewritingIndicator() {
  const styles = getStyles(useTheme());
  const {isProcessing} = useRewrite();
  return (
    <StatusIndicator visible={isProcessing}>
      {isProcessing && (
        <View style={styles.row} testID='agents.rewriting'>
          <Spinner size={10} duration={750} />
          <FormattedText id='ai_rewrite.rewriting' defaultMessage='Rewriting...' style={styles.text} />
        </View>
      )}
    </StatusIndicator>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 13},
  text: {...typography('Body', 75), color: dimmedColor(theme)},
}));
