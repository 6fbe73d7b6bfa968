import {Text} from 'react-native';

import type {Theme} from '@/constants/themes';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {FormattedText} from '../formatted_text';

type Props = {label: string; optional?: boolean; testID?: string};

/** The name of a form's field, which says whether the field must be filled. */
export function Label({label, optional, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <Text style={styles.label}>
      <Text testID={testID && `${testID}.label`}>{label}</Text>{' '}
      {optional ? (
        <FormattedText id='channel_modal.optional' defaultMessage='(optional)' style={styles.optional} />
      ) : (
        <Text style={styles.required}>*</Text>
      )}
    </Text>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  label: {...typography('Body', 100), margin: 15, marginBottom: 10, color: theme.centerChannelColor},
  optional: {color: changeOpacity(theme.centerChannelColor, 0.75)},
  required: {color: theme.errorTextColor},
}));
