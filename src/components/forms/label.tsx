import type {ReactNode} from 'react';
import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {ClearButton} from '../button/clear_button';
import {FormattedText} from '../formatted_text';
import {useFormField} from '../header/header_action';

type Props = {
  label: string;
  optional?: boolean;
  /** Given if the field's value can be removed, but not within the field itself. */
  onClear?: () => void;
  testID?: string;
  /** The value, where it stands beside the name. */
  children?: ReactNode;
};

const OPTIONAL = defineMessage({id: 'channel_modal.optional', defaultMessage: '(optional)'});
const REQUIRED = '*';

/** The name of a field that shows it inside its box. */
export function useFieldName(label: string, optional?: boolean): string {
  const intl = useIntl();
  if (!label || optional === undefined) {
    return label;
  }
  return `${label}\u00A0${optional ? intl.formatMessage(OPTIONAL) : REQUIRED}`;
}

/** The name of a form's field, which says whether the field must be filled. */
export function Label({label, optional, onClear, testID, children}: Props) {
  const styles = getStyles(useTheme());
  useFormField();
  const name = (
    <Text style={styles.label}>
      <Text testID={testID && `${testID}.label`}>{label}</Text>
      {'\u00A0'}
      {optional && <FormattedText {...OPTIONAL} style={styles.optional} />}
      {optional === false && REQUIRED}
    </Text>
  );
  return children || onClear ? (
    <View style={styles.row}>
      <View style={styles.name}>{name}</View>
      {children}
      {onClear && <ClearField label={label} onClear={onClear} testID={testID} />}
    </View>
  ) : (
    name
  );
}

export function ClearField({label, onClear, testID}: {label: string; onClear: () => void; testID?: string}) {
  const intl = useIntl();
  return (
    <ClearButton
      handlePress={onClear}
      accessibilityLabel={intl.formatMessage({id: 'form.clear_field', defaultMessage: 'Clear {label}'}, {label})}
      testID={testID && `${testID}.clear.button`}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  label: {...typography('Body', 200), marginBottom: 4, color: theme.centerChannelColor},
  row: {flexDirection: 'row', alignItems: 'center'},
  name: {flex: 1},
  optional: {color: dimmedColor(theme)},
}));
