import {FormattedText} from '@/components/formatted_text';
import {LinedLabel} from '@/components/labels/lined_label';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {ROW_PADDING} from './post/frame';

export function NewMessagesLine({testID}: {testID: string}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <LinedLabel color={theme.newMessageSeparator} style={styles.row}>
      <FormattedText id='posts_view.newMsg' defaultMessage='New Messages' style={styles.label} testID={testID} />
    </LinedLabel>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {minHeight: 28, paddingHorizontal: ROW_PADDING},
  label: {...typography('Body', 75, 'SemiBold'), color: theme.centerChannelColor},
}));
